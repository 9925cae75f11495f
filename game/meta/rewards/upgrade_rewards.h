#pragma once
#include "engine/core/task.h"
#include "foundation/base/di.h"
#include "game/api/keys.h"
#include "game/core/configs/rewards.h"

namespace Tovaru::Game {

struct UnitPropertyGroup;
class MetaUpgradeManager;

// What the alert that presents properties is opened with.
struct UnitPropertyAlertData {
  std::vector<std::pair<UnitPropertyKey, int32_t>> unitPropertyItems;  // each with its level
};

// The rewards that raise the castle for free.
class UpgradeRewards {
 public:
  bool CanTake(const PropertyUpgradeReward& reward) const;  // it is open, and has room for all the levels
  bool CanTake(const CategoryUpgradeReward& reward) const;  // its group is the next one of the category
  void Take(const PropertyUpgradeReward& reward);
  void Take(const CategoryUpgradeReward& reward);

 private:
  engine::Task<> ShowAlertAsync(UnitPropertyCategoryKey category, engine::CancelToken token);
  const UnitPropertyGroup* GetGroup(const UnitPropertyCategoryKey& category, int32_t ahead) const;

  LazyInject<MetaUpgradeManager> upgrades;
  engine::CancelSource pendingAlert;
};

}  // namespace Tovaru::Game
