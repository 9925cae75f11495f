/*
 * Takes the program from its start to a playing game and down again. OnStarted sets up the
 * composition root and the router and leaves PostStart waiting for the platform services. InitGame
 * then builds an Attempt, which owns the configs, the controller, the adapter and the sound, and
 * hands the adapter back. LaunchGame needs that Attempt and the router: it loads the scene and
 * starts the battle and the tutorial. The frame methods drive whatever controller the present
 * Attempt holds, and progress is published through recentEvent and the two flags.
 */
#include "game/app/app_controller.h"

#include "framework/meta/offers/offers_feature.h"

#include "engine/core/clock.h"
#include "engine/core/wait.h"
#include "engine/data/content.h"
#include "engine/platform/screen_sleep.h"
#include "engine/ui/fingers.h"
#include "foundation/base/logger.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/device/platform_services.h"
#include "framework/localization/localization_feature.h"
#include "framework/save/save_feature.h"
#include "framework/time/time_module.h"
#include "game/api/routes.h"
#include "game/app/game_alert_factory.h"
#include "game/app/remote_configs.h"
#include "game/battle/flow/lifecycle/battle_controller.h"
#include "game/core/configs/clans_warehouse_config.h"
#include "game/meta/player/player_manager.h"
#include "game/meta/rewards/framework_rewards.h"
#include "game/meta/view_config/battle_pass_view_config.h"
#include "game/ui/tutorial/tutorial_controller.h"

using engine::Task;

