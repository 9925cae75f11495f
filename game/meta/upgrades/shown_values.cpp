/*
 * Gives screens the value of a property at its current level, the next one or a given one, for the
 * player's permanent properties or those of the running battle. The functions differ only in which
 * set they pick and how they count the level. Where the state, the property or the level record is
 * lacking, they answer 0.
 */
#include "game/meta/upgrades/shown_values.h"

#include "game/api/battle.h"
#include "game/meta/upgrades/meta_state.h"

namespace Tovaru::Game::UnitPropertyKeyExtensions {

namespace {

using Properties = std::shared_ptr<IPropertiesInfo>;

Properties OfPlayer() {
  const auto* meta = FindThe<MetaState>();
  return meta ? meta->PropertiesInfo() : nullptr;
}

Properties OfBattle() {
  const auto* state = FindThe<IGameState>();
  return state ? state->BattleProperties() : nullptr;
}

enum class CountedFrom : int32_t { First, Current };

float Shown(const Properties& properties, const UnitPropertyKey& key, int32_t level, CountedFrom from) {
  const auto property = properties ? properties->GetProperty(key) : nullptr;
  if (!property) return 0;
  if (from == CountedFrom::Current) level += property->Level();
  // Held between 0 and the top after the sum. From level 4 of 5 the next is 5, and at 5 it stays
  // 5, so the next value then equals the current one.
  const auto* record = property->GetLevel(std::max(0, std::min(level, property->MaxLevel())));
  return record ? property->GetCalculatedValue(record->value) : 0;
}

}  // namespace

float MetaGetCurrentCalculatedValue(const UnitPropertyKey& key) {
  return Shown(OfPlayer(), key, 0, CountedFrom::Current);
}
float MetaGetNextCalculatedValue(const UnitPropertyKey& key) {
  return Shown(OfPlayer(), key, 1, CountedFrom::Current);
}
// Here the level is an index from 0, not a step from the player's own level.
float MetaGetCalculatedValue(const UnitPropertyKey& key, int32_t level) {
  return Shown(OfPlayer(), key, level, CountedFrom::First);
}

float BattleGetCurrentCalculatedValue(const UnitPropertyKey& key) {
  return Shown(OfBattle(), key, 0, CountedFrom::Current);
}
float BattleGetNextCalculatedValue(const UnitPropertyKey& key) {
  return Shown(OfBattle(), key, 1, CountedFrom::Current);
}
float BattleGetCalculatedValue(const UnitPropertyKey& key, int32_t level) {
  return Shown(OfBattle(), key, level, CountedFrom::First);
}

bool IsAvailableFreeLabUpgrade(const UnitPropertyKey& key) { return GetFreeLabUpgradeLevel(key) > 0; }

// Also 0 for a property at its top, even if free levels are still kept for it.
int32_t GetFreeLabUpgradeLevel(const UnitPropertyKey& key) {
  auto* meta = FindThe<MetaState>();
  return meta ? meta->FreeUpgradesInfo().GetLevel(key) : 0;
}

}  // namespace Tovaru::Game::UnitPropertyKeyExtensions
