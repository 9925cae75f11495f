#pragma once
#include "game/api/upgrades.h"

namespace Tovaru::Game {

// One of the player's properties, for a view that grows with it: the battle's while one is fought and has it,
// else his own.
class FollowedProperty {
 public:
  void Follow(const UnitPropertyKey& key, std::function<void()> onUpgrade = {});  // in place of the last one
  void End() { changes = {}; }

  // All are none without the property.
  std::optional<float> FirstValue() const;  // of the player's level 0
  std::optional<float> LevelValue() const;  // of the present level
  std::optional<float> CalcValue() const;   // with card, laboratories and buffs

 private:
  std::weak_ptr<IUpgradeProperty> info, own;
  engine::Subscription changes;
};

}  // namespace Tovaru::Game
