#pragma once
#include "game/api/battle_kinds.h"
#include "game/api/keys.h"
#include "game/core/configs/rewards.h"

namespace Tovaru::Game::Quests {

// All that the quests ask of the game around them.
class IQuestHost {
 public:
  struct Levels {
    int32_t current = 0, max = 0;
  };
  virtual ~IQuestHost() = default;

  virtual int64_t TotalTime() const = 0;

  virtual int32_t NextLocation() const = 0;  // of the storyline; it stays at the last one
  virtual int32_t LastLocation() const = 0;
  virtual int32_t LastPassedLocation(BattleType mode) const = 0;  // -1: none
  virtual int32_t HellWaveRecord() const = 0;
  virtual bool IsAvailableBattleMode(BattleType mode) const = 0;
  virtual bool IsBattle() const = 0;
  virtual std::optional<int32_t> BattleLocation() const = 0;  // until the battle is cleared

  virtual int32_t BestHeroLevel() const = 0;
  virtual std::optional<Levels> PropertyLevels(const UnitPropertyKey& property) const = 0;
  virtual std::vector<int32_t> LevelsLeftOfEachProperty() const = 0;
  // None for a category that is unknown or has no properties.
  virtual std::optional<int32_t> LevelsLeftInCategory(const UnitPropertyCategoryKey& category) const = 0;
  virtual int32_t LevelsLeftInLabs() const = 0;
  virtual bool IsOpenGroup(const UnitPropertyCategoryKey& category, const std::string& group) const = 0;

  // Keys of texts; empty for what is unknown.
  virtual LocalizeKey PropertyName(const UnitPropertyKey& property) const = 0;
  virtual LocalizeKey CategoryName(const UnitPropertyCategoryKey& category) const = 0;
  virtual LocalizeKey GroupName(const UnitPropertyCategoryKey& category, const std::string& group) const = 0;

  virtual UnitPropertyCategoryKey CategoryOf(const UnitPropertyKey& property) const = 0;
  virtual int32_t CastleTabOf(const UnitPropertyCategoryKey& category) const = 0;  // -1: none
  virtual bool IsFreeAdRewardOnOffer() const = 0;

  virtual void TakeReward(const BaseReward& reward) = 0;
  [[nodiscard]] virtual engine::Subscription PayLate() = 0;  // while it lasts, rewards are paid without a tap
  virtual void TellPaidLate(const RewardPtr& reward) = 0;    // of one of those
  virtual void ReportQuestComplete(const std::string& description) = 0;
};

}  // namespace Tovaru::Game::Quests
