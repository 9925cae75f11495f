#pragma once
#include "game/core/configs/rewards.h"

namespace Tovaru::Game {

// What the player had earned in a day or a battle pass that then ended. It was given to him without a tap,
// and waits here, as The<LateRewards>(), until a screen has told him.
class LateRewards {
 public:
  void Add(const RewardPtr& reward);
  void ForgetMoney() { money.clear(); }  // he has seen it fly in
  std::vector<RewardPtr> TakeAll();      // the money of each kind as one

 private:
  std::map<CurrencyType, double> money;
  std::vector<RewardPtr> others;
};

}  // namespace Tovaru::Game
