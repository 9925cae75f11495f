/*
 * Holds the game's JSON data to two promises about money that flies across the screen. Both tests
 * rest on one recursive walk that hands each object of a file to a callback. The first gathers the
 * currencies a config can pay and looks for each in the drop bar of the matching screen; the
 * second compares the tags of drop builders in the templates with the tags that something
 * receives.
 */
#include <gmock/gmock.h>

#include "app/testing/played_game.h"
#include "engine/data/content.h"
#include "engine/scene/templates.h"
#include "engine/ui/canvas.h"
#include "game/ui/kit/currencies/drop_bar.h"

namespace Tovaru::Game {
namespace {

using engine::Json;
using engine::The;
using testing::IsEmpty;

// A parent is visited before what lies inside it. AsList and AsObject are both asked of every
// value, whatever its kind; a plain number or text ends the recursion by giving neither loop
// anything.
void ForEachObject(const Json& json, const std::function<void(const Json&)>& visit) {
  if (json.IsObject()) visit(json);
  for (const Json& each : json.AsList()) ForEachObject(each, visit);
  for (const auto& [name, value] : json.AsObject()) ForEachObject(value, visit);
}

// Of all rewards, wherever they stand in the file.
std::set<CurrencyType> CurrenciesIn(const std::string& file) {
  std::set<CurrencyType> found;
  ForEachObject(The<engine::Content>().ReadJson("config/remote/" + file + ".json"), [&](const Json& object) {
    // An object without a reward_type adds nothing, even if it has a currency member.
    if (!object.Has("reward_type")) return;
    const auto type = RewardType(object["reward_type"].AsInt());
    if (type == RewardType::Currency || type == RewardType::CurrencyRandom)
      found.insert(CurrencyType(object["currency"].AsInt()));
    // This type settles the currency by itself, so no currency member is read.
    if (type == RewardType::SoftCurrency) found.insert(CurrencyType::Soft);
  });
  return found;
}

struct MoneyContentTest : testing::Test {
  MoneyContentTest() { game.WaitForHome(); }
  app::PlayedGame game{{.player = TestPlayer::Late}};
};

TEST_F(MoneyContentTest, EachBarListsWhatItsScreenPays) {
  engine::Object& sheet = engine::CreateObject("Sheet");
  sheet.Add<engine::ui::Canvas>();
  const std::pair<const char*, const char*> screens[]{{"progression/quests/screen", "quests_config"},
                                                      {"shop/roulette/screen", "roulette_defaults"},
                                                      {"shop/page", "shop_config"},
                                                      {"shop/offers/screen", "offers_defaults"},
                                                      {"hub/home/page", "chests_config"}};
  for (const auto& [address, file] : screens) {
    const std::set<CurrencyType> paid = CurrenciesIn(file);
    // With an empty set the loop below would check nothing and pass.
    EXPECT_FALSE(paid.empty()) << file;
    engine::Object& screen = engine::Instantiate(address, &sheet);
    auto& bar = *screen.FindBelow<CurrencyContainerDrop>(true);
    bar.Init();
    // Checked one way only: a bar may list more than its config pays.
    for (const CurrencyType type : paid)
      EXPECT_TRUE(bar.FindItem(type)) << address << " pays " << engine::NameOf(type);
    screen.Destroy();
  }
}

TEST_F(MoneyContentTest, IconsHaveSomewhereToFlyTo) {
  std::set<std::string> made, received;
  for (const auto& [name, type] : EnumNames(CurrencyType()))
    received.insert(DropSystemTags::Of(type));  // bars
  for (const std::string& path : The<engine::Content>().List("templates", ".json")) {
    ForEachObject(The<engine::Content>().ReadJson(path), [&](const Json& object) {
      // The member is either the tag itself or an object that holds it under "tag".
      const auto tag = [&](const char* member) {
        const Json& given = object[member];
        return (given.IsObject() ? given["tag"] : given).AsText();
      };
      if (object.Has("dropBuilder")) made.insert(tag("dropBuilder"));
      if (object.Has("dropReceiver")) received.insert(tag("dropReceiver"));
    });
  }
  EXPECT_FALSE(made.empty());
  std::vector<std::string> lost;
  // set_difference needs sorted ranges, which std::set provides. If made is {a, b} and received is
  // {b, c}, lost is {a}; a receiver that no builder uses is no failure.
  std::ranges::set_difference(made, received, std::back_inserter(lost));
  EXPECT_THAT(lost, IsEmpty());
}

}  // namespace
}  // namespace Tovaru::Game
