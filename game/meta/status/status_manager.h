#pragma once
#include "game/api/time_manager.h"
#include "game/meta/rewards/take_result.h"
#include "game/meta/status/status_info.h"

namespace Tovaru::Game {

class RewardsManager;

// Lifts the player's status as he spends, and pays the reward that comes with it again and again.
class StatusManager {
 public:
  StatusManager(StatusInfo& info, const ITimeManager& time);

  StatusInfo& Info() const { return info; }
  void OnCrystalsSpend(double amount) { info.NoteSpending(StatusRequirementsType::HardCurrency, amount); }
  void OnRealBuySuccess(double dollars) { info.NoteSpending(StatusRequirementsType::RealBuy, dollars); }

  bool CanTakeReward() const;
  TakeResult TakeReward();

 private:
  StatusInfo& info;
  LazyInject<RewardsManager> rewards;
  engine::Subscription ticks;
};

}  // namespace Tovaru::Game
