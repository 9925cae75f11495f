/*
 * Checks the content of the meta game as the started game has loaded it. The fixture gathers
 * configs, ids, pictures, templates and text keys in one MetaContent; FindMetaFaults has to find
 * nothing in it, and has to report the right fault for copies that are spoilt one at a time. The
 * other tests use the same running game to check how rewards are displayed and how shop packs are
 * preloaded.
 */
#include "app/testing/played_game.h"
#include "engine/data/content.h"
#include "engine/data/translations.h"
#include "foundation/base/di.h"
#include "game/core/configs/units_view_config.h"
#include "game/meta/content_rules/meta_rules.h"
#include "game/meta/upgrades/upgrade_entity_data.h"
#include "game/meta/view_config/reward_display.h"

namespace Tovaru::Game {
namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;

// The properties, skins and views of the started game.
class MetaContentTest : public testing::Test {
 protected:
  MetaContentTest() {
    game.WaitForHome();
    // Files calls the lambda with a record of each config type. The path is ignored, because the
    // record is copied from what the game already holds and not read from the file again.
    AllConfigs::Files(content, []<class T>(const char*, T& record) { record = The<T>(); });
    const auto& assets = The<Providers::Configs::IConfigsProvider>();
    content.definitions = *assets.GetConfig<UnitPropertiesConfig>();
    content.skins = *assets.GetConfig<SkinCollection>();
    content.ui = *assets.GetConfig<UiConfig>();
    content.passLooks = *assets.GetConfig<BattlePassViewConfig>();
    content.offers = The<engine::Content>().ReadJson("config/remote/offers_defaults.json");
    content.passes = The<engine::Content>().ReadJson("config/remote/battle_pass_defaults.json");
    for (const auto& property : content.definitions.properties) content.unitProperties.insert(property.id);
    for (const auto& look : assets.GetConfig<UnitsViewConfig>()->rigsData) content.unitLooks.insert(look.id);
    // Cuts 4 characters from the front and 4 from the end: "art/icons/lock.svg" has 18, and the 10
    // that remain are "icons/lock", the form in which configs name a picture.
    for (const std::string& path : The<engine::Content>().List("art", ".svg"))
      content.pictures.insert(path.substr(4, path.size() - 8));  // without the folder and the ending
    // The same with 10 in front and 5 behind: "templates/lists/row.json" becomes "lists/row".
    for (const std::string& path : The<engine::Content>().List("templates", ".json"))
      content.templates.insert(path.substr(10, path.size() - 15));
    for (const char* source : {"game", "framework"}) {
      const auto texts = engine::TextSource::Load(source);
      for (const auto& [key, text] : texts.Terms()) content.texts.insert(key);
    }
  }

