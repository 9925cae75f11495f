/*
 * Carries out the slow side of battles and hub locations as coroutine flows: clear the old field,
 * make the new record, load, warm up, open the screen. A flow starts with BeginFlow, which cancels
 * the one before it and sets the phase, and passes its token down to its steps. SetUpBattle and
 * SetUpLocation share ClearField, Preload and SetUpField, in that order. Their exceptions go
 * through Fails and TellOfFailure, which turn them into a question to the player. BattleState
 * holds the record and the phase, which the manager reads too.
 */
#include "game/battle/flow/lifecycle/battle_controller.h"

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/pictures.h"
#include "foundation/base/logger.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/core/tqgc.h"
#include "framework/localization/localization_feature.h"
#include "framework/router/rout_container.h"
#include "game/api/music.h"
#include "game/api/quest_events.h"
#include "game/api/routes.h"
#include "game/battle/ecs/game_systems.h"
#include "game/battle/flow/lifecycle/requests.h"
#include "game/battle/flow/locations/locations_controller.h"
#include "game/battle/flow/rewards/battle_payout.h"
#include "game/battle/view/preload/battle_preload.h"
#include "game/core/time_manager.h"
#include "game/meta/hell_mode/hell_mode_state.h"
#include "game/meta/player/player_manager.h"
#include "game/meta/story/storyline_state.h"
#include "game/meta/tutorial/tutorial_manager.h"
#include "game/meta/upgrades/meta_state.h"

