// What the back end and the store do for a player: purchases, promo codes, debug mode.
#include <gmock/gmock.h>

#include "app/testing/played_game.h"
#include "engine/data/content.h"
#include "engine/data/translations.h"
#include "engine/net/answers.h"
#include "engine/platform/analytics.h"
#include "engine/platform/app_updates.h"
#include "engine/platform/device.h"
#include "framework/backend/sdk/pelx_feature.h"
#include "framework/core/tqgc.h"
#include "framework/meta_ui/debug/debug_mode_feature.h"
#include "framework/router/router.h"
#include "framework/ui/panels/core_screens.h"
#include "game/bonuses/labs/labs_upgrade_manager.h"
#include "game/meta/codes/codes_manager.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/heroes/heroes_manager.h"
#include "game/meta/shop/shop_state.h"
#include "game/meta/shop/shopping_manager.h"
#include "game/meta/story/storyline_state.h"
#include "game/meta/upgrades/meta_upgrade_manager.h"

namespace Tovaru::Game {
namespace {

using app::PlayedGame;
using engine::Answers;
using engine::Json;
using GameCore::TQGC;
using GameCore::Features::DebugMode::DebugModeFeature;
using testing::IsEmpty;

double Crystals() { return The<MetaCurrencyManager>().GetCurrency(CurrencyType::Hard); }

int32_t DamageLevel() { return The<MetaUpgradeManager>().GetProperty(UnitPropertyKey("damage"))->Level(); }

// Collects the details in the order they were recorded. Callers read at(0), which throws on an
// empty list, so a missing report fails the test there.
std::vector<Json> Sent(const std::string& name) {
  std::vector<Json> found;
  for (const auto& event : The<engine::Analytics>().Events()) {
    if (event.name == name) found.push_back(event.details);
  }
  return found;
}

// Shared start for the tests that need no preparation: the member game is built before the
// constructor's body runs, though declared last, so the body can wait for the home screen. Tests
// that must set something before the first start make a PlayedGame of their own.
struct BackendTest : testing::Test {
  BackendTest() { game.WaitForHome(); }

  static auto Buy(int32_t id) { return The<ShoppingManager>().BuyShopItem(*The<ShopState>().FindItem(id)); }
  // Goes the player's way through the coupon panel and returns once it is gone, so the next step
  // meets whatever the code has brought.
  void Enter(const std::string& code) {
    GameCore::Features::Screens::CoreScreens()->OpenCouponPanel();
    game.driver->Type("Entry/Input", code);
    game.driver->Tap("ApplyButton");
    game.driver->WaitForNo("Coupon");
  }
  // Hands the data straight to the manager, past the panel and the server, so a test can choose
  // what a code contains.
  static PELX::BonusData Apply(const char* actionData) {
    return The<CodesManager>().ApplyCode({Json::Parse(actionData)});
  }
  void Restart(double secondsAway = 0) {
    game.Restart(secondsAway);
    game.WaitForHome();
  }

