#pragma once
#include "game/battle/flow/lifecycle/battle_manager.h"
#include "game/core/configs/rewards.h"

namespace Tovaru::Game {

class MetaUpgradeManager;

// What a demonstration's castle has: at first the player's looks and no properties. Those that are added are
// copies, so his own keep their levels. What the configuration lacks is an exception.
class DemoSet {
 public:
  DemoSet();

  void AddOfferedGroups(std::span<const RewardPtr> rewards);  // at their top levels
  void AddOfferedHeroes(std::span<const RewardPtr> rewards);
  void AddStartingGroups();                                  // as the player has them
  void AddStorylineSet(std::span<const RewardPtr> rewards);  // all that he has open, and the offered levels

  // These pass over a property that the set lacks.
  void MakeCertain(const UnitPropertyKey& chance);
  void RaiseToTop(const UnitPropertyKey& key);
  void KeepCloseToCastle();  // so that all of it fits above the card

  CustomBattleData battle;
  // Those whose effects are played, at that level.
  std::vector<std::pair<UnitPropertyCategoryKey, int32_t>> categories;

 private:
  MetaUpgradeProperty* Find(const UnitPropertyKey& key) const;
  MetaUpgradeProperty& Add(const UnitPropertyKey& key);  // a key keeps its first entry

  MetaUpgradeManager& upgrades;
};

}  // namespace Tovaru::Game
