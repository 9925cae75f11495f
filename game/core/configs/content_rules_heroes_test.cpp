/*
 * Tests FindFaults for EconomyContent against the game's own files. ReadEconomy gathers the
 * configs, the units with their skills and the unit properties into one record. The first test
 * wants no faults in it; the second spoils one thing at a time in a copy and looks at what is
 * told. The cases name real entries and positions, so an edit to the files can call for an edit
 * here.
 */
#include "game/core/configs/content_rules_heroes.h"

#include <gmock/gmock.h>

#include "engine/data/content.h"

namespace Tovaru::Game {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

// The ids of a unit's skills. A unit names the file of a skill, or has the skill itself.
std::set<std::string> ReadSkills(engine::Content& content, const engine::Json& unit) {
  std::set<std::string> ids;
  for (const engine::Json& skill : unit["skills"].AsList()) {
    // An entry that is neither an object nor text, such as null, adds no skill.
    if (skill.IsObject()) ids.insert(skill["id"].AsText());
    if (skill.IsText())
      ids.insert(content.ReadJson("assets/battle/" + skill.Text() + ".json")["id"].AsText());
  }
  return ids;
}

EconomyContent ReadEconomy() {
  engine::Context context;
  auto& content = engine::The<engine::Content>();
  const auto read = [&](auto& record, const char* name) {
    // decltype of the parameter is a reference, so it is stripped to get the plain record type
    // that ReadRecord is asked for.
    record = content.ReadRecord<std::remove_cvref_t<decltype(record)>>("config/remote/" + std::string(name) +
                                                                       ".json");
  };
  EconomyContent economy;
  read(economy.heroes, "heroes_config");
  read(economy.heroLevels, "upgrade_heroes_config");
  read(economy.slots, "slots_config");
  read(economy.chests, "chests_config");
  read(economy.cards, "cards_config");
  read(economy.quests, "quests_config");
  read(economy.shop, "shop_config");
  read(economy.properties, "upgrade_properties_config");
  read(economy.categories, "prop_categories_config");
  read(economy.maps, "wave_config");
  for (const std::string& path : content.List("assets/battle/units", ".json")) {
    const engine::Json unit = content.ReadJson(path);
    // Each unit file in the folder is taken. If two have the same id, the later one replaces the
    // skills of the earlier.
    economy.unitSkills[unit["id"].AsText()] = ReadSkills(content, unit);
  }
  const engine::Json properties = content.ReadJson("config/battle/unit_properties.json");
  for (const engine::Json& property : properties["properties"].AsList()) {
    economy.unitProperties.insert(property["id"].AsText());
  }
  return economy;
}

TEST(ContentRulesTest, TheGamesOwnContentFitsTogether) { EXPECT_THAT(FindFaults(ReadEconomy()), IsEmpty()); }

TEST(ContentRulesTest, WhatDoesNotFitTogetherIsTold) {
  const EconomyContent right = ReadEconomy();
  // Each change gets a fresh copy, so the cases do not add up. A plain function pointer takes only
  // lambdas that capture nothing.
  const auto faultsAfter = [&](void (*change)(EconomyContent&)) {
    EconomyContent wrong = right;
    change(wrong);
    return FindFaults(wrong);
  };
  // ElementsAre with one sentence also demands that nothing else is told: a missing unit must not
  // set off more faults.
  EXPECT_THAT(faultsAfter([](EconomyContent& content) { content.unitSkills.erase("archer"); }),
              ElementsAre("heroes_config: there is no unit \"archer\""));
  // Contains lets other faults stand beside this one.
  EXPECT_THAT(faultsAfter([](EconomyContent& content) {
                content.chests.locationChests[1].chests.erase(begin(content.chests.locationChests[1].chests));
              }),
              Contains(HasSubstr("no chest of tier 1 for location 1")));
  EXPECT_THAT(faultsAfter([](EconomyContent& content) { content.chests.chests[0].rarities.resize(0); }),
              ElementsAre(HasSubstr("cannot fill all slots")));
  EXPECT_THAT(faultsAfter([](EconomyContent& content) { content.cards.cards[0].property.key = "health2"; }),
              ElementsAre(HasSubstr("no unit property \"health2\"")));
  // Only the number of faults is checked here, not the wording.
  EXPECT_THAT(faultsAfter([](EconomyContent& content) { content.shop.statusItems.pop_back(); }), SizeIs(1));
}

}  // namespace
}  // namespace Tovaru::Game