namespace Tovaru {

using GameCore::TQGC;
using GameCore::Features::Alerts::AlertsFeature;
using GameCore::Features::Localization::LocalizationFeature;
using GameCore::Features::Save::SaveFeature;
using Managers::Router::IRouterStart;

namespace {

constexpr const char* kTag = "AppController";

const std::vector<std::string> kConfigs{"config/battle/locations.json",
                                        "config/battle/player_status.json",
                                        "config/battle/unit_factors.json",
                                        "config/battle/unit_properties.json",
                                        "config/battle/units.json",
                                        "config/fx.json",
                                        "config/battle/looks.json",
                                        "config/battle/battle.json",
                                        "config/battle/prepool.json",
                                        "config/meta/skins.json",
                                        "config/meta/ui.json",
                                        "config/meta/battle_passes.json",
                                        "config/meta/alerts.json",
                                        "config/meta/bonuses.json",
                                        "config/meta/labs.json",
                                        "config/meta/tutorial.json",
                                        "config/meta/battle_bonuses.json",
                                        "config/quests/events.json"};

// Works only when both sides are there: experiments that hold a value for the patch, and an offers
// feature to take it. InitGame calls it on each attempt, so the same patch may be applied again
// after a failure.
void ApplyOffersPatch() {
  const auto* tests = FindThe<GameCore::ISplitTesting>();
  const auto patch = tests && tests->HasExperiments() ? tests->GetValue("offers_patch") : std::nullopt;
  auto* offers = FindThe<GameCore::Features::Offers::OffersFeature>();
  if (patch && offers) offers->ApplyConfigurationPatch(*patch);
}

void SetDebugMode(bool isOn) {
  auto* mode = FindThe<GameCore::IDebugMode>();
  if (mode) isOn ? mode->ActivateDebugMode() : mode->DeactivateDebugMode();
}

}  // namespace

AppController::Attempt::Attempt(const GameCore::IFeatureStorage& storage)
    : remoteConfigs(storage), configs([&storage](const std::string& name) {
        // Looked up at each read, not kept. The lambda holds the storage by reference, so the
        // storage must outlive the Attempt.
        auto* files = storage.GetFeature<GameCore::IRemoteFiles>();
        return files ? files->TextByName(name) : "";
      }) {}

// Drops a step that is not later than the present one. If InitGame has already published
// LoadConfig (5) when PostStart comes with ServicesInitialized (2), the value stays 5; a second
// attempt that begins again at StartingGameInit (4) does not move it back either.
void AppController::UpdateInitEvent(InitializationEvent next) {
  if (!recentEvent.Get() || *recentEvent.Get() < next) recentEvent = next;
}

void AppController::SetMultiTouchState(bool on) { The<engine::ui::Fingers>().multiTouch = on; }
void AppController::SetSleepTimeoutState(bool neverSleeps) {
  The<engine::ScreenSleep>().Prevent(neverSleeps);
}

// ---- The start ----

void AppController::OnStarted() {
  UpdateInitEvent(InitializationEvent::StartingInit);
  coreRoot = The<DInjector>().CreateCompositionRoot(DITag::core);
  bag += DI::Offer<AppController>(this);
  try {
    PrepareRouter();
  } catch (...) {
    engine::LogCaught("The router cannot start yet");  // nor can alerts: InitGame tries again, and tells
  }
  if (auto* connection = FindThe<GameCore::IGameConnection>()) {
    bag += connection->OnGameConnectedToCore().Subscribe([this] { OnGameConnected(); });
  }
  GameCore::AppController::OnStarted();
  StartRoutine(PostStart());
}

void AppController::PrepareRouter() {
  routerConfig = Managers::Router::RouterConfig::Load();
  bag += DI::Offer<Managers::Router::RouterConfig>(&routerConfig);
  auto starting = IRouterStart::Make();
  starting->Init(routerConfig).Forget();
  starting->ShowLoadingScreen(routerConfig.StartAppLoadingKey(), true).Forget();
  // Stored last: a router that is not null has been through all the steps above, and a throw on
  // the way leaves it null, which is what InitGame looks for.
  router = std::move(starting);
}

engine::Routine AppController::PostStart() {
  UpdateInitEvent(InitializationEvent::StartingServicesInit);
  // InitGame may overtake this wait; the events below then come late and are dropped by
  // UpdateInitEvent.
  co_await engine::Until([] { return The<GameCore::AppPlatformService>().Initialized(); });
  UpdateInitEvent(InitializationEvent::ServicesInitialized);
  UpdateInitEvent(InitializationEvent::StartingFeaturesInit);
}

Task<AsyncResultOf<GameCore::Adapters::IGameAdapter*>> AppController::InitGame() {
  DebugUtils::Log(kTag, "Init Game: Begin");
  UpdateInitEvent(InitializationEvent::StartingGameInit);
  SetMultiTouchState(false);   // or two buttons could be pressed at once
  SetSleepTimeoutState(true);  // a battle is watched for minutes
  // The former attempt goes before anything new is made; otherwise its offers and controller would
  // live on until the new Attempt replaced it. Its members die in reverse order, so the sound, the
  // adapter and the controller go before the configs.
  attempt = nullptr;
  if (!router) PrepareRouter();
  ApplyOffersPatch();
  if (auto* rewards = FindThe<GameCore::Features::Rewards::RewardsFeature>()) Game::ConnectRewards(*rewards);

  attempt = std::make_unique<Attempt>(*TQGC::Features());
  SetDebugMode(Game::LoadMainConfig(attempt->remoteConfigs).debugMode);
  co_await Game::LoadOtherConfigs(attempt->remoteConfigs);
  attempt->configs.Load(kConfigs);
  // Offered only once loaded, and through the Attempt's own bag, so that both offers end with it.
  attempt->offers += DI::Offer<Providers::Configs::IConfigsProvider>(&attempt->configs);
  attempt->offers += DI::Offer<Game::GameConfigs>(&attempt->remoteConfigs);
  UpdateInitEvent(InitializationEvent::LoadConfig);
  if (auto* alerts = FindThe<GameCore::Features::Alerts::AlertsFeature>())
    alerts->AddFactory(std::make_shared<Game::GameAlertControllerFactory>(
        *alerts, Needed(attempt->configs.GetConfig<Game::GameAlertsParams>())));

  attempt->controller.emplace(*The<SaveFeature>().Provider(), FindThe<Game::IBattlePasses>());
  UpdateInitEvent(InitializationEvent::CreateGameController);

  if (const auto* passes = FindThe<Game::IBattlePasses>())
    Needed(attempt->configs.GetConfig<Game::BattlePassViewConfig>()).Dress(*passes, The<Game::MainConfig>());
  // The adapter keeps references to both arguments, so they must exist by now and live as long as
  // it does.
  attempt->adapter.emplace(The<Game::PlayerManager>(), The<Game::ClansWarehouseConfig>());
  if (const auto* settings = FindThe<Game::SettingsFeature>())
    attempt->sound.emplace(*attempt->configs.GetConfig<Game::FXConfig>(), *settings);
  // At last, as it gives the features what the save holds of that server: another attempt could not repeat
  // it.
  co_await ValidateLocalPlayer();
  recentEvent = InitializationEvent::InitPlayer;
  gameInitialized = true;
  DebugUtils::Log(kTag, "Init Game: End");
  // The Attempt keeps ownership: the pointer is good until attempt is reset, in InitGame or in
  // OnDestroyed.
  co_return &*attempt->adapter;
}

// Asks again as often as the player wants to.
Task<> AppController::ValidateLocalPlayer() {
  while (true) {
    const AsyncResult result = co_await attempt->adapter->ValidateLocalPlayer();
    if (result.Success()) co_return;
    DebugUtils::Log(kTag, engine::Format("ValidateLocalPlayer error. Code - \"{0}\"; Message - \"{1}\"",
                                         result.ErrorCodeOrDefault(), result.ErrorMessage.value_or("")));
    // A fresh completion for each round, shared by copy with the alert's button. After two
    // failures and a success there have been three requests, two alerts and two checks of the
    // time.
    engine::Completion<> again;
    AddInitErrorAlert(The<AlertsFeature>(), [again]() mutable { again.Complete(); });
    co_await again;
    co_await The<Chronometer::TimeModule>().Validate();
  }
}

void AppController::OnGameConnected() {
  DebugUtils::Log(kTag, "OnGameConnected");
  attempt->controller->OnGameConnected();
}

Task<> AppController::LaunchGame() {
  DebugUtils::Log(kTag, "Launch Game: Begin");
  UpdateInitEvent(InitializationEvent::StartPostInit);
  attempt->controller->PostInit();
  router->PostInit();
  recentEvent = InitializationEvent::StartLoadScene;
  if (!co_await router->LoadScene(Managers::Router::SceneKeys::game, LoadSceneMode::Additive))
    throw std::runtime_error("The scene of the game is not among those of the router");
  The<Game::BattleController>().Init();
  const auto goHome = [this] { router->GoTo(Managers::Router::RoutKeys::Hub::hubBattlePage, {}, true); };
  // Not awaited: the launch goes on while the tutorial may still be running. goHome can be called
  // later, so it needs this controller and its router alive.
  The<Game::TutorialController>().Init(goHome).Forget();
  recentEvent = InitializationEvent::GameInitialized;
  auto& roots = The<DInjector>();
  roots.SetRootDependency(*roots.CreateCompositionRoot(DITag::game), DITag::core);
  // Raised last, as it changes what OnFrame makes of a missing battle controller: before, the game
  // is still starting; after, it is quitting.
  gameLaunched = true;
  DebugUtils::Log(kTag, "Launch Game: End");
}

// ---- While the game runs ----

void AppController::OnFrame() {
  GameCore::AppController::OnFrame();
  // It is quitting: the units have lost their views.
  if (gameLaunched && !FindThe<Game::BattleController>()) return;
  // Ticks begin as soon as InitGame has emplaced the controller, so frames reach it while the
  // player is still being validated and before PostInit.
  if (attempt && attempt->controller) attempt->controller->Tick(The<engine::Clock>().Delta());
}

void AppController::OnFixedStep() {
  if (attempt && attempt->controller) attempt->controller->FixedTick();
}

// Undone in the reverse of the order made: the attempt first, while the router and the core root
// still stand. The exchange leaves coreRoot null, so no pointer to a destroyed root is kept.
void AppController::OnDestroyed() {
  attempt = nullptr;
  router = nullptr;
  The<DInjector>().DestroyCompositionRoot(std::exchange(coreRoot, nullptr));
}

}  // namespace Tovaru
