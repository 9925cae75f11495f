#pragma once
#include "game/battle/flow/lifecycle/battle_manager.h"
#include "game/battle/view/base_controller.h"

namespace Tovaru::Managers::Router {
class IRouter;
}

namespace Tovaru::Game {

class IMusicManager;
class LocationsController;
class TutorialManager;
namespace Systems {
class IGameController;
}

// Loads, sets the field up, opens the screens and clears all away again. Found in "core".
//
// One flow runs at a time. A new one cancels the one before it, which stops at its next wait.
class BattleController final : public BaseController, public IBattleStage {
 public:
  void OnCreated() override;
  void Init() override;  // makes the manager, then starts the scene's other controllers

  engine::Task<> StartBattle(MakeRecord create) override;
  engine::Task<> CloseBattle() override;
  engine::Task<> ShowLocation(MakeRecord create) override;
  engine::Task<> CloseLocation() override;
  void LetHubEnemiesCome(bool areComing) override;

  // A battle gets one result and one end screen, which opens after so many seconds of its time.
  void SetBattleResult(BattleResult result);
  engine::Task<> ShowReward(float delay);

  const engine::Event<BattleInfo&>& OnStartBattleComplete() const { return customStarted; }  // of custom ones

  static void Fields(auto& self, auto& field) { field("controllers", self.controllers, {.required = true}); }

 private:
  using Token = engine::CancelToken;

  Token BeginFlow(FieldPhase phase);
  engine::Task<> SetUpBattle(MakeRecord create, Token token);
  engine::Task<> SetUpLocation(MakeRecord create, Token token);
  engine::Task<> OpenEndScreen();
  void GoHome();

  engine::Task<> Preload(std::string viewId, Token token);
  engine::Task<> SetUpField(Token token);
  engine::Task<> ClearField(Token token);
  void StopSystems();
  template <class Tag>
  Entity Request();

  std::vector<engine::Ref<BaseController>> controllers;
  std::optional<BattleManager> manager;
  engine::CancelSource flow;
  engine::EventSource<BattleInfo&> customStarted;

  LazyInject<BattleState> state;
  LazyInject<TimeManager> time;
  LazyInject<Systems::IGameController> game;
  LazyInject<LocationsController> locations;
  LazyInject<Managers::Router::IRouter> router;
  LazyInject<IMusicManager> music;
  LazyInject<TutorialManager> tutorial;
};

}  // namespace Tovaru::Game
