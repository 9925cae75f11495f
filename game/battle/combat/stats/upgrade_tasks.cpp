/*
 * Tells tasks whether upgrade properties are open and what they are worth, from the battle while
 * one is on and otherwise from the player. ActionPropertyTask handles several keys and shares its
 * battle answers with other tasks, while its answers about the player stay its own.
 * ConditionPropertyTask handles one key and remembers its property and its answer.
 */
#include "game/battle/combat/stats/upgrade_tasks.h"

namespace Tovaru::Game::Blueprints {

namespace {

std::shared_ptr<IUpgradeProperty> Find(const std::shared_ptr<IPropertiesInfo>& info,
                                       const UnitPropertyKey& key) {
  return info ? info->GetProperty(key) : nullptr;
}

float ValueOf(const std::shared_ptr<IUpgradeProperty>& property) {
  return property ? property->CurrentValue().value_or(0) : 0;
}

// Which properties were open when a task of this battle first asked for them.
struct OpenInBattle {
  // Weak, so that these remembered answers don't keep a finished battle alive.
  std::weak_ptr<IPropertiesInfo> battle;
  std::map<UnitPropertyKey, bool> byKey;
};

}  // namespace

std::optional<bool> Upgrades::IsOpenInBattle(const UnitPropertyKey& key) const {
  const BattleProgress* info = state ? state->GetBattleInfo() : nullptr;
  // No answer differs from closed: callers can ask again later or take it as false.
  if (!info || !info->openMetaProperties) return std::nullopt;
  return info->IsOpen(key);
}

bool Upgrades::IsOpenForPlayer(const UnitPropertyKey& key) const {
  return meta && meta->IsAvailableUnitPropertyInCategory(key);
}

std::shared_ptr<IUpgradeProperty> Upgrades::FindProperty(const UnitPropertyKey& key) const {
  auto found = IsBattle() ? Find(OfBattle(), key) : nullptr;
  return found ? found : Find(OfPlayer(), key);
}

ActionPropertyTask::OpenByKey& ActionPropertyTask::KnownInBattle() const {
  auto& shared = The<OpenInBattle>();
  const auto battle = upgrades.OfBattle();
  // Answers belong to one battle; when another is on, they are dropped together.
  if (shared.battle.lock() != battle) shared = {battle, {}};
  return shared.byKey;
}

void ActionPropertyTask::InitProperty() {
  const bool isBattle = upgrades.IsBattle();
  OpenByKey& openByKey = isBattle ? KnownInBattle() : known;
  // An expired battle and no battle both compare as null, so KnownInBattle alone might keep old
  // answers here.
  if (!isBattle) KnownInBattle().clear();
  for (const UnitPropertyKey& key : propertyKeys) {
    // The first answer stays, even if the property opens later in the battle.
    if (key.IsEmpty() || openByKey.contains(key)) continue;
    openByKey[key] = isBattle ? upgrades.IsOpenInBattle(key).value_or(false) : upgrades.IsOpenForPlayer(key);
  }
}

bool ActionPropertyTask::IsOpenProperty(const UnitPropertyKey& key) const {
  const bool isBattle = upgrades.IsBattleOrDemo();
  if (isEveryCheckProperty)
    return isBattle ? upgrades.IsOpenInBattle(key).value_or(false) : upgrades.IsOpenForPlayer(key);
  const OpenByKey& openByKey = isBattle ? KnownInBattle() : known;
  const auto at = openByKey.find(key);
  return at != openByKey.end() && at->second;
}

float ActionPropertyTask::GetPropertyValue(const UnitPropertyKey& key) {
  const bool isBattle = upgrades.IsBattle();
  if ((isBattle ? KnownInBattle() : known).empty()) InitProperty();
  if (!IsOpenProperty(key)) return 0;
  if (isBattle && KnownInBattle().contains(key)) return ValueOf(Find(upgrades.OfBattle(), key));
  return known.contains(key) ? ValueOf(Find(upgrades.OfPlayer(), key)) : 0;
}

std::shared_ptr<IUpgradeProperty> ConditionPropertyTask::InitProperty() {
  auto found = upgrades.FindProperty(propertyKey);
  property = found;
  return found;
}

bool ConditionPropertyTask::IsOpenProperty() {
  if (!isEveryCheckProperty && isOpenCache) return *isOpenCache;
  const std::optional<bool> isOpen = upgrades.IsBattleOrDemo() ? upgrades.IsOpenInBattle(propertyKey)
                                                               : upgrades.IsOpenForPlayer(propertyKey);
  // While the battle gives no answer the cache stays empty, so the next call asks again.
  if (!isEveryCheckProperty) isOpenCache = isOpen;
  return isOpen.value_or(false);
}

float ConditionPropertyTask::OriginalValue() {
  auto current = property.lock();
  // The property is held weakly; once its owner has let it go, it is looked up anew.
  if (!current) current = InitProperty();
  return current && IsOpenProperty() ? ValueOf(current) : 0;
}

}  // namespace Tovaru::Game::Blueprints
