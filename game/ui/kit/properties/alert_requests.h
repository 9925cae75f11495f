#pragma once
#include "game/meta/rewards/upgrade_rewards.h"

namespace Tovaru::Game {

// What the alert that presents groups of properties is opened with.
struct PropertyCategoryAlertData {
  std::vector<std::pair<UnitPropertyCategoryKey, int32_t>> categoryPropertyItems;  // the group of each level
};

// Both alerts show one card after the other, and pause a battle meanwhile.
void OpenUnitPropertyAlert(UnitPropertyAlertData data);
void OpenPropertyCategoryAlert(PropertyCategoryAlertData data);

}  // namespace Tovaru::Game