  app::PlayedGame game;
  MetaContent content;
};

// Returns a reference into the given content, so what a mistake does through it changes that copy
// of the offers.
engine::Json& FirstOffer(MetaContent& content) { return *content.offers.At("offers").FindAt(0); }
void AddToOffer(MetaContent& content, const char* list, const char* json) {
  FirstOffer(content).At(list).Add(engine::Json::Parse(json));
}

TEST_F(MetaContentTest, AllFitsTogetherAndEachMistakeIsTold) {
  EXPECT_THAT(FindMetaFaults(content), IsEmpty());

  // Pairs a piece of the expected message with the change that must cause it. The lambdas capture
  // nothing, which is what lets them be stored as plain function pointers.
  const std::pair<const char*, void (*)(MetaContent&)> mistakes[]{
      {"damage: it needs both levels and one group",
       [](auto& c) { c.properties.properties[0].key = "harm"; }},
      {"there is no unit property \"harm\"",
       [](auto& c) { c.definitions.categories[0].groups[0].properties[0] = "harm"; }},
      {"a price for each group", [](auto& c) { c.categories.categories[0].prices.pop_back(); }},
      {"attack: it has no tab", [](auto& c) { c.ui.tabsConfig.tabs[0].categoryKey = "magic"; }},
      {"no group that can be bought",
       [](auto& c) { c.definitions.categories[0].groups[1].groupsId = {"walls"}; }},
      {"there is no look \"castle_stone\"", [](auto& c) { c.unitLooks.erase("castle_stone"); }},
      {"forest: it has no view", [](auto& c) { c.skins.viewItems[1].idAction = "wood"; }},
      {"shop_config: there is no skin \"royal\"", [](auto& c) { c.skins.skins.pop_back(); }},
      {"no item of the store sells it", [](auto& c) { c.shop = {}; }},
      {"has no icon of threshold 0",
       [](auto& c) { c.ui.shopConfig.items[0].iconConfigs[0].preferableValue = 1; }},
      {"the kind 1 has no look", [](auto& c) { c.passLooks.battlePassContainerList.pop_back(); }},
      {"starter: there is no text", [](auto& c) { c.texts.erase("OFFER_STARTER_INFO"); }},
      {"starter: there is no style", [](auto& c) { c.ui.shopConfig.items[0].offerStyleConfigs.clear(); }},
      {"starter: there is no template", [](auto& c) { c.templates.erase("shop/offers/mini/starter"); }},
      {"it has no item for everybody", [](auto& c) { FirstOffer(c).At("items").RemoveAt(0); }},
      {"starter: an offer cannot show rewards of the kind GoldBonus",
       [](auto& c) {
         engine::Json& item = *FirstOffer(c).At("items").FindAt(0);
         item.At("rewards").Add(engine::Json::Parse(R"({"reward_type": 11, "time": 3600})"));
       }},
      {"is not among the iaps", [](auto& c) { c.offers.At("iaps").RemoveAt(0); }},
      {"the store: hard_1 stands there twice",
       [](auto& c) { c.offers.At("iaps").FindAt(0)->Set("iap", "hard_1"); }},
      {"there is no offer \"nothing\"",
       [](auto& c) { AddToOffer(c, "fallback_offers", R"({"offer_id": "nothing"})"); }},
      {"no trigger of the type 3", [](auto& c) { AddToOffer(c, "triggers", R"({"type": 3})"); }},
      {"location 0 has no wave 70",
       [](auto& c) { AddToOffer(c, "triggers", R"({"type": 14, "wave_index": 70})"); }},
      {"starter_battles stands there twice",
       [](auto& c) {
         // The repeated save_id sits in an inner trigger, so the check has to go down into nested
         // triggers and not just along the outer list.
         AddToOffer(c, "triggers",
                    R"({"type": 19, "save_id": "a", "inner": [{"type": 20, "save_id": "starter_battles"}]})");
       }},
      {"castle has no skill blow", [](auto& c) {
         // Adds a new entry instead of altering an existing one: the list holds pointers, and a
         // change behind one of them would also reach the other copies of the content.
         auto entry = std::make_shared<UpgradeSkillData>();
         entry->blueprint = c.definitions.properties[0].upgrades[0]->blueprint;
         entry->skill = The<Blueprints::BlueprintStore>().Load<Blueprints::SkillBlueprintData>("skills/blow");
         c.definitions.properties[0].upgrades.push_back(entry);
       }}};
  for (const auto& [told, make] : mistakes) {
    // Starts again from the good content, so that mistakes do not add up and a message cannot come
    // from an earlier one.
    MetaContent wrong = content;
    make(wrong);
    // Looks for one matching message among possibly several, because a single mistake can break
    // more than one rule.
    EXPECT_THAT(FindMetaFaults(wrong), Contains(HasSubstr(told)));
  }
}

TEST_F(MetaContentTest, RewardsShowTheirAmountNameAndIcons) {
  // The second text is amount, name key, large icon and small icon, with a space between them. An
  // empty part leaves its space behind: "0   " is a zero and three empty parts, and for a null
  // reward just the three spaces remain. Times follow the rule of two units, so 3700 seconds give
  // 1 h 1 min and 90000 give 1 d 1 h.
  const char* const cases[][2]{
      {R"({"currency": 0, "amount": 199})", "199 CURRENCY_GOLD coin coin"},
      {R"({"currency": 0, "amount": 2000})", "2K CURRENCY_GOLD icons/coins_2 coin"},
      {R"({"reward_type": 1, "chest_tire": 4})", "1 CHEST_TIER_4 chests/tier_4 chests/tier_4"},
      {R"({"reward_type": 2, "hero_key": "archer", "cards_amount": 3})",
       "3 UNIT_ARCHER portraits/archer_big portraits/archer"},
      {R"({"reward_type": 12, "hero_key": "archer"})", "1 UNIT_ARCHER portraits/archer_big "},
      {R"({"reward_type": 2, "hero_key": "nobody"})", "0   "},
      {R"({"reward_type": 5})", "1   "},
      {R"({"reward_type": 7, "amount": 3700})", "1 h 1 min SHOP_HEADER_X2 icons/speed icons/speed"},
      {R"({"reward_type": 10, "skin_id": "gold"})", "1 SKIN_GOLD skins/gold skins/gold"},
      {R"({"reward_type": 11, "time": 90000})", "1 d 1 h GOLD_BONUS icons/gold_bonus icons/gold_bonus"},
      {"null", "   "}};
  using namespace BaseRewardExtension;
  for (const auto& [json, shown] : cases) {
    const auto read = engine::Read<RewardPtr>(engine::Json::Parse(json));
    // Borrowed from read, which owns the reward until the end of this round. For "null" it is a
    // null pointer, and the functions below have to accept that.
    const BaseReward* reward = read.get();
    EXPECT_EQ(engine::Format("{0} {1} {2} {3}", GetAmountFormat(reward), GetLocalizeKeyName(reward),
                             GetSpriteRewardIcon(reward).Address(), GetSpriteRewardIconOne(reward).Address()),
              shown);
  }

  const SoftCurrencyReward gold(49, TypeOfCrystalsCoefficient::GoldPack_1);
  // The 49 is not the amount itself: the coefficient has to raise it to more than four times as
  // much.
  EXPECT_GT(GetAmount(&gold), 200);
  EXPECT_EQ(GetSpriteRewardIcon(&gold).Address(), "icons/coins_2") << "it goes by the crystals";
}

TEST_F(MetaContentTest, PacksArePreloadedOnceForAllAndAgainAfterAFailure) {
  // The first preload is meant to fail, and the error that names this pack must not fail the test.
  game.AllowError("nowhere");
  Shop::UI::ShopConfig shop;
  shop.items.push_back({.currencyConfigs = {{.currencyItem = "nowhere"}}});
  // Runs the game until the task is done and then asks for its result, which is where a failure
  // comes out as an exception.
  auto finish = [&](const engine::Task<>& task) {
    game.driver->WaitUntil([&] { return task.IsDone(); }, "the preload");
    task.Result();
  };
  EXPECT_ANY_THROW(finish(shop.Preload()));

  // The same shop is used again with a pack that exists: a failed preload must not be remembered
  // as the final answer.
  shop.items[0].currencyConfigs[0].currencyItem = "lists/row";
  // The second call comes before the first has been waited for, so both have to share one preload.
  // Only the second is waited for, and a third call must then be done at once.
  const engine::Task<> first = shop.Preload(), second = shop.Preload();
  EXPECT_EQ(first.IsDone(), second.IsDone());
  EXPECT_NO_THROW(finish(second));
  EXPECT_TRUE(shop.Preload().IsDone());
}

}  // namespace
}  // namespace Tovaru::Game
