#pragma once
#include "foundation/base/callbacks.h"
#include "game/meta/rewards/take_result.h"

namespace Tovaru::Game {

class VersusPointInfo;

// Takes the player from the clans' screens to the game's own. Found in "core".
class IVersusStage {
 public:
  struct BattleCalls {
    Block<> started;
    Block<bool, double> ended;  // whether it is won, and the stars of its waves
    Block<> left;               // also when it has failed to start, or never had an end
    Block<> dropped;            // instead of all these: another battle is being fought
    int32_t winStars = 0;       // the server adds these by itself
  };

  virtual ~IVersusStage() = default;
  virtual void StartBattle(VersusPointInfo& point, std::string battleId, BattleCalls calls) = 0;
  virtual bool ShowChest(ChestTakeResult chest) = 0;  // false: another one is being shown
};

}  // namespace Tovaru::Game