  PlayedGame game{{.player = TestPlayer::PastTutorial}};
};

// ---- The store ----

TEST_F(BackendTest, TheStoresWindowTakesInputAboveALoadingScreen) {
  const double before = Crystals();
  auto& router = The<Managers::Router::IRouter>();
  // Held until the end of the test: input is on hold and a loading screen is up while the store's
  // window must still get taps and keys.
  const engine::Subscription input = router.HoldInput();
  router.ShowLoadingScreen(LoadingScreenKey("loading"), false).Forget();
  game.driver->Wait(0.5f);
  // Two refusals come before the purchase. The balance is checked at the top of each pass, so the
  // second and third passes prove that cancelling and Escape gave nothing.
  for (const std::string way : {"Answers/Cancel", "Escape", "Answers/Buy"}) {
    EXPECT_EQ(Crystals(), before);
    const auto buying = Buy(11);
    game.driver->WaitForText("$0.99");
    way == "Escape" ? game.driver->Key(way) : game.driver->Tap(way);
    game.driver->WaitForNo("LocalStore");
    game.driver->Step(3);
    EXPECT_EQ(buying.Result().Success(), way == "Answers/Buy");
  }
  EXPECT_EQ(Crystals(), before + 80);
  EXPECT_EQ(Sent("test_purchase").size(), 1u);
  EXPECT_THAT(The<engine::Store>().Open(), IsEmpty());
}

TEST_F(BackendTest, ContentGivesEveryProductANameOfItsOwnATitleAndAPrice) {
  std::map<std::string, int32_t> uses;
  for (const PELX::PELXShopItem* item : The<ShoppingManager>().Catalogue()) {
    // The count rises before it is compared, so a second product of the same name gives 2 and
    // fails.
    EXPECT_EQ(++uses[item->IapName()], 1) << item->IapName();
    const std::string title = "STORE_PRODUCT_" + item->IapName();
    EXPECT_TRUE(The<engine::Translations>().Has(title)) << "there is no text " << title;
    EXPECT_THAT(item->DefaultPrice(), testing::StartsWith("$")) << item->IapName();
  }
}

TEST_F(BackendTest, PurchasesAndDaysAwayAreReportedAndTheSegmentIsKept) {
  game.driver->Skip(2);  // a purchase in second 0 would have no time
  auto& store = The<engine::Store>();
  store.EndNextWith(engine::Purchase::Outcome::Failed, 8, "No credit");
  EXPECT_EQ(Buy(13).Result().ErrorCode, 8);
  EXPECT_EQ(Sent("purchase_failed").at(0)["errorCode"].Text(), "FailedPurchase");
  // The test of the store's window, which stays in the sandbox, finds its purchase as
  // test_purchase; outside it the event is purchase.
  store.LeaveSandbox();
  store.EndNextWith(engine::Purchase::Outcome::Paid);
  EXPECT_TRUE(Buy(13).Result().Success());
  const Json report = Sent("purchase").at(0);
  // Joined without separators, so one comparison checks all three fields in this order.
  EXPECT_EQ(report["amount"].Text() + report["type_of_purchaser"].Text() + report["source"].Text(),
            "3.493NEWBIEshop_item_13");
  EXPECT_EQ(Sent("value_minnow").size(), 1u);
  EXPECT_EQ(Sent("add_Hard_currency").size(), 1u);

  // Ten days away give seven daily reports rather than ten, and the purchaser type outlasts them.
  // Five more days make fifteen, and then another segment is reported.
  Restart(10 * app::kDay);
  EXPECT_EQ(The<PELX::PELXFeature>().GetPurchaserType(), PELX::PurchaserType::MINNOW);
  EXPECT_EQ(Sent("day_hard_currency").size(), 7u);
  Restart(5 * app::kDay);
  EXPECT_EQ(Sent("value_poorguy").size(), 1u);
}

TEST(Backend, APendingPurchaseWaitsForAStartWithAConnection) {
  bool isOffline = false;
  PlayedGame game({.player = TestPlayer::PastTutorial, .beforeStart = [&] {
                     if (isOffline) The<Answers>().Replace("version/check", Answers::NoConnection());
                   }});
  game.WaitForHome();
  const double before = Crystals();
  The<engine::Store>().EndNextWith(engine::Purchase::Outcome::Paid);
  // Buying from the store directly, past the shopping manager, leaves a paid purchase that has not
  // been handed out. The offline start must not pay it; the next one, with a connection, adds the
  // 80.
  The<engine::Store>().Buy("hard_1").Forget();
  for (const double gained : {0, 80}) {
    // Set before Restart, because beforeStart reads it during the restart. The first pass, with 0
    // gained, is offline and the second is not.
    isOffline = gained == 0;
    game.Restart();
    game.WaitForHome();
    EXPECT_EQ(Crystals(), before + gained);
  }
}

TEST(Backend, TheGameStartsWhateverItsServerSays) {
  // Well-formed JSON, unlike the HTML replies, so it passes a parser and tries the reading of the
  // fields.
  const auto lie = Answers::Text(
      R"({"error_code":0,"response":{"q":{"show_rating":[],"files":{"version":"7","zip":5}}}})");
  // A case without a reply has its request held instead of answered, so the start must also get by
  // while that answer is outstanding.
  const std::pair<const char*, std::optional<engine::HttpReply>> cases[] = {
      {"firstcheck", Answers::Text("<html>")},
      {"version/check", std::nullopt},
      {"version/check", lie},
      {"files.zip", Answers::Text("<html>")},
      {"appcheck", Answers::Status(500)}};
  for (const auto& each : cases) {
    SCOPED_TRACE(each.first);
    PlayedGame game({.player = TestPlayer::PastTutorial, .beforeStart = [&] {
                       each.second ? The<Answers>().Replace(each.first, *each.second)
                                   : The<Answers>().Hold(each.first);
                     }});
    game.StartBattle(0);
  }
}

TEST(Backend, TheServerCanStopThisVersion) {
  PlayedGame game({.player = TestPlayer::PastTutorial, .beforeStart = [] {
                     The<engine::AppUpdates>().FindNext(engine::AppUpdates::Found::Update);
                     The<Answers>().Replace(
                         "version/check", Answers::Text(R"({"response":{"q":{"need_forced_update":true}}})"));
                   }});
  // There is no wait for home here, since the update alert must keep the player from it.
  game.driver->WaitForText(engine::Translate("TQGC_UPDATE_TITLE"));
  game.driver->Key("Escape");
  game.driver->Wait(2);
  EXPECT_TRUE(game.driver->Sees("Alerts/Alert"));
  EXPECT_FALSE(game.driver->Find("Home"));
}

// ---- Promo codes ----

TEST_F(BackendTest, EverySeededCodeCanBeEnteredAndNamesWhatExists) {
  const Json seed = The<engine::Content>().ReadJson("servers/backend.json");
  for (const Json& each : seed["codes"].AsList()) {
    EXPECT_EQ(The<PELX::PELXFeature>().ValidateCodeOrLink(each["code"].Text()),
              PELX::PELXFeature::DataValidationType::Code);
    // The seed's own data is applied. A name in it that the game does not know shows up as a log
    // line, which is searched for once after the loop.
    The<CodesManager>().ApplyCode({each["action_data"]});
  }
  for (const engine::LogLine& line : game.driver->Lines())
    EXPECT_THAT(line.text, testing::Not(testing::HasSubstr("A promo code names")));
}

TEST_F(BackendTest, ACodeFromTheCouponPanelPaysAtOnceOrAfterARestart) {
  const double before = Crystals();
  Enter("welcome");
  game.driver->WaitForText("100");
  EXPECT_EQ(Crystals(), before + 100);
  game.driver->Tap("Answers/Take");
  game.driver->WaitForNo("Alerts/Alert");

  // The panel takes a whole link as well as a bare code. This code needs a restart, so the level
  // is not yet 10 right after it.
  Enter("castlewaves://bonus?code=SHARP-BOLTS");
  game.driver->WaitForText(engine::Translate("TQGC_BONUS_RESTART_TITLE"));
  EXPECT_NE(DamageLevel(), 10);
  Restart();
  EXPECT_EQ(DamageLevel(), 10);
  // Raised by hand to 11: if the next start applied the code once more, the level would fall back
  // to 10.
  The<MetaUpgradeManager>().GetProperty(UnitPropertyKey("damage"))->SetLevel(11);
  Restart();
  EXPECT_EQ(DamageLevel(), 11);
  EXPECT_EQ(Crystals(), before + 100);
}

TEST_F(BackendTest, ACodeForABadgeShowsThatAndNoEmptyListOfRewards) {
  Enter("four-leaves");
  game.driver->WaitForText(engine::Translate("BADGE_LUCKY"));
  EXPECT_FALSE(game.driver->Find("AwardsRoot"));
}

TEST(Backend, TheLinkThatStartsTheGameIsRedeemed) {
  PlayedGame game({.player = TestPlayer::PastTutorial, .beforeStart = [] {
                     The<engine::Device>().launchLink = "castlewaves://bonus?code=TREASURY";
                   }});
  game.driver->WaitForText("2.5K");
  EXPECT_GE(The<MetaCurrencyManager>().GetCurrency(CurrencyType::Keys), 20);
}

TEST(Backend, ACodeSparesANewPlayerTheTutorial) {
  PlayedGame game({.player = TestPlayer::New, .beforeStart = [] {
                     The<engine::Device>().launchLink = "castlewaves://bonus?code=VETERAN";
                     // The server's answer decides what the code holds, here just the leave to
                     // skip the tutorial. A battle started at once shows that it worked.
                     The<Answers>().Replace(
                         "code/use", Answers::Text(R"({"response":{"action_data":{"skip_tutorial":true}}})"));
                   }});
  game.StartBattle(0);
}

TEST_F(BackendTest, CodesChangeOnlyWhatCanBeChanged) {
  const double before = Crystals();
  // Each entry is refused for its own reason: a negative balance, an unknown currency, a fraction
  // given as text, a gain of zero, a location and a hero that do not exist, and a hero without an
  // id.
  const auto refused = Apply(R"({"currency": {"replace": [{"id": 1, "value": -5}, {"id": 99, "value": 1}],
      "add": [{"id": 1, "value": "1.5"}, {"id": 1, "value": 0}]}, "location": 999, "heroes": [{"id": "nobody"}, {}]})");
  EXPECT_EQ(Crystals(), before);
  EXPECT_FALSE(refused.HasOtherStuff || refused.DataContainer);
  EXPECT_FALSE(The<HeroesManager>().State().IsOpen("nobody"));

