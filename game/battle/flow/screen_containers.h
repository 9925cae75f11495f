#pragma once
#include "engine/core/ref.h"
#include "game/api/keys.h"
#include "game/api/names.h"
#include "game/core/configs/battle_reward_config.h"
#include "game/core/configs/rewards.h"
#include "game/meta/story/battle_result_info.h"

// The parts of the battle's screen that a battle reports to. Each is in "core" while its screen is there, and
// the battle goes on without it.
namespace Tovaru::Game {

// The time until a fallen hero is back.
class ISpawnHeroItem {
 public:
  virtual ~ISpawnHeroItem() = default;
  virtual void Init(const std::string& timerText, const std::string& heroId) = 0;
  virtual void UpdateTimer(const std::string& text) = 0;
  virtual void Hide() = 0;  // it is free again
};

class ISpawnHeroContainer {
 public:
  virtual ~ISpawnHeroContainer() = default;
  virtual engine::Ref<ISpawnHeroItem> GetFreeItemSpawn() = 0;  // none when all are taken
};

// Rewards that rise from a place in the world. With `isOrder` they wait for their turn.
class IUnitsRewardContainer {
 public:
  virtual ~IUnitsRewardContainer() = default;
  virtual void CreateWorldPositionItem(const Earnings& currencies, Vec3 position, bool isOrder) = 0;
  virtual void CreateWorldPositionItem(const std::vector<RewardPtr>& rewards, Vec3 position,
                                       bool isOrder) = 0;
  virtual void CreatePropReward(const UnitPropertyKey& key, Vec3 position, bool isOrder) = 0;  // "+1"
  virtual Vec2 WorldToScreenPoint(Vec3 position) const = 0;
};

// The list of what waves have paid, at the side of the screen.
class IRewardPanel {
 public:
  virtual ~IRewardPanel() = default;
  virtual void StartView(const Earnings& currencies, Vec2 fromScreenPoint) = 0;
  virtual void StartView(const std::vector<RewardPtr>& rewards, Vec2 fromScreenPoint) = 0;
};

// What enemies drop. An item pays itself when it is tapped.
class ITapRewardContainer {
 public:
  virtual ~ITapRewardContainer() = default;
  virtual void CreateTapItem(const TapChanceData& drop, Vec3 position) = 0;
  virtual void SetLastRewardPosition(Vec2 position) = 0;  // where an enemy has died last
};

}  // namespace Tovaru::Game
