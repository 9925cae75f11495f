#pragma once
#include "game/api/class_type.h"
#include "game/api/keys.h"
#include "game/api/names.h"

namespace Tovaru::Game {
struct UnitPropertyGroup;
}

// How upgrades reach the world. Each stands on a battle entity of its own.
namespace Tovaru::Game::Components {

// A property has a new value. Of two with one key the later one holds. For the player it has PlayerTag.
struct UpgradeEvent {
  UnitPropertyKey key;
  float value = 0;
  ClassType targetClass = ClassType::Castle;
};

// A property was raised in the hub, and its units show it.
struct UpgradePropertyEffect {
  UnitPropertyKey key;
};

// A group was opened in the hub; one frame.
struct UpgradeCategoryEffect {
  const UnitPropertyGroup* group = nullptr;
};

// Nobody before the world is there.
Entity PostUpgradeEvent(const UnitPropertyKey& key, float value);
Entity PostBattleEntity();

}  // namespace Tovaru::Game::Components
