/*
 * Turns the settings and the save of a bonus into its tasks, and answers from their conditions
 * whether it may be shown, opened, kept open and rewarded. The container decides nothing by
 * itself: the systems ask it again and again and keep its answers as tags on the entity. Its
 * rewards and its conditions are cancelled by separate calls.
 */
#include "game/bonuses/global/bonus_info.h"

#include "foundation/base/logger.h"

namespace Tovaru::Game::Components {

// The save is loaded last, when the cancel conditions too have been made through saved.
GBonusInfo::GBonusInfo(const BonusPropertyView& data, const engine::Json& saveData)
    : LevelledInfo(data), cancelCondition(saved.Make(data.cancelConditions, blueprint.Overrides())) {
  saved.Load(saveData);
}

void GBonusInfo::SetupEntity(const std::shared_ptr<GBonusInfo>& bonus, Entity entity) {
  entity.Replace(GBonusContainer(bonus));
  for (const auto& view : bonus->Data().components) {
    if (view) view->Create(entity, bonus);
  }
}

bool GBonusContainer::StartCheckPrepareToActivate() const {
  const auto& conditions = info->ConditionsOpen();
  return std::none_of(conditions.begin(), conditions.end(), [](auto& each) { return each->IsHidden(); });
}

bool GBonusContainer::StartExecutionCheckActivateProcess(Entity bonus) const {
  info->ConditionsOpen().Reset(bonus, bonus, *bonus.GetWorld());
  return CheckAll(info->ConditionsOpen(), bonus);
}

// Without cancel conditions it stays open for good; otherwise one that holds, such as a running
// timer, is enough.
bool GBonusContainer::StartCheckCancelToActivate(Entity bonus) const {
  return info->CancelCondition().Count() == 0 || CheckAny(info->CancelCondition(), bonus);
}

int32_t GBonusContainer::StartExecutionConditionsLevelProcess(Entity bonus) const {
  if (current) current->conditions.Reset(bonus, bonus, *bonus.GetWorld());
  if (info->MaxLevelRewards() > 1) DebugUtils::Error("GBonusContainer", "support only one lvl container");
  int32_t found = -1;
  for (int32_t level = 0; level < info->MaxLevelRewards(); ++level) {
    const auto& conditions = info->FindLevel(level)->conditions;
    // There is no break: level 1 wins even where level 0 fails.
    if (conditions.Count() == 0 || CheckAny(conditions, bonus)) found = level;
  }
  return found;
}

// Stricter than the choice of the level: of two conditions one is enough to find level 0, but here
// both must hold.
bool GBonusContainer::RewardCheckCancelContainer(int32_t level, Entity bonus) const {
  const GBonusInfo::Level* asked = info->FindLevel(std::min(level, info->MaxLevelUpgrades()));
  if (!asked) return false;
  if (info->MaxLevelRewards() > 1) {
    DebugUtils::Error("GBonusContainer",
                      "Bonus Id " + info->Id() + " error count lvl container. Available only 1");
  }
  return CheckAll(asked->conditions, bonus);
}

void GBonusContainer::StartCancelRewardProcess(Entity bonus) {
  if (current) {
    // The rewards are reached through current, so they go before the level is left.
    for (const auto& reward : current->rewards) reward->Cancel(bonus);
  }
  LeaveLevel(bonus);
}

void GBonusContainer::CancelConditions(Entity bonus) const {
  const auto cancel = [&](const TasksContainer<ConditionBonusTask>& conditions) {
    for (const auto& condition : conditions) condition->Cancel(bonus);
  };
  for (const GBonusInfo::Level& level : info->LevelContainers()) cancel(level.conditions);
  cancel(info->ConditionsOpen());
  cancel(info->CancelCondition());
}

}  // namespace Tovaru::Game::Components
