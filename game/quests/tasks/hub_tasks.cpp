/*
 * Turns ad views, upgrades and opened groups into progress, by adding up events or by following
 * the level or state that the host reports. ReadParameters has to fill in the keys first, since
 * progress, texts, actions and CanBeDone rest on them. For the tasks that count upgrades,
 * CanBeDone also books their targets in the shared TaskDemands, so a later task is weighed
 * together with the earlier ones.
 */
#include "game/quests/tasks/hub_tasks.h"

namespace Tovaru::Game::Quests {

using Action = std::unique_ptr<IQuestExternalAction>;

bool OccurrenceTask::Advance(const QuestEvent& event) {
  // With a limit, the ends of battles are heard as well and must not count as occurrences. They
  // are appended to the list, so the front is the task's own key.
  if (event.key != GetProgressEvents().front()) return false;
  Add(1);
  return true;
}

Action AdsViewTask::MakeSourceAction() const { return std::make_unique<AdsScrollAdsExternalAction>(host); }

Action LabUpgradesTask::MakeSourceAction() const { return std::make_unique<OpenLabUpgradeExternalAction>(); }

// Here and for any upgrades, every task that asks counts the supply anew.
bool LabUpgradesTask::CanBeDone(TaskDemands& demands) const {
  demands.labs.demand += target;
  demands.labs.supply += host.LevelsLeftInLabs();
  return demands.labs.IsMet();
}

Action AnyUpgradesTask::MakeSourceAction() const {
  return std::make_unique<MetaUnitPropertyExternalAction>(host, UnitPropertyKey());
}

bool AnyUpgradesTask::CanBeDone(TaskDemands& demands) const {
  demands.upgrades.demand += target;
  for (int32_t left : host.LevelsLeftOfEachProperty()) {
    // From a supply of 0, with 5 wanted and 3, 4 and 9 left, it stops at 7. When the supply falls
    // short, the demand stays booked all the same.
    demands.upgrades.supply += left;
    if (demands.upgrades.IsMet()) return true;
  }
  return false;
}

bool CategoryUpgradesTask::ReadParameters() {
  const auto values = Parameters(2);
  if (values.empty()) return false;
  categoryKey = ConvertItem<std::string>(values[1]);
  return SetTarget(values[0]) && !categoryKey.IsEmpty();
}

bool CategoryUpgradesTask::Advance(const QuestEvent& event) {
  if (event.key != EventKeys::upgradeMetaProperty) return false;
  // One event can list several upgrades: three of them, two in this category, add 2 but report
  // progress once.
  const double before = control;
  event.ForEach<PropertyUpgraded>(EventArgsKeys::UpgradeMetaProperty::data,
                                  [&](const PropertyUpgraded& upgrade) {
                                    if (upgrade.category == categoryKey) Add(1);
                                  });
  return control > before;
}

bool CategoryUpgradesTask::CanBeDone(TaskDemands& demands) const {
  const auto left = host.LevelsLeftInCategory(categoryKey);
  if (!left) return false;
  TaskDemands::Balance& balance = demands.categories[categoryKey];
  // Demand adds up over the tasks, while supply is set afresh so that the same levels are not
  // counted twice. With 10 left, targets of 4 and 7 make a demand of 4 and then 11, and the second
  // task is refused.
  balance = {balance.demand + target, double(*left)};
  return balance.IsMet();
}

std::string CategoryUpgradesTask::GetDescription(std::string_view language) const {
  return Text(kind.text, {Pretty(target), Text(host.CategoryName(categoryKey).Text())}, language);
}

Action CategoryUpgradesTask::MakeSourceAction() const {
  return std::make_unique<MetaPropInCategoryExternalAction>(host, categoryKey);
}

bool PropertyLevelTask::ReadParameters() {
  const auto values = Parameters(2);
  if (values.empty()) return false;
  // The name comes first and the number second, the other way round than in CategoryUpgradesTask.
  propertyKey = ConvertItem<std::string>(values[0]);
  return SetTarget(values[1]) && !propertyKey.IsEmpty();
}

bool PropertyLevelTask::Advance(const QuestEvent& event) {
  bool rose = false;
  // control takes on each level seen, even a lower one, and rose stays true once any step went up.
  // From 3, a host level of 4 and a listed 5 leave it at 5.
  auto see = [&](double seen) { rose |= std::exchange(control, seen) < seen; };
  if (const auto levels = host.PropertyLevels(propertyKey)) see(levels->current);
  if (event.key != EventKeys::upgradeMetaProperty) return rose;
  event.ForEach<PropertyUpgraded>(EventArgsKeys::UpgradeMetaProperty::data,
                                  [&](const PropertyUpgraded& upgrade) {
                                    if (upgrade.property == propertyKey) see(upgrade.level);
                                  });
  return rose;
}

bool PropertyLevelTask::CanBeDone(TaskDemands&) const {
  const auto levels = host.PropertyLevels(propertyKey);
  // An unknown property, a level already reached and one at its maximum leave nothing to do.
  return levels && levels->current < target && levels->current < levels->max;
}

std::string PropertyLevelTask::GetDescription(std::string_view language) const {
  const LocalizeKey name = host.PropertyName(propertyKey);
  // A property without a name is shown by its key.
  return Text(kind.text, {name.IsEmpty() ? propertyKey.Text() : Text(name.Text()), Pretty(target)}, language);
}

Action PropertyLevelTask::MakeSourceAction() const {
  return std::make_unique<MetaUnitPropertyExternalAction>(host, propertyKey);
}

bool HeroLevelTask::Advance(const QuestEvent& event) {
  bool rose = RaiseTo(host.BestHeroLevel());
  if (event.key != EventKeys::upgradeHero) return rose;
  event.ForEach<int32_t>(EventArgsKeys::UpgradeHero::level, [&](int32_t newLevel) {
    // A listed level above control lifts it by one, not to that level: from 5, a single 7 gives 6.
    // The host's best level has been taken in before.
    if (control < newLevel) rose = RaiseTo(control + 1);
  });
  return rose;
}

Action HeroLevelTask::MakeSourceAction() const { return std::make_unique<OpenHubHeroExternalAction>(); }

bool OpenGroupTask::ReadParameters() {
  const auto values = Parameters(2);
  if (values.empty()) return false;
  categoryKey = ConvertItem<std::string>(values[0]);
  groupId = ConvertItem<std::string>(values[1]);
  return !categoryKey.IsEmpty() && !groupId.empty();
}

bool OpenGroupTask::Count(const QuestEvent& event) {
  // The host is asked only while isOpen is false, so a group that it reports as open is news once.
  // A group listed in the event counts without the host's answer.
  bool opened = !isOpen && host.IsOpenGroup(categoryKey, groupId);
  if (event.key == EventKeys::upgradeMetaCategory) {
    event.ForEach<GroupOpened>(EventArgsKeys::UpgradeMetaCategory::unitPropertyArray,
                               [&](const GroupOpened& group) {
                                 opened |= group.category == categoryKey && group.groupId == groupId;
                               });
  }
  isOpen |= opened;
  return opened;
}

bool OpenGroupTask::Read(const engine::Json& node) {
  if (!node.Has(kind.countKey)) return false;
  isOpen = node[kind.countKey].AsBool();
  return true;
}

std::string OpenGroupTask::GetDescription(std::string_view language) const {
  return Text(kind.text, {Text(host.GroupName(categoryKey, groupId).Text())}, language);
}

Action OpenGroupTask::MakeSourceAction() const {
  return std::make_unique<MetaPropInCategoryExternalAction>(host, categoryKey);
}

}  // namespace Tovaru::Game::Quests
