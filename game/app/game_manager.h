#pragma once
#include "game/app/game_state.h"
#include "game/core/game_save.h"
#include "game/core/time_manager.h"

namespace Tovaru::Game {

class OffersManager;
class HeroesManager;

// Makes the managers of the game, in three phases. The order is a contract: each may rely on those before it,
// on the configurations and, from the second phase on, on what was saved. All are found in "core" under their
// own types.
class GameManager {
 public:
  GameManager(GameState& state, GameCore::Features::Save::ISaveProvider& saves)
      : state(state), saves(saves) {}
  ~GameManager();

  void InitBaseManagers();
  void PrePostInit();  // the framework knows the game now
  void PostInit();     // right before the game begins

  TimeManager& Time() { return *time; }

 private:
  template <class T, class As = T, class... Args>  // also found as the interface that others know it by
  T& Make(const char* name, Args&&... args);

  GameState& state;
  GameCore::Features::Save::ISaveProvider& saves;
  std::vector<std::shared_ptr<void>> managers;
  engine::Bag offers;
  TimeManager* time = nullptr;
  OffersManager* offersManager = nullptr;
  HeroesManager* heroes = nullptr;
};

}  // namespace Tovaru::Game
