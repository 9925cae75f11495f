#pragma once
#include "game/app/game_manager.h"
#include "game/battle/ecs/game_systems.h"

namespace Tovaru::Game {

// The game itself, apart from its screens: what is saved, the managers, and the world of all entities. When
// it ends, nothing of it is left, so that a failed start can be tried again.
class GameController {
 public:
  GameController(GameCore::Features::Save::ISaveProvider& saves, const IBattlePasses* passes);

  void OnGameConnected() { manager.PrePostInit(); }
  void PostInit() { manager.PostInit(); }

  void Tick(float scaledSeconds);  // every frame
  void FixedTick() { manager.Time().FixedTick(); }

  GameState& State() { return state; }

 private:
  GameState state;
  GameManager manager;
  std::optional<Systems::GameSystems> systems;
};

}  // namespace Tovaru::Game
