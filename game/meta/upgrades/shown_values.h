#pragma once
#include "game/api/keys.h"

// What a property is worth, by its key. Each is 0 for a property that is not there; a level outside of the
// table counts as the nearest one.
namespace Tovaru::Game::UnitPropertyKeyExtensions {

float MetaGetCurrentCalculatedValue(const UnitPropertyKey& key);
float MetaGetNextCalculatedValue(const UnitPropertyKey& key);
float MetaGetCalculatedValue(const UnitPropertyKey& key, int32_t level);

float BattleGetCurrentCalculatedValue(const UnitPropertyKey& key);
float BattleGetNextCalculatedValue(const UnitPropertyKey& key);
float BattleGetCalculatedValue(const UnitPropertyKey& key, int32_t level);

bool IsAvailableFreeLabUpgrade(const UnitPropertyKey& key);
int32_t GetFreeLabUpgradeLevel(const UnitPropertyKey& key);

}  // namespace Tovaru::Game::UnitPropertyKeyExtensions
