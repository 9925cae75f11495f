/*
 * Tests FindFaults for GameContent, the configs together with the names from battles, interface
 * and texts that they refer to. The fixture reads the game's own files into "game" anew for each
 * test. One test wants no faults in it. The other goes through a table of small changes, makes
 * each on a copy by FaultsAfter, and looks for a part of the sentence that should be told. The
 * cases lean on positions and ids in the real files, so an edit there can make a case miss its
 * aim.
 */
#include "game/core/configs/content_rules.h"

#include <gmock/gmock.h>

#include <filesystem>

#include "engine/data/content.h"
#include "engine/data/translations.h"

namespace Tovaru::Game {
namespace {

using engine::Json;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class ContentRulesTest : public testing::Test {
 protected:
  // All that the game comes with. What is wrong in a file fails the test, with file and line.
  GameContent ReadGame() {
    GameContent game;
    // The callback takes its record as auto&, because each config has a type of its own.
    GameContent::Files(game, [&](const std::string& name, auto& record) {
      engine::Reading reading(true);
      engine::ReadInto(files.ReadJson("config/remote/" + name + ".json"), record, reading);
      // ADD_FAILURE does not end the function, so the faults of all files show up in one run. The
      // fatal ASSERT macros could not be used here, as they need a function that returns nothing.
      for (const engine::Fault& fault : reading.faults) ADD_FAILURE() << files.Where(fault);
    });
    const Json blueprints = files.ReadJson("config/battle/units.json");
    for (const Json& name : blueprints["unitBlueprints"].AsList()) {
      const Json unit = files.ReadJson("assets/battle/" + name.Text() + ".json");
      // A unit that is not in the game stays out of both maps, so a config that names it is told
      // as naming no unit.
      if (!unit["inGame"].AsBool()) continue;
      game.units[unit["id"].AsText()] = ReadSkills(unit);
      // try_emplace keeps what is already there: if two units share a class, the one listed
      // earlier in "unitBlueprints" stays. Plain assignment would keep the last.
      game.enemies.try_emplace(engine::Read<ClassType>(unit["mainClass"]), unit["id"].AsText());
    }
    const Json properties = files.ReadJson("config/battle/unit_properties.json");
    for (const Json& property : properties["properties"].AsList()) {
      game.unitProperties.insert(property["id"].AsText());
    }
    for (const Json& category : properties["categories"].AsList()) {
      // Categories go into a vector and not a set, because their order is compared with the order
      // of the castle's tabs.
      game.propertyCategories.push_back({category["id"].AsText(), {}});
      for (const Json& group : category["groups"].AsList()) {
        game.propertyCategories.back().groups.insert(group["id"].AsText());
      }
    }
    const Json ui = files.ReadJson("config/meta/ui.json");
    // A tab without a category is added too. Left out, it would shift the tabs after it, and their
    // places would no longer be their numbers.
    for (const Json& tab : ui["tabsConfig"]["tabs"].AsList())
      game.castleTabs.push_back(tab["categoryKey"].AsText());
    const Json looks = files.ReadJson("config/battle/looks.json");
    for (const Json& look : looks["rigsData"].AsList()) game.unitLooks.insert(look["id"].AsText());
    const Json locations = files.ReadJson("config/battle/locations.json");
    for (const Json& view : locations["locations"].AsList()) game.locationLooks.insert(view["id"].AsText());
    const auto texts = engine::TextSource::Load("game");
    // Only the keys are kept: the rules ask whether a text exists, not what it says.
    for (const auto& [key, text] : texts.Terms()) game.texts.insert(key);
    return game;
  }

  // The copy is not deep: rewards are held by shared pointers, so "wrong" and "game" point to the
  // same ones. A change therefore has to put a new reward in place, as the cases below do, and not
  // alter one through its pointer, which would spoil "game" for the cases after it.
  std::vector<std::string> FaultsAfter(void (*change)(GameContent&)) {
    GameContent wrong = game;
    change(wrong);
    return FindFaults(wrong);
  }

 private:
  // A unit names the file of a skill, or has the skill itself.
  std::set<std::string> ReadSkills(const Json& unit) {
    std::set<std::string> ids;
    for (const Json& skill : unit["skills"].AsList()) {
      // Null entries name no skill and no file, so they are passed over before a path is built.
      if (skill.IsNull()) continue;
      const Json& data = skill.IsObject() ? skill : files.ReadJson("assets/battle/" + skill.Text() + ".json");
      ids.insert(data["id"].AsText());
    }
    return ids;
  }

  engine::Context context;
  engine::Content& files = engine::The<engine::Content>();

 protected:
  // Members are made in the order they stand in. ReadGame reads through "files", so "game" has to
  // stay below it, and "files" below the context.
  const GameContent game = ReadGame();
};

TEST_F(ContentRulesTest, TheGamesOwnContentFitsTogether) { EXPECT_THAT(FindFaults(game), IsEmpty()); }

TEST_F(ContentRulesTest, WhatDoesNotFitTogetherIsTold) {
  // A change is a plain function pointer, so its lambda cannot capture. "told" is a part of one
  // sentence; other faults may come with it, since one change can break several rules.
  struct Case {
    void (*change)(GameContent&);
    const char* told;
  };
  const Case cases[] = {
      {[](GameContent& content) { content.shop.statusItems[1].reward = std::make_shared<CurrencyReward>(); },
       "a reward without its \"amount\" gives nothing"},
      {[](GameContent& content) { content.slots.levels[4].priceGold = 0; },
       "slots_config: level 5 costs nothing"},
      {[](GameContent& content) { content.hub.keysBox.price = 0; }, "hub_config: keys_box: it costs nothing"},
      {[](GameContent& content) { content.units.erase("archer"); },
       "heroes_config: there is no unit \"archer\""},
      {[](GameContent& content) { content.cards.cards[0].property.key = "health2"; },
       "no unit property \"health2\""},
      {[](GameContent& content) { content.cards.cardsCountForLevelUp[1] = -3; }, "a level takes no cards"},
      {[](GameContent& content) { content.chests.chests[0].rarities.clear(); }, "cannot fill all slots"},
      {[](GameContent& content) { content.heroLevels.heroes[0].levels.resize(1); }, "needs two levels"},
      {[](GameContent& content) { content.main.heroOverCardsCoeffs.clear(); }, "are worth nothing"},
      {[](GameContent& content) {
         content.shop.statusItems[1].reward =
             std::make_shared<TemporaryHeroReward>("knight", 1, 60, TypeOfCrystalsCoefficient(), 0);
       },
       "\"knight\" cannot be lent"},
      {[](GameContent& content) { content.shop.statusItems.pop_back(); }, "\"status_items\" of type 7"},
      {[](GameContent& content) {
         // This counts on the file listing the tier 1 chest first for location 1. In another
         // order, a different tier would go missing and the sentence would not match.
         auto& chests = content.chests.locationChests[1].chests;
         chests.erase(chests.begin());
       },
       "no chest of tier 1 for location 1"},
      {[](GameContent& content) { content.chests.locationChests.pop_back(); },
       "\"location_chests\" needs an entry"},
      {[](GameContent& content) { content.main.currencyRates.pop_back(); },
       "\"currency_rate\" needs an entry"},
      {[](GameContent& content) { content.enemies.erase(ClassType::Tank); }, "there is no unit of class 3"},
      {[](GameContent& content) { content.enemies[ClassType::Meele] = "knight"; },
       "the first unit of class 1 is a hero"},
      {[](GameContent& content) { content.maps.locations[0].skins[1].viewId = "nobody"; },
       "wave_config: 1: no unit looks like \"nobody\""},
      {[](GameContent& content) {
         // Position 10 has to hold kind 10, so the file is taken to list the kinds in order from
         // 0.
         content.main.crystalsToGoldCoefficients.erase(content.main.crystalsToGoldCoefficients.begin() + 10);
       },
       "hell_mode_config: \"crystals_to_gold_coeffs\" lacks kind 10"},
      {[](GameContent& content) { content.maps.locations[0].id = "swamp"; },
       "wave_config: the location \"swamp\" has no name"},
      {[](GameContent& content) {
         // The step is taken to have five units already, so that this one is the sixth.
         content.maps.locations[0].waves[0].steps[0].units.push_back({ClassType::Fast, 1});
       },
       "wave_config: 1: of a step's \"units\" only the first 5 come"},
      {[](GameContent& content) { content.hellMode.energyRealShopId = 1; }, "sells no item 1 for money"},
      {[](GameContent& content) {
         content.maps.locations[0].waves[0].rewards = {std::make_shared<HeroReward>()};
       },
       "wave_config: 1: rewards of the kind Hero are never paid there"},
      {[](GameContent& content) {
         // Only the type changes. The values stay as the file has them, and they are not the pairs
         // that CountValues asks of this type.
         content.quests.weeklyQuests[0].availableTriggers.tasks[0].triggerType =
             QuestTriggerType::KillAnyEnemyBattleLimit;
       },
       "hunter_kill: each level of \"count\" needs 2 values"},
      {[](GameContent& content) {
         content.quests.weeklyQuests[0].availableTriggers.tasks[0].triggerType =
             QuestTriggerType::KillAnyEnemyBattleMode;
         // Two values satisfy the count for this type, so the check of the mode is what speaks:
         // the last value, 3, is read as the battle type, and the text is for type 2.
         content.quests.weeklyQuests[0].availableTriggers.tasks[0].values = {{Json::List({5, 3})}};
       },
       "hunter_kill: its text is for battles of type 2"},
      {[](GameContent& content) {
         // CountValues gives 0 for this type, which means that no task may have it.
         content.quests.weeklyQuests[0].availableTriggers.tasks[0].triggerType =
             QuestTriggerType::BattleLimit;
       },
       "hunter_kill: there are no tasks of"},
      {[](GameContent& content) {
         // The reward itself is sound, with a real property and an amount of 1; it is the kind
         // that a quest's row cannot show.
         content.quests.weeklyQuests[0].availableTriggers.tasks[0].rewards = {
             std::make_shared<PropertyUpgradeReward>("damage", 1)};
       },
       "hunter_kill: a quest's row cannot show rewards of the kind PropertiesUpgrade"},
      {[](GameContent& content) { content.propertyCategories[0].groups.clear(); },
       "its category has no group"},
      {[](GameContent& content) { content.propertyCategories[0].key = "magic"; },
       "there is no category \"attack\""},
      {[](GameContent& content) { std::swap(content.castleTabs[0], content.castleTabs[1]); },
       "tab 0 has to be that of the category"},
      {[](GameContent& content) { content.shop.freeShopItems.items[0].award = nullptr; },
       "the free \"gold\" gives nothing"},
  };
  // EXPECT_THAT goes on after a mismatch, so one run shows each case that fails.
  for (const Case& each : cases) EXPECT_THAT(FaultsAfter(each.change), Contains(HasSubstr(each.told)));
}

}  // namespace
}  // namespace Tovaru::Game