  int32_t opened = 0;
  auto tabBar = The<HeroesManager>().OnOpenHero().Subscribe([&] { ++opened; });
  // Keyed entries work like a list here, and a single object like a list of one. Level 99 ends at
  // the category's highest.
  Apply(
      R"({"currency": {"replace": {"a": {"id": 1, "value": 0}}}, "location": 2, "heroes": [{"id": "wizard", "level": 3}],
      "category": [{"id": "attack", "level": 99}], "lab_property": {"id": "bolts", "level": 1}})");
  EXPECT_EQ(opened, 1) << "the tab of the heroes may be unlocked by him";
  tabBar.End();
  Restart();
  EXPECT_EQ(Crystals(), 0);
  EXPECT_EQ(The<ActivitiesState>().Storyline().LastPassedLocation(), 2);
  EXPECT_EQ(The<HeroesManager>().State().GetLvlHero("wizard"), 3);
  EXPECT_TRUE(The<MetaUpgradeManager>().GetCategory(UnitPropertyCategoryKey("attack"))->IsMaxLevel());
  // Both levels are lower than what he has, 2 against 3 and 1 against the highest, so neither may
  // change.
  Apply(R"({"heroes": [{"id": "wizard", "level": 2}], "category": [{"id": "attack", "level": 1}]})");
  EXPECT_EQ(The<HeroesManager>().State().GetLvlHero("wizard"), 3) << "a gift takes nothing away";
  EXPECT_TRUE(The<MetaUpgradeManager>().GetCategory(UnitPropertyCategoryKey("attack"))->IsMaxLevel());
  EXPECT_TRUE(The<LabsUpgradeManager>().IsAvailableLabButton());
  EXPECT_FLOAT_EQ(The<LabsUpgradeManager>().GetUnitPropertyUpgradePercent(UnitPropertyKey("damage")), 0.1f);

  // Whether a restart is needed can be asked without applying the code. An empty category list
  // asks for one, whereas skip_tutorial set to false and an unknown lab property do not.
  for (const auto& [code, restarts] : {std::pair(R"({"restart": true})", true),
                                       {R"({"category": []})", true},
                                       {R"({"skip_tutorial": true})", true},
                                       {R"({"skip_tutorial": false})", false},
                                       {R"({"lab_property": {"id": "bolts"}})", true},
                                       {R"({"lab_property": {"id": "unknown"}})", false}})
    EXPECT_EQ(The<CodesManager>().RequiresRestart({Json::Parse(code)}), restarts) << code;
}