namespace Tovaru::Game {

using namespace Components;
namespace RoutKeys = Managers::Router::RoutKeys;
namespace LoadingScreenKeys = Managers::Router::LoadingScreenKeys;

namespace {

constexpr const char* kControllerTag = "BattleController";
constexpr float kUsualDelta = 1 / 60.0f;  // every shot loses two or three frames beside its cooldown
constexpr int kSettlingFrames = 3;        // in which the world builds what was asked for, or removes it
constexpr double kLongestWarmUp = 10;     // real seconds
constexpr const char* kTryAgain = "BATTLE_ERROR_RETRY";

// Whether it failed. A cancellation is passed on, so that the flow that waits for this ends too.
engine::Task<bool> Fails(engine::Task<> work, const char* what, engine::CancelToken token) {
  bool hasFailed = false;
  try {
    co_await work;
  } catch (const engine::Cancelled&) {  // also of the scene, when the player leaves the game meanwhile
    throw;
  } catch (...) {
    // An error in a flow that was cancelled meanwhile counts as the cancellation: it is not logged
    // and the player is not asked about it.
    token.ThrowIfCancelled();
    engine::LogCaught(what);
    hasFailed = true;
  }
  // Work that came to its end in spite of a cancellation must not let the old flow go on either.
  token.ThrowIfCancelled();
  co_return hasFailed;
}

// Done when the player has answered.
engine::Task<> TellOfFailure(const char* button, engine::CancelToken token) {
  using namespace GameCore::Features::Alerts;
  using GameCore::Features::Localization::Localize;
  auto* alerts = FindThe<AlertsFeature>();
  if (!alerts) throw engine::Cancelled();  // nobody can ask him
  engine::Completion<> answer;
  alerts->AddAlert<ErrorAlert>(Localize("BATTLE_ERROR_TITLE"), Localize("BATTLE_ERROR_DESC"),
                               Localize(button), [answer]() mutable { answer.Complete(); });
  // The wait also ends when a new flow begins, so an unanswered alert does not keep the old one
  // alive.
  co_await engine::OrCancelled(answer.Wait(), token);
}

}  // namespace

void BattleController::OnCreated() { bag += DI::Offer<BattleController>(this); }

void BattleController::Init() {
  // The manager's constructor offers itself, the wallet and the upgrades for injection, so it has
  // to run before the controllers' Init, which may ask for them.
  manager.emplace(*this, *state, The<ActivitiesState>().Storyline(), The<MetaState>(), *time);
  for (const auto& controller : controllers) controller->Init();
}

BattleController::Token BattleController::BeginFlow(FieldPhase phase) {
  flow.Cancel();
  state->SetPhase(phase);
  return flow.Token();
}

// Asks the systems for something by putting an entity with the tag into the world.
template <class Tag>
Entity BattleController::Request() {
  return CreateEntity(game->GetWorld(), EntityType::Battle).Add<Tag>();
}

// ---- The start ----

engine::Task<> BattleController::StartBattle(MakeRecord create) {
  const Token token = BeginFlow(FieldPhase::Starting);
  // Read before the set-up, which itself goes to the battle's route. Afterwards a route would be
  // there even if there was none to return to.
  const bool hasHub = bool(router->CurrentRout().Get());
  // Each try gets its own copy of `create`, so a retry makes a new record after the failed one was
  // cleared.
  while (co_await Fails(SetUpBattle(create, token), "The battle cannot start", token)) {
    co_await ClearField(token);
    if (hasHub) {
      state->SetPhase(FieldPhase::Empty);
      GoHome();
      co_await TellOfFailure("BATTLE_ERROR_CLOSE", token);
      co_return;
    }
    co_await TellOfFailure(kTryAgain, token);
  }
  state->SetPhase(FieldPhase::Battle);
  const bool isCustom = manager->CurrentBattleType() != BattleType::None;
  // Paid after the set-up has succeeded, so a start that fails costs no energy.
  if (manager->CurrentBattleType() == BattleType::HellMode) The<HellModeState>().SpendEnergy();
  if (isCustom) customStarted.Raise(*state->Info());
  DebugUtils::Log(kControllerTag, isCustom ? "StartCustomBattle" : "StartBattle");
}

engine::Task<> BattleController::SetUpBattle(MakeRecord create, Token token) {
  // Held until this coroutine ends, also by an exception. The input is therefore free again when
  // the alert about a failure waits for its answer.
  const engine::Subscription input = router->HoldInput();
  router->HideLoadingScreen().Forget();
  co_await router->ShowLoadingScreen(LoadingScreenKeys::battle, true);
  // The router's calls take no token, so a cancellation during them is noticed by the check that
  // follows.
  token.ThrowIfCancelled();
  co_await ClearField(token);

  // The record is made between the two steps around it: ClearField would reset it, and Preload
  // reads both armies from it.
  const std::string viewId = create();
  co_await Preload(viewId, token);
  locations->ShowLocation(viewId);
  time->ResetTimeScaleOffset();
  co_await SetUpField(token);

  if (music) music->Play(MusicKeys::battleCommon);
  co_await router->GoToAsync(RoutKeys::Battle::main, LoadingScreenKeys::battle, true);
  token.ThrowIfCancelled();
  // Enemies are asked for after the battle's screen has opened, while the player's side was
  // already requested in SetUpField.
  Request<SpawnEnemyCycleTag>();
  game->SetBattleFinishState(true);
  The<engine::Pictures>().SetUsualDelta(kUsualDelta);
}

// ---- The end ----

void BattleController::SetBattleResult(BattleResult result) {
  if (!state->Info()) return;
  state->Info()->SetBattleResult(result);
  // The delay before the end screen runs in the battle's time, which a pause would stop. With the
  // result set first, a new pause is refused.
  if (manager->IsPausing()) manager->SetPauseState(false);
}

engine::Task<> BattleController::ShowReward(float delay) {
  BattleInfo* info = state->Info();
  if (!info || info->IsCompleted() || manager->IsClosing()) co_return;
  // This also ends a start that is still running. The phase has to be Battle here, or EndBattle
  // would return without telling anyone.
  const Token token = BeginFlow(FieldPhase::Battle);  // it may be given up while its screen still fades in
  engine::Subscription input = router->HoldInput();
  StopSystems();
  // Marked before the first wait, so that a second call during the delay returns at the check
  // above.
  info->Complete();
  co_await engine::Delay(delay, token);
  if (tutorial) tutorial->StartTrigger(TutorialTriggerKey::EndBattle);
  token.ThrowIfCancelled();
  while (co_await Fails(OpenEndScreen(), "The end of the battle cannot be shown", token)) {
    // Gives the input back, so that the player can answer the alert.
    input.End();
    co_await TellOfFailure(kTryAgain, token);
  }
}

// The screen shows what has been paid. None of this happens again when it has to be tried again.
engine::Task<> BattleController::OpenEndScreen() {
  BattleInfo& info = *state->Info();
  PayBattle(info.RewardInfo());
  // Moves the phase on to Ended. When the route fails after that and this runs again, the call
  // returns at once and its event is not raised twice.
  manager->EndBattle(info);
  The<PlayerManager>().UpdatePlayerScore();
  const bool isWin = info.Result().Get() == BattleResult::Win;
  const RoutArgs arguments{Managers::Router::RoutArgKeys::Battle::EndBattle::data(isWin)};
  co_await router->GoToAsync(RoutKeys::Battle::endBattle, {}, false, arguments);
}

engine::Task<> BattleController::CloseBattle() {
  // The loading screen may outlast the scene, and the catch below swallows that cancellation too.
  // So this reference is checked before a member is touched.
  const engine::Ref<BattleController> self = this;
  const Token token = BeginFlow(FieldPhase::Closing);
  const engine::Subscription input = router->HoldInput();
  // The progress and the type are copied now, since another flow may replace both during the wait.
  const std::optional<BattleProgress> left =
      state->Info() ? std::optional(state->Info()->Progress()) : std::nullopt;
  const BattleType type = manager->CurrentBattleType();
  try {
    co_await router->ShowLoadingScreen(LoadingScreenKeys::battle, true);
  } catch (...) {
    // A missing loading screen must not keep the player in the battle, so leaving goes on without
    // it.
    engine::LogCaught("The battle is left without its loading screen");
  }
  if (!self) co_return;
  // Comes before the check of the token: the battle was left, even if a newer flow has taken over
  // meanwhile.
  if (left) EndBattleEventModule::OnEvent(left->result == BattleResult::Win, type, left->currentLocation);
  token.ThrowIfCancelled();
  co_await ClearField(token);
  state->SetPhase(FieldPhase::Empty);
  GoHome();
  DebugUtils::Log(kControllerTag, "EndBattle");
}

void BattleController::GoHome() {
  router->GoTo(RoutKeys::Hub::hubBattlePage, LoadingScreenKeys::battle, true);
  if (music) music->Play(MusicKeys::mainScreen);
}

// ---- The location behind the hub ----

engine::Task<> BattleController::ShowLocation(MakeRecord create) {
  const Token token = BeginFlow(FieldPhase::Opening);
  // There is no other screen to fall back to here, so it is tried again until it succeeds or a new
  // flow cancels it.
  while (co_await Fails(SetUpLocation(create, token), "The location cannot be shown", token))
    co_await TellOfFailure(kTryAgain, token);
  state->SetPhase(FieldPhase::Location);
  locations->SpawnLocationsView().Forget();
}

engine::Task<> BattleController::SetUpLocation(MakeRecord create, Token token) {
  // The same order as in SetUpBattle, but without a route, a loading screen or enemies. Those are
  // asked for later through LetHubEnemiesCome.
  co_await ClearField(token);
  const std::string viewId = create();
  co_await Preload(viewId, token);
  locations->ShowLocation(viewId);
  co_await SetUpField(token);
}

// Not a coroutine itself, so the old flow is cancelled and the phase is Empty by the time this
// returns, even if the clearing still takes a frame.
engine::Task<> BattleController::CloseLocation() { return ClearField(BeginFlow(FieldPhase::Empty)); }

void BattleController::LetHubEnemiesCome(bool areComing) {
  state->SetPhase(areComing ? FieldPhase::HubSpawn : FieldPhase::Location);
  if (areComing) {
    Request<SpawnEnemyHubTag>();
  } else {
    // Takes back the request alone. The field as a whole is cleared by removing BattleEntity, as
    // ClearField does.
    game->RemoveAllEntities<SpawnEnemyHubTag>();
  }
}

// ---- The field ----

engine::Task<> BattleController::Preload(std::string viewId, Token token) {
  // The ground is asked for before the units and awaited after them, so that the two loads can
  // overlap.
  const auto ground = locations->SpawnLocation(std::move(viewId));
  UnitInfos units(state->PlayerArmy().Units().begin(), state->PlayerArmy().Units().end());
  units.insert(units.end(), state->EnemyArmy().Units().begin(), state->EnemyArmy().Units().end());
  co_await The<BattlePreloadManager>().Preload(units);
  co_await ground;
  token.ThrowIfCancelled();
}

// The time may stand still meanwhile, so it counts frames.
engine::Task<> BattleController::SetUpField(Token token) {
  Request<PrepareBattleTag>();
  game->SetPreBattleSystemsState(true);
  game->SetBattleSystemsState(true);
  // Without this wait the filter below could still be empty because nothing has been built yet,
  // and the warm-up would seem to be over.
  co_await engine::Frames(kSettlingFrames, token);

  const Filter<PrepareBattleUnitTag> warmingUp(game->GetWorld());
  // A limit, not a failure: with the clock at 12.5 it is 22.5, and after that the set-up goes on
  // with whatever is ready.
  const double end = The<engine::Clock>().UnscaledTime() + kLongestWarmUp;
  co_await engine::Until([&] { return warmingUp.IsEmpty() || The<engine::Clock>().UnscaledTime() > end; },
                         token);
  co_await engine::Frames(kSettlingFrames, token);

  // Removes what the warm-up has built. The player's real units are requested after the removal
  // has settled, which makes at least nine frames of waiting in all.
  game->RemoveAllEntities<BattleEntity>();
  co_await engine::Frames(kSettlingFrames, token);
  Request<SpawnPlayerCycleTag>();
  manager->InitBattleSpeed();
}

engine::Task<> BattleController::ClearField(Token token) {
  if (state->Info()) {
    PayBattle(state->Info()->RewardInfo());  // it may be left without its end
    StopSystems();
    game->RemoveAllEntities<BattleEntity>();
    time->ResetTimeScaleOffset();
    // A cancellation here leaves the record in place, so the next ClearField still finds it and
    // goes through these steps again.
    co_await engine::NextFrame(token);  // they go, and give their views back
    state->Reset();
  }
  // Also without a record, so that no pause or chosen speed is carried over.
  manager->InitBattleSpeed();
}

// Undoes the switches of SetUpField and SetUpBattle together. It runs twice for a battle with an
// end screen, in ShowReward and again in ClearField, so it has to bear repeating.
void BattleController::StopSystems() {
  game->SetBattleSystemsState(false);
  game->SetPreBattleSystemsState(false);
  game->SetBattleFinishState(false);
  The<engine::Pictures>().SetUsualDelta(0);
}

}  // namespace Tovaru::Game
