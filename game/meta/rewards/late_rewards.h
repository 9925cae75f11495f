#pragma once
#include "engine/core/hold.h"
#include "game/core/configs/rewards.h"
#include "game/meta/rewards/take_result.h"

namespace Tovaru::Game {

// What the player had earned in a day or a battle pass that then ended. It was given to him without a tap,
// and waits here, as The<LateRewards>(), until a screen has told him.
class LateRewards {
 public:
  // While that token lasts, chests that are given wait as well: he opens them once he has been told.
  [[nodiscard]] engine::Subscription Give() { return giving.Take(); }
  bool IsGiving() const { return giving.IsHeld(); }

  void Add(const RewardPtr& reward);
  void AddChest(ChestTakeResult chest) { chests.push_back(std::move(chest)); }
  void ForgetMoney() { money.clear(); }  // he has seen it fly in
  std::vector<RewardPtr> TakeAll();      // the money of each kind as one
  std::vector<ChestTakeResult> TakeChests() { return std::exchange(chests, {}); }

 private:
  std::map<CurrencyType, double> money;
  std::vector<RewardPtr> others;
  std::vector<ChestTakeResult> chests;
  engine::Hold giving;
};

}  // namespace Tovaru::Game
