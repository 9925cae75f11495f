#pragma once
#include "engine/core/event.h"
#include "foundation/adapters/adapter_records.h"
#include "foundation/base/callbacks.h"
#include "framework/core/track_reward.h"

namespace Tovaru::PELX {
struct PELXShopItem;
}

namespace Tovaru::GameCore::Features::BattlePass {

class IBattlePassMainViewConfig;  // in battle_pass_look.h
class SeasonBattlePassInstance;

// What one stage of a pass gives on one of its two tracks.
struct RewardsConfig {
  std::optional<TrackReward> baseReward, alternateReward;  // the second where the first is of no use

  const std::optional<TrackReward>& Choose(BattlePassRewardType type) const {
    return type == BattlePassRewardType::Alternative ? alternateReward : baseReward;
  }

  static void Fields(auto& self, auto& field) {
    field("base_reward", self.baseReward);
    field("alternate_reward", self.alternateReward);
  }
};

struct StageConfig {
  int32_t id = 0;         // its level
  int64_t skipPrice = 0;  // in hard currency
  int32_t completionPoints = 0;
  std::optional<RewardsConfig> free, paid;

  const std::optional<RewardsConfig>& Track(bool isPaid) const { return isPaid ? paid : free; }

  static void Fields(auto& self, auto& field) {
    field("Id", self.id);
    field("skip_price", self.skipPrice, {.required = true, .min = 0});
    field("completion_points", self.completionPoints, {.required = true, .min = 0});
    field("free", self.free);
    field("paid", self.paid);
  }
};

// One battle pass: stages that the player completes with points while it lasts. Each has a free reward, and
// one for those who have bought the pass. Nothing in it reacts to time by itself.
class IBattlePassInstance {
 public:
  virtual ~IBattlePassInstance() = default;

  virtual int32_t Id() const = 0;
  virtual const std::string& EventNameKey() const = 0;
  virtual const std::string& EventDescKey() const = 0;
  virtual const engine::Event<>& OnDataChanged() const = 0;
  virtual SeasonBattlePassInstance* AsSeason() { return nullptr; }  // none for a plain pass

  const IBattlePassMainViewConfig* MainViewConfig() const { return look.get(); }  // or none
  void SetMainViewConfig(std::shared_ptr<const IBattlePassMainViewConfig> next) { look = std::move(next); }

  // ---- Its time ----
  virtual bool IsBattlePassStarted() const = 0;
  virtual int64_t GetSecondsToEnd() const = 0;  // 0 or less when it takes no more points
  virtual bool IsOver() const = 0;              // for good
  virtual void TriggerBattlePass() = 0;         // starts it afresh, unless it runs
  virtual void Finish() = 0;                    // it does not count as started until it is triggered again
  virtual void SetBattlePassViewed() = 0;
  virtual void DebugAddTime(int64_t seconds) = 0;  // moves its end

  // ---- Stages ----
  virtual std::span<const StageConfig> GetStagesList() const = 0;  // that of level 1 first
  virtual int32_t Level() const = 0;  // the one being earned, from 1; one more than the last when all is done
  virtual int32_t Points() const = 0;  // towards that level
  virtual void AddPoints(int32_t points) = 0;
  virtual void AddLevel() = 0;

  int32_t StageCount() const { return int32_t(GetStagesList().size()); }
  bool IsComplete() const { return Level() > StageCount(); }
  std::optional<int32_t> GetLevelCompletionPoints(int32_t level) const;  // outside them, of the nearest stage
  std::optional<int32_t> CurrentCompletionPoints() const { return GetLevelCompletionPoints(Level()); }
  float ShareOfLevel() const;  // from 0 to 1; full when all is done, or no points are needed

  // ---- Rewards ----
  virtual bool CheckCanTakeReward(const BattlePassLevelInfo& info) const = 0;
  virtual bool CheckRewardTaken(const BattlePassLevelInfo& info) const = 0;
  virtual bool TakeReward(const BattlePassLevelInfo& info) = 0;
  virtual std::vector<BattlePassRewardInfo> TakeAllRewards() = 0;  // those that are earned
  // Gives what was earned in a pass that is over and not taken in time. A new beginning does so first.
  virtual void PayLateRewards() = 0;
  virtual const engine::Event<const BattlePassRewardInfo&>& OnPaidLate() const = 0;

  // ---- Purchases ----
  virtual bool Purchased() const = 0;
  virtual engine::Task<AsyncResult> TryPurchaseBattlePass() = 0;
  virtual void SetPurchaseBattlePass() = 0;  // it has been paid; a second call does nothing
  virtual engine::Task<AsyncResult> TryPurchaseSkipStage() = 0;
  std::optional<int64_t> GetSkipPrice() const;  // of the stage being earned; none when there is none

 private:
  std::shared_ptr<const IBattlePassMainViewConfig> look;
};

// The feature that has them. When they start, the game decides.
class IBattlePasses {
 public:
  virtual ~IBattlePasses() = default;
  virtual std::vector<IBattlePassInstance*> Instances() const = 0;
  // Each has the id of the pass that it sells.
  virtual std::vector<PELX::PELXShopItem*> ShopItems() const = 0;

  IBattlePassInstance* GetBattlePassInstance(int32_t id) const;  // or none
};

}  // namespace Tovaru::GameCore::Features::BattlePass
