#pragma once
#include "engine/core/reactive.h"
#include "foundation/base/configs_provider.h"
#include "framework/app/app_controller.h"
#include "framework/router/router.h"
#include "game/app/game_adapter.h"
#include "game/app/game_controller.h"
#include "game/core/game_configs.h"
#include "game/sound/game_sound.h"

namespace Tovaru {

// How far the start has come. Some of it runs side by side, so the middle ones may be passed over.
enum class InitializationEvent : int32_t {
  StartingInit = 0,
  StartingServicesInit = 1,
  ServicesInitialized = 2,
  StartingFeaturesInit = 3,
  StartingGameInit = 4,
  LoadConfig = 5,
  CreateGameController = 6,
  InitPlayer = 7,
  StartPostInit = 8,
  StartLoadScene = 9,
  GameInitialized = 10
};

// Brings the game up on the framework: the router and its loading screen, then, between the steps of the
// framework's own start, the configuration, the player's progress, the managers, and at last the hub. What
// fails on the way is said to the player in an alert, whose button tries it again.
class AppController final : public GameCore::AppController {
 public:
  const engine::Observable<std::optional<InitializationEvent>>& RecentInitializationEvent() const {
    return recentEvent;
  }
  // The player is known.
  const engine::Observable<bool>& OnGameInitialized() const { return gameInitialized; }
  const engine::Observable<bool>& OnGameLaunched() const { return gameLaunched; }

  static void SetMultiTouchState(bool on);
  static void SetSleepTimeoutState(bool neverSleeps);

  void OnStarted() override;
  void OnFrame() override;
  void OnFixedStep() override;
  void OnDestroyed() override;

 protected:
  engine::Task<AsyncResultOf<IGameAdapter*>> InitGame() override;
  engine::Task<> LaunchGame() override;

 private:
  // What one attempt to start has made. The next one begins without it.
  struct Attempt {
    explicit Attempt(const GameCore::IFeatureStorage& storage);
    Game::GameConfigs remoteConfigs;
    Providers::Configs::ConfigsProvider configs;
    engine::Bag offers;
    std::optional<Game::GameController> controller;
    std::optional<Game::GameAdapter> adapter;
    std::optional<Game::GameSound> sound;
  };

  void UpdateInitEvent(InitializationEvent next);  // never goes back
  void PrepareRouter();
  engine::Routine PostStart();
  engine::Task<> ValidateLocalPlayer();
  void OnGameConnected();

  engine::Property<std::optional<InitializationEvent>> recentEvent;
  engine::Property<bool> gameInitialized{false}, gameLaunched{false};
  CompositionRoot* coreRoot = nullptr;
  Managers::Router::RouterConfig routerConfig;
  std::unique_ptr<Managers::Router::IRouterStart> router;
  std::unique_ptr<Attempt> attempt;
};

}  // namespace Tovaru
