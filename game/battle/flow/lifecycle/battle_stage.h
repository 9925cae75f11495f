#pragma once
#include "engine/core/task.h"

namespace Tovaru::Game {

// What takes many frames, done in the scene by the BattleController. There is one field, so there is one
// thing at a time: the next one calls off what is under way, and cancels whoever waits for that.
class IBattleStage {
 public:
  // Makes the record of what comes once the field is clear, and gives the id of its location's view.
  using MakeRecord = std::function<std::string()>;

  virtual ~IBattleStage() = default;
  virtual engine::Task<> StartBattle(MakeRecord create) = 0;
  virtual engine::Task<> CloseBattle() = 0;
  virtual engine::Task<> ShowLocation(MakeRecord create) = 0;  // done when it stands there
  virtual engine::Task<> CloseLocation() = 0;
  virtual void LetHubEnemiesCome(bool areComing) = 0;
};

}  // namespace Tovaru::Game
