/*
 * Small pieces of JSON are parsed into config records, and the tests check what the records'
 * lookups answer, above all where data is missing or out of range. Most tests go through ReadText,
 * which returns the record alone. The cards' test calls ReadSound instead, since it needs the text
 * that tells what is wrong.
 */
#include <gmock/gmock.h>

#include "game/core/configs/cards_config.h"
#include "game/core/configs/chests_config.h"
#include "game/core/configs/quests_config.h"
#include "game/core/configs/shop_config.h"
#include "game/core/configs/upgrade_heroes_config.h"

namespace Tovaru::Game {
namespace {

using engine::Json;
using testing::IsEmpty;
using testing::SizeIs;

// Required members may be missing: the shop item below has neither "real_on" nor "price", and its
// record still comes back.
template <class T>
T ReadText(const char* text) {
  return engine::Read<T>(Json::Parse(text));
}

TEST(UpgradeHeroesConfigTest, StatsComeFromTheHighestLevelThatHasThem) {
  const auto hero = ReadText<UpgradeHeroData>(R"({ "levels": [
      { "lvl": 1, "stats": { "health": 10, "power": 1 } },
      { "lvl": 2, "stats": { "health": 0, "power": 2 } },
      { "lvl": 3, "stats": { "health": 30, "power": 3 } }] })");
  EXPECT_EQ(hero.GetStats(0), nullptr);
  // Level 2 has a record, but its health of 0 counts as no stats, so those of level 1 answer.
  EXPECT_EQ(hero.GetStats(2)->health, 10);
  EXPECT_EQ(hero.GetStats(9)->health, 30);
}

TEST(UpgradeHeroesConfigTest, ThereAreAsManyLevelsAsRecords) {
  const auto hero = ReadText<UpgradeHeroData>(R"({ "levels": [{ "lvl": 2, "price": 5 }, { "lvl": 3 }] })");
  // Two records make two levels. Level 1 is within them but has no record, and level 3 has a
  // record but lies above the count, so both give null.
  EXPECT_EQ(hero.GetLevel(2)->price, 5);
  EXPECT_EQ(hero.GetLevel(1), nullptr);
  EXPECT_EQ(hero.GetLevel(3), nullptr);
}

TEST(ChestsConfigTest, WhatIsMissingIsNeutral) {
  const auto config = ReadText<ChestsConfig>(R"({
      "chests": [{ "id": "a", "rare_description": [{ "weight": 0 }] }],
      "location_chests": [{ "id_location": 1, "chests": [{ "id_chest": "b", "tier": 2 }] }] })");
  EXPECT_EQ(config.GetLocationChest(1, ChestTier::Tier2), "b");

  EXPECT_EQ(config.GetLocationChest(1, ChestTier::Tier1), "");
  EXPECT_EQ(config.GetLocationChest(0, ChestTier::Tier2), "");
  EXPECT_THAT(config.GetRandomRewards(ChestTier::Tier1), IsEmpty());
  // The only weight is 0, so the total is 0 as well, and the share must not come from 0 / 0.
  EXPECT_EQ(config.chests[0].ShareOf(config.chests[0].rarities[0]), 0);
}

// Players read them without decimals.
TEST(ChestsConfigTest, AChanceInPerCentIsNoLessThanItsWeightOfAHundred) {
  for (int32_t weight = 0; weight <= 100; ++weight) {
    const ChestData chest{.rarities = {{.weight = weight}, {.weight = 100 - weight}}};
    // The comparison is exact because a result just under 29 would read as 28 once its decimals
    // are cut off.
    EXPECT_EQ(chest.ShareOf(chest.rarities[0], 100), float(weight));
  }
}

// The cards' page makes a tile for each, and a save keeps those that a player has had.
TEST(CardsConfigTest, SlotsWithoutNumberAreRefused) {
  const Json sound = Json::Parse(R"({ "cards_count_for_level_up": [], "cards": [], "new_card_price": 1,
      "level_up_card_price": 1, "equipped_card_slot_price": 1, "max_equipped_cards_count": 4,
      "default_equipped_cards_count": 2 })");
  CardsConfig config;
  // The unchanged text has to pass first, or the refusals below could have another cause.
  EXPECT_EQ(ReadSound(sound, config), "");
  for (const char* slots : {"max_equipped_cards_count", "default_equipped_cards_count"}) {
    Json mistyped = sound;
    // The number fits an int32_t, so only a limit on the member can refuse it.
    EXPECT_THAT(ReadSound(mistyped.Set(slots, 500'000'000), config), testing::HasSubstr(slots));
  }
}

TEST(QuestsConfigTest, ATaskKeepsTheValuesOfEachLevel) {
  const auto task = ReadText<TriggerData>(
      R"({ "id": "kill", "quest_type": "KillAnyEnemyBattleLimit", "count": [[5, 3], [10, 4]] })");
  EXPECT_EQ(task.triggerType, QuestTriggerType::KillAnyEnemyBattleLimit);
  // ASSERT ends the test here if the size is wrong, before the next line indexes the second level.
  ASSERT_THAT(task.values.value(), SizeIs(2));
  EXPECT_EQ((*task.values)[1][0].AsInt(), 10);
  EXPECT_FALSE(task.rewards);

  const TriggerData made("limit", QuestTriggerType::TimeLimit, {86400});
  EXPECT_EQ((*made.values)[0][0].AsInt(), 86400);
}

TEST(ShopConfigTest, TheStoreGetsItsOwnDescriptionOfAnItem) {
  const auto item =
      ReadText<ShopItemData>(R"({ "id": 3, "name": "pack", "iap": "a", "default_price": 4.99 })");
  // The whole text is compared, so the order of members counts, and so does writing absent ids as
  // "".
  EXPECT_EQ(item.StoreDescription().Write(),
            R"({"id":3,"name":"pack","product_type":0,"equivalent":0,"default_price":"$4.99",)"
            R"("iap":"a","iap_ios":"","iap_android":""})");
}

}  // namespace
}  // namespace Tovaru::Game
