/*
 * Plays the game from the hub into a battle and checks that the rig of the castle follows what the
 * player owns: first the level of the defence category, then the skin he puts on. The single test
 * buys step by step and compares the rig ids of the buildings in the field after each step. It
 * then restarts and starts a battle, where looks and health have to come from what was kept.
 */
#include "app/testing/played_game.h"
#include "game/battle/combat/stats/stats.h"
#include "game/battle/combat/units/unit_info.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/game_systems.h"
#include "game/core/configs/units_view_config.h"
#include "game/meta/cards/cards_manager.h"
#include "game/meta/skins/unit_skin_manager.h"
#include "game/meta/upgrades/meta_upgrade_manager.h"
#include "game/ui/kit/skins/skin_view_model.h"

namespace Tovaru::Game {
namespace {

using namespace Components;
using testing::ElementsAre;

class CastleTest : public testing::Test {
 protected:
  static World& Field() { return The<Systems::IGameController>().GetWorld(); }
  static Entity Castle() { return Filter<MainCastleTag, UnitController>(Field()).First(); }
  // Filters by CastleTag and not by MainCastleTag, so the towers are listed as well. ElementsAre
  // compares in order, which makes the order of the filter part of what is expected.
  static std::vector<std::string> Looks() {
    std::vector<std::string> looks;
    for (Entity building : Filter<CastleTag, UnitController>(Field()))
      looks.push_back(building.Get<UnitData>().unitInfo->rigId);
    return looks;
  }
  // The driver takes whole steps, 60 to a second: 1.5 seconds are 90 steps, and a fraction of a
  // step is cut off.
  void Play(float seconds) { game.driver->Step(int(seconds * 60)); }
  void WaitForCastle() {
    game.driver->WaitUntil([] { return Castle().IsAlive(); }, "the castle");
    Play(1);
  }

  app::PlayedGame game;
};

TEST_F(CastleTest, WhatIsBoughtShowsBehindTheHubAndFightsAfterARestart) {
  game.WaitForHome();
  WaitForCastle();
  EXPECT_THAT(Looks(), ElementsAre("castle"));
  auto& upgrades = The<MetaUpgradeManager>();
  for (int32_t level : {1, 2}) {
    ASSERT_TRUE(upgrades.UpgradeCategory(UnitPropertyCategoryKeys::defence, true));
    upgrades.SetUpgradeCategoryEffect(UnitPropertyCategoryKeys::defence, level);
    Play(1.5f);
  }
  EXPECT_THAT(Looks(), ElementsAre("castle_stone", "tower", "tower"));

  upgrades.GiveUpgrades(UnitPropertyKeys::health, 2);
  // Level and card are copied as plain numbers before the restart, because the last check compares
  // the castle in battle with them.
  const float level = *upgrades.GetProperty(UnitPropertyKeys::health)->CurrentValue();
  auto& cards = The<CardsManager>();
  ASSERT_TRUE(cards.EquipCard(*cards.AddCard("thick_walls", 1), 0));
  const float card = cards.GetEquippedCardPropertyValue(UnitPropertyKeys::health);
  The<UnitSkinManager>().TryPay("frost");
  The<UnitSkinManager>().ExecuteMethod("frost");
  Play(1);
  EXPECT_THAT(Looks(), ElementsAre("castle_frost", "tower", "tower"));
  const CastleSkinItemViewModel own("default");
  EXPECT_EQ(own.GetRigDataIcon()->id, "castle_stone") << "what he gets when he takes the skin off";
  EXPECT_EQ(own.Icon().Address(), "skins/castle_stone");

  game.Restart();
  game.StartBattle(0);
  WaitForCastle();
  EXPECT_THAT(Looks(), ElementsAre("castle_frost", "tower", "tower"));
  // The card's share is added before the factor applies: 100 from the level and 20 from the card
  // would make 132, not 130.
  EXPECT_FLOAT_EQ(Castle().Get<Health>().totalValue, (level + card) * 1.1f);
}

}  // namespace
}  // namespace Tovaru::Game
