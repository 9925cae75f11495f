/*
 * Holds two versions of one property weakly, the player's own and the one that FindProperty()
 * gives, and reads them afresh at each question. A property that has gone therefore reads as none.
 */
#include "game/battle/view/upgrades/followed_property.h"

#include "game/battle/combat/stats/upgrade_tasks.h"
#include "game/core/configs/upgrade_properties_config.h"

namespace Tovaru::Game {

void FollowedProperty::Follow(const UnitPropertyKey& key, std::function<void()> onUpgrade) {
  // The old subscription ends even if the new key is not found.
  End();
  const Blueprints::Upgrades upgrades;
  const auto all = upgrades.OfPlayer();
  own = all ? all->GetProperty(key) : nullptr;
  const auto found = upgrades.FindProperty(key);
  info = found;
  // Subscribing is no first call: callers update once themselves after Follow().
  if (found && onUpgrade) changes = found->OnUpgrade().Subscribe(std::move(onUpgrade));
}

std::optional<float> FollowedProperty::FirstValue() const {
  const auto property = own.lock();
  const UpgradePropertyLevelData* first = property ? property->GetLevel(0) : nullptr;
  return first ? std::optional<float>(first->value) : std::nullopt;
}

std::optional<float> FollowedProperty::LevelValue() const {
  const auto property = info.lock();
  return property ? property->CurrentValue() : std::nullopt;
}

std::optional<float> FollowedProperty::CalcValue() const {
  // LevelValue() has a value only if info could be locked, so the second lock() is not reached
  // without a property.
  return LevelValue() ? std::optional(info.lock()->GetCurrentCalculatedValue()) : std::nullopt;
}

}  // namespace Tovaru::Game