TEST_F(BackendTest, ACodeImportsASaveOnlyAfterItsExport) {
  const double before = Crystals();
  Apply(R"({"save": {"export_save": {"save_name": "old"}}})");
  // Lets the export finish before the balance changes, so that the old save lacks the 7 crystals.
  game.driver->Wait(1);
  The<MetaCurrencyManager>().AddCurrency(CurrencyType::Hard, 7);

  const char* swap =
      R"({"save": {"export_save": {"save_name": "new"}, "import_save": {"save_name": "old"}}})";
  // The 1 limits this to one request: the first swap cannot export and so must not import, while
  // the second gets through.
  The<Answers>().Replace("state/save", Answers::NoConnection(), 1);
  Apply(swap);
  game.driver->WaitForText("has not been replaced");
  Apply(swap);
  game.driver->WaitUntil([&] { return game.program->IsOver(); }, "the import");
  Restart();
  EXPECT_EQ(Crystals(), before);
}

TEST_F(BackendTest, ACodeThatImportsASaveEndsTheGameOnce) {
  Apply(R"({"save": {"export_save": {"save_name": "old"}}})");
  game.driver->Wait(1);
  // This reply is good for one request. After the restart, ten quiet seconds show that the import
  // does not end the game again.
  The<Answers>().Replace(
      "code/use",
      Answers::Text(R"({"response":{"action_data":{"save":{"import_save":{"save_name":"old"}}}}})"), 1);
  The<PELX::PELXFeature>().RequestCode("OLD-SAVE").Forget();
  game.driver->WaitUntil([&] { return game.program->IsOver(); }, "the import");
  Restart();
  game.driver->Wait(10);
  EXPECT_FALSE(game.program->IsOver());
}

