#pragma once
#include "engine/core/event.h"

namespace Tovaru::PELX {
struct PELXShopItem;
}

namespace Tovaru::GameCore::Features::BattlePass {

class IBattlePassMainViewConfig;  // in battle_pass_look.h

// What one level of a pass gives on one of its two tracks.
struct StageRewards {
  struct Reward {
    int32_t type = 0;
    std::string additionalInfo;  // JSON: the reward as the game knows it
  };
  Reward baseReward, alternateReward;  // the second where the first is of no use
};

struct StageConfig {
  std::optional<StageRewards> free, paid;
};

// One battle pass: a row of rewards that the player earns while it lasts.
class IBattlePassInstance {
 public:
  virtual ~IBattlePassInstance() = default;
  virtual int32_t Id() const = 0;
  virtual bool IsBattlePassStarted() const = 0;
  virtual int64_t GetSecondsToEnd() const = 0;  // 0 or less when it is over
  virtual void TriggerBattlePass() = 0;         // starts it
  virtual void AddPoints(int32_t points) = 0;
  virtual void DebugAddTime(int64_t seconds) = 0;                  // moves its end
  virtual std::span<const StageConfig> GetStagesList() const = 0;  // that of level 1 first
  virtual bool CheckRewardTaken(int32_t level, bool isPaid) const = 0;
  virtual const engine::Event<>& OnDataChanged() const = 0;

  const IBattlePassMainViewConfig* MainViewConfig() const { return look.get(); }  // or none
  void SetMainViewConfig(std::shared_ptr<const IBattlePassMainViewConfig> next) { look = std::move(next); }

 private:
  std::shared_ptr<const IBattlePassMainViewConfig> look;
};

// The feature that has them. When they start, the game decides.
class IBattlePasses {
 public:
  virtual ~IBattlePasses() = default;
  virtual std::vector<IBattlePassInstance*> Instances() const = 0;
  virtual std::vector<PELX::PELXShopItem*> ShopItems() const = 0;  // what they sell in the store

  IBattlePassInstance* GetBattlePassInstance(int32_t id) const {  // or none
    const auto all = Instances();
    const auto at = std::find_if(all.begin(), all.end(), [&](auto* each) { return each->Id() == id; });
    return at == all.end() ? nullptr : *at;
  }
};

}  // namespace Tovaru::GameCore::Features::BattlePass
