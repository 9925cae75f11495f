#pragma once
#include "foundation/adapters/game_adapter.h"
#include "foundation/base/text_fields.h"
#include "framework/meta/passes/pass_analytics.h"

namespace Tovaru::GameCore::Features::BattlePass {

// Whom the passes of one feature talk to.
struct PassServices {
  Adapters::IGameAdapter* game = nullptr;  // none before it connects: nothing is given or sold then
  Adapters::IAnalyticsAdapter* analytics = nullptr;
  Block<IBattlePassInstance&> celebratePurchase;
  Block<> saveImportant;
  std::function<int32_t(int32_t pass)> comingPoints;  // earned already, so a save counts them in
};

// The plain kind of pass, and with it the rules that a season shares. Times are the game's total time.
class BattlePassInstance : public IBattlePassInstance, public engine::Referable {
 public:
  BattlePassInstance(BattlePassDataConfig config, const PassServices& services)
      : config(std::move(config)), services(services) {}

  int32_t Id() const override { return config.id; }
  const std::string& EventNameKey() const override { return config.eventNameKey; }
  const std::string& EventDescKey() const override { return config.eventDescKey; }
  const engine::Event<>& OnDataChanged() const override { return changed; }

  bool IsBattlePassStarted() const override { return GetSecondsToEnd() >= 1 && !isFinished; }
  int64_t GetSecondsToEnd() const override { return state.end - Now(); }
  bool IsOver() const override { return GetSecondsToEnd() < 1; }
  void TriggerBattlePass() override;
  void Finish() override { isFinished = true; }
  void SetBattlePassViewed() override;
  void DebugAddTime(int64_t seconds) override { state.end += seconds; }

  std::span<const StageConfig> GetStagesList() const override { return config.stages; }
  int32_t Level() const override { return state.level; }
  int32_t Points() const override { return state.points; }
  void AddPoints(int32_t points) override;
  void AddLevel() override;

  bool CheckCanTakeReward(const BattlePassLevelInfo& info) const override;
  bool CheckRewardTaken(const BattlePassLevelInfo& info) const override;
  bool TakeReward(const BattlePassLevelInfo& info) override { return Take(info).has_value(); }
  std::vector<BattlePassRewardInfo> TakeAllRewards() override;
  void PayLateRewards() override;
  const engine::Event<const BattlePassRewardInfo&>& OnPaidLate() const override { return paidLate; }

  bool Purchased() const override { return state.isPurchased; }
  engine::Task<AsyncResult> TryPurchaseBattlePass() override;
  void SetPurchaseBattlePass() override;
  engine::Task<AsyncResult> TryPurchaseSkipStage() override;

  virtual void Reset();  // all but its end
  virtual void FromJson(const engine::Json& json);
  virtual engine::Json ToJson() const { return engine::Write(ToSave()); }

 protected:
  struct State {
    std::vector<int32_t> takenFree, takenPaid;  // levels
    NumberInText end;
    int32_t level = 1, points = 0;
    bool isViewed = false, isPurchased = false;

    static void Fields(auto& self, auto& field) {
      field("taken_free_rewards", self.takenFree);
      field("taken_paid_rewards", self.takenPaid);
      field("time_to_end", self.end);
      field("current_level", self.level);
      field("current_points", self.points);
      field("start_viewed", self.isViewed);
      field("pass_purchased", self.isPurchased);
    }
  };

  static int64_t Now();
  bool TakesPoints() const { return !IsComplete() && GetSecondsToEnd() >= 1; }
  // Once the player can pay, and only if he is still on this stage: `advance`, then the price.
  engine::Task<AsyncResult> TryPurchaseSkip(int64_t price, Block<> advance);

  State WithPoints(int32_t points) const;
  State ToSave() const;

  virtual bool IsLastChance() const { return false; }
  virtual void NotePurchase() { state.isPurchased = true; }

  const BattlePassDataConfig config;
  const PassServices& services;
  State state{.level = 0};  // until it is reset or read
  bool isFinished = false;
  engine::EventSource<> changed;

 private:
  std::optional<BattlePassRewardInfo> Take(const BattlePassLevelInfo& info);
  void ReportCompleted(int32_t level, BattlePassLevelUpMethod method) const;

  engine::EventSource<const BattlePassRewardInfo&> paidLate;
};

}  // namespace Tovaru::GameCore::Features::BattlePass