// ---- Debug mode ----

TEST_F(BackendTest, ACodeOpensTheWayToTheDebugScreen) {
  auto& driver = *game.driver;
  // Three taps on the version text are tried before and after the code; they open the debug screen
  // only once the code has been entered.
  auto tapVersion = [&] {
    driver.ScrollTo("VersionText");
    for (int i = 0; i < 3; ++i) driver.Tap("VersionText");
    driver.Wait(1);
  };
  driver.Tap("SettingsButton");
  driver.Wait(1);
  tapVersion();
  EXPECT_FALSE(driver.Find("DebugMode"));

  driver.ScrollTo("CouponButton");
  driver.Tap("CouponButton");
  driver.Type("Entry/Input", "WORKSHOP");
  driver.Tap("ApplyButton");
  driver.WaitForNo("Coupon");
  engine::LogInfo("Seen in the console");
  driver.WaitForText("Seen in the console");
  tapVersion();
  driver.Tap("ConsoleSwitch");
  driver.WaitForNo("LogConsole");

  driver.Type("Export/Name", "mine");
  driver.Tap("Export/Button");
  driver.WaitForText("Exported successfully");
  // Nothing was exported under this name, so the import must end with a message on the screen.
  driver.Type("Import/Name", "unknown");
  driver.Tap("Import/Button");
  driver.WaitForText("Operation failed with code -1");
  driver.Tap("OpenMediationDebugger");
  driver.WaitFor("AdsDebugger");

  Restart();
  EXPECT_FALSE(The<DebugModeFeature>().ModeEnabled()) << "the main configuration decides at each start";
  EXPECT_FALSE(The<DebugModeFeature>().DebugConsoleEnabled());
}

}  // namespace
}  // namespace Tovaru::Game
