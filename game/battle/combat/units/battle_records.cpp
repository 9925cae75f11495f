/*
 * Keeps small lists of battle facts on entities: property values not yet received, range gifts
 * between skills and the units of a group. The lists are searched from front to back, and new
 * entries go to the end, so the order of arrival stays.
 */
#include "game/battle/combat/units/battle_records.h"

namespace Tovaru::Game::Components {

void PendingUpgrade::Set(const UnitPropertyKey& key, float value) {
  auto at =
      std::find_if(upgrades.begin(), upgrades.end(), [&](const auto& each) { return each.first == key; });
  if (at == upgrades.end()) {
    upgrades.emplace_back(key, value);
  } else {
    at->second = value;
  }
}

std::optional<float> PendingUpgrade::Find(const UnitPropertyKey& key) const {
  for (const auto& [each, value] : upgrades) {
    if (each == key) return value;
  }
  return std::nullopt;
}

void AddRangePercent::Add(std::string_view invokerSkill, std::string_view targetSkill, float percent) {
  std::pair<std::string, std::string> gift(invokerSkill, targetSkill);
  // A gift counts once for each ordered pair, and never from a skill to itself. With 25 from A to
  // C, 25 again from A and 10 from B, C ends at 0.25 + 0.10 = 0.35.
  if (invokerSkill == targetSkill || std::find(given.begin(), given.end(), gift) != given.end()) return;
  upgrades[gift.second] += percent / 100;
  given.push_back(std::move(gift));
}

void GroupUnits::Add(Entity entity) {
  if (std::find(relatedEntities.begin(), relatedEntities.end(), entity) == relatedEntities.end())
    relatedEntities.push_back(entity);
}

void GroupUnits::Add(std::span<const Entity> entities) {
  relatedEntities.insert(relatedEntities.end(), entities.begin(), entities.end());
}

void GroupUnits::Remove(Entity entity) {
  auto at = std::find(relatedEntities.begin(), relatedEntities.end(), entity);
  if (at != relatedEntities.end()) relatedEntities.erase(at);
}

}  // namespace Tovaru::Game::Components
