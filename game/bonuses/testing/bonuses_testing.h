/*
 * Sets up tests of laboratories and bonuses: a test defines their configuration as JSON text, then
 * ticks the world or asks for a manager. The accessors build on one another, from the meta state
 * through the upgrades and the systems to the two managers, which take the latest definition. A
 * definition therefore has to come before the first call that needs it.
 */
#pragma once
#include <gmock/gmock.h>

#include "engine/core/format.h"
#include "game/battle/combat/declare.h"
#include "game/battle/ecs/declare.h"
#include "game/battle/ecs/game_systems.h"
#include "game/bonuses/declare.h"
#include "game/bonuses/global/gbonus_upgrade_manager.h"
#include "game/bonuses/labs/labs_upgrade_manager.h"
#include "game/meta/declare.h"
#include "game/meta/skins/skin_collection.h"
#include "game/meta/upgrades/meta_upgrade_manager.h"
#include "game/testing/economy_testing.h"

namespace Tovaru::Game {

// Laboratories and bonuses of the test's own, with the game's properties, in a world that runs when it is
// told.
class BonusesTest : public EconomyTest {
 protected:
  BonusesTest() {
    DeclareBattleEcs();
    DeclareCombat();
    DeclareMeta();
    DeclareBonuses();
    properties = ReadAsset<UnitPropertiesConfig>("config/battle/unit_properties.json");
  }

  template <class T>
  static std::shared_ptr<const T> ReadAsset(const std::string& path) {
    using Providers::Configs::BaseConfig;
    // Null when the file holds another kind of configuration than `T`.
    return std::dynamic_pointer_cast<const T>(
        The<engine::Content>().ReadRecord<std::shared_ptr<const BaseConfig>>(path));
  }

  // Each is for the next run.
  void DefineLabs(const std::string& list, const std::string& settings = "") {
    // Settings go in front of the list inside the same object, so text that is not empty has to
    // end with a comma.
    Define(labConfigs, "{" + settings + R"("labProperties": [)" + list + "]}");
  }
  void DefineBonuses(const std::string& list) {
    Define(bonusConfigs, R"({"bonusProperties": [)" + list + "]}");
  }

  MetaState& Meta() {
    return State<MetaState>(MetaState::Configs{*properties, Config<UpgradePropertiesConfig>(),
                                               Config<UpgradeCategoriesConfig>(), Config<MainConfig>(),
                                               skins});
  }
  MetaUpgradeManager& Upgrades() {
    return Manager<MetaUpgradeManager, IMetaUpgradeManager>(Meta(), Analytics());
  }
  Systems::GameSystems& Game() {
    Rewards();
    return Manager<Systems::GameSystems>();
  }
  LabsUpgradeManager& Labs() {
    // Arguments are evaluated in no fixed order. A line of its own makes `Game()` come before
    // `Upgrades()`.
    World& world = Game().GetWorld();
    return Manager<LabsUpgradeManager, ILabsUpgradeManager>(labConfigs.back(), Upgrades().State(), world);
  }
  GBonusUpgradeManager& Bonuses() {
    World& world = Game().GetWorld();
    return Manager<GBonusUpgradeManager, IGBonusUpgradeManager>(bonusConfigs.back(), Upgrades().State(),
                                                                world);
  }

  void Tick(int frames = 1) {
    // Asked for so that the managers are there before the first frame, even in a test that does
    // not name them.
    Labs();
    Bonuses();
    for (Systems::GameSystems& game = Game(); frames > 0; --frames) game.Tick();
  }
  Entity NewEntity() { return CreateEntity(Game().GetWorld(), Components::EntityType::Const); }

  std::shared_ptr<const UnitPropertiesConfig> properties;
  // A deque does not move its elements when one is added at the end, so references to earlier
  // definitions stay valid. The one empty entry serves `back()` until a test defines something.
  std::deque<LabPropertiesConfig> labConfigs{1};
  std::deque<BonusPropertiesConfig> bonusConfigs{1};
  std::vector<engine::Fault> faults;  // of the latest definition

 private:
  template <class T>
  void Define(std::deque<T>& configs, const std::string& text) {
    engine::Reading reading(true);
    engine::ReadInto(engine::Json::ParseContent(text), configs.emplace_back(), reading);
    faults = reading.faults;
  }

  SkinCollection skins;
};

}  // namespace Tovaru::Game
