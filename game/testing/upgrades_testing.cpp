/*
 * Builds managers on demand, each on top of the state it needs, so one call sets up a whole chain:
 * Skins() calls Upgrades(), which calls Meta().
 */
#include "game/testing/upgrades_testing.h"

#include "game/meta/declare.h"

namespace Tovaru::Game {

UpgradesTest::UpgradesTest() {
  DeclareMeta();
  systems.emplace();
}

MetaState& UpgradesTest::Meta() {
  return State<MetaState>(MetaState::Configs{
      AssetOrEmpty<UnitPropertiesConfig>(), Config<UpgradePropertiesConfig>(),
      Config<UpgradeCategoriesConfig>(), Config<MainConfig>(), AssetOrEmpty<SkinCollection>()});
}

MetaUpgradeManager& UpgradesTest::Upgrades() {
  // The result is dropped; the call is made for what it sets up.
  Rewards();
  return Manager<MetaUpgradeManager, IMetaUpgradeManager>(Meta(), Analytics());
}

CardsManager& UpgradesTest::Cards() {
  Rewards();
  return Manager<CardsManager>(State<CardsState>(Config<CardsConfig>()));
}

UnitSkinManager& UpgradesTest::Skins() { return Manager<UnitSkinManager>(Upgrades().State().PlayerState()); }

}  // namespace Tovaru::Game
