#include "game/battle/view/upgrades/followed_property.h"

#include "foundation/base/di.h"
#include "game/api/battle.h"
#include "game/meta/upgrades/upgradeable.h"

namespace Tovaru::Game {

void FollowedProperty::Follow(const UnitPropertyKey& next, std::function<void()> onUpgrade) {
  End();
  key = next;
  auto find = [&](const std::shared_ptr<IPropertiesInfo>& all) {
    return all ? all->GetProperty(key) : nullptr;
  };
  const auto* state = FindThe<IGameState>();
  const auto* battles = FindThe<IBattleManager>();
  const bool isBattle = state && state->HasBattle() && battles && battles->IsBattle();
  own = state ? find(state->MetaProperties()) : nullptr;
  std::shared_ptr<IUpgradeProperty> found = isBattle ? find(state->BattleProperties()) : nullptr;
  if (!found) found = own.lock();
  info = found;
  if (found && onUpgrade) upgrades = found->OnUpgrade().Subscribe(std::move(onUpgrade));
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

std::optional<float> FollowedProperty::BoostedValue() const {
  const auto value = LevelValue();
  if (!value) return std::nullopt;
  const auto boosts = PropertyBoosts::Of(key);
  return (1 + boosts.labShare) * (*value + boosts.card);
}

std::optional<float> FollowedProperty::CalcValue() const {
  const auto value = LevelValue();
  if (!value) return std::nullopt;
  return GetCalculatedValue(*info.lock(), *value, PropertyBoosts::Of(key));
}

}  // namespace Tovaru::Game
