#pragma once
#include "framework/meta/passes/pass_instance.h"

namespace Tovaru::GameCore::Features::BattlePass {

// A pass with battles of its own, and with a closing period after its end: no points come then, but rewards
// can be taken, and buying it completes every stage.
class SeasonBattlePassInstance final : public BattlePassInstance {
 public:
  using BattlePassInstance::BattlePassInstance;

  SeasonBattlePassInstance* AsSeason() override { return this; }
  bool Initialized() const { return services.game; }

  // In the closing period only while a reward is left, also a paid one of a pass that was not bought.
  bool IsBattlePassStarted() const override;
  bool IsOver() const override { return GetSecondsToFinalEnd() < 1; }
  int64_t GetSecondsToFinalEnd() const { return season.finalEnd - Now(); }
  bool IsEndTimeActivated() const { return GetSecondsToEnd() < 1 && GetSecondsToFinalEnd() >= 0; }
  void TriggerBattlePass() override { TriggerBattlePassWithCustomTimeToEnd(config.timeToEnd); }
  void TriggerBattlePassWithCustomTimeToEnd(int64_t secondsToEnd);
  void DebugAddTime(int64_t seconds) override;

  void ReplaceFullPointsCountAndCalculateLevel(int32_t fullPointsCount);  // reports no level

  bool PurchasedInPrimeTime() const { return season.isPurchasedInPrimeTime; }
  int32_t HardCurrencyCompletePrice() const { return config.hardCurrencyCompletePrice; }
  engine::Task<AsyncResult> TryPurchaseFullSkip();

  // ---- Its battles ----
  int32_t AttackCounter() const { return season.winCount; }
  int32_t MaxAttackCounter() const { return config.winCountToComplete; }
  int64_t GetSecondsToNextAttack() const { return season.nextAttack - Now(); }
  bool IsCanStartBattle() const { return GetSecondsToNextAttack() < 1 && IsBattlePassStarted(); }
  void TryStartAttack() const;  // checks nothing
  void AddWinBattle();
  void ReplaceWinCountManually(int32_t count);

  void Reset() override;
  void FromJson(const engine::Json& json) override;
  engine::Json ToJson() const override { return engine::Write(Saved{ToSave(), season}); }

 private:
  bool IsLastChance() const override { return IsEndTimeActivated(); }
  void NotePurchase() override;
  bool HasUntakenReward() const;
  void CompleteAllStages();

  // What only seasons have.
  struct Season {
    int64_t finalEnd = 0, nextAttack = 0;
    int32_t winCount = 0;
    bool isPurchasedInPrimeTime = false;
  };
  struct Saved : State, Season {
    static void Fields(auto& self, auto& field) {
      field("taken_free_rewards", self.takenFree);
      field("taken_paid_rewards", self.takenPaid);
      field("time_to_end", self.end.value);  // a number here
      field("end_time", self.finalEnd);
      field("attack_timer", self.nextAttack);
      field("current_level", self.level);
      field("current_points", self.points);
      field("start_viewed", self.isViewed);
      field("pass_purchased", self.isPurchased);
      field("pass_purchased_in_prime_time", self.isPurchasedInPrimeTime);
      field("win_count", self.winCount);
    }
  };

  Season season;
};

}  // namespace Tovaru::GameCore::Features::BattlePass
