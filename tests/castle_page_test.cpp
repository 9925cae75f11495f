/*
 * Tests the castle page, its laboratories, the upgrades within a battle and the cards in a running
 * game. The tests tap and read elements by their names, while money, levels and offers are mostly
 * set up and checked through the managers. CastlePage starts a game past the tutorial and opens
 * the page, LateCastlePage does so for a later player, and CardsPage goes on from there to the
 * cards; the BattleUpgrades tests make their own games. The fixtures are built anew for each test,
 * so no test relies on another. What a screen shows follows a few frames after a change, so a test
 * has to step or wait before it looks.
 */
#include <gmock/gmock.h>

#include "app/testing/played_game.h"
#include "engine/core/clock.h"
#include "framework/localization/localization_feature.h"
#include "game/api/routes.h"
#include "game/battle/combat/units/identity.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/game_systems.h"
#include "game/battle/flow/lifecycle/battle_manager.h"
#include "game/battle/view/effects/fx_components.h"
#include "game/bonuses/labs/labs_upgrade_manager.h"
#include "game/meta/cards/cards_manager.h"
#include "game/meta/currencies/battle_currency_manager.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/skins/unit_skin_manager.h"
#include "game/meta/upgrades/meta_upgrade_manager.h"
#include "game/meta/view_config/time_texts.h"
#include "game/ui/kit/properties/alert_requests.h"
#include "game/ui/kit/purchases/buying.h"
#include "game/ui/progression/castle/castle_page.h"

namespace app {
namespace {

using namespace Tovaru;
using namespace Tovaru::Game;
using namespace Tovaru::Game::Components;
using namespace Tovaru::Managers::Router;
using testing::ElementsAre;

struct CastlePage : testing::Test {
  explicit CastlePage(TestPlayer player = TestPlayer::PastTutorial) : game({.player = player}) {
    game.WaitForHome();
    Visit("CastleTab", "Castle/Page");
  }
  void Visit(const std::string& tab, const std::string& page) {
    Tap(tab);
    game.driver->WaitFor(page);
    game.driver->Wait(1);
  }
  // The three frames let the page react before a test reads it. Tests that care about the very
  // moment of the tap call the driver itself.
  void Tap(const std::string& name) {
    game.driver->Tap(name);
    game.driver->Step(3);
  }
  bool Sees(const std::string& name) const { return game.driver->Sees(name); }
  std::string Text(const std::string& name) const { return game.driver->Text(name); }

  static MetaUpgradeManager& Meta() { return The<MetaUpgradeManager>(); }
  static int32_t LevelOf(const char* key) { return Meta().GetProperty(key)->Level(); }
  static double Held(CurrencyType type) { return The<MetaCurrencyManager>().GetCurrency(type); }
  // Brings the wallet to exactly this amount by adding or spending the difference: with 30 held
  // and 100 wanted it adds 70.
  static void Hold(CurrencyType type, double amount) {
    auto& wallet = The<MetaCurrencyManager>();
    amount > Held(type) ? wallet.AddCurrency(type, amount - Held(type))
                        : wallet.Buy({type, Held(type) - amount});
  }
  // The canvas sits on the parent of the element that carries the page's name.
  CastleCanvas& Page() const { return game.driver->Get("Castle/Page").Parent()->Get<CastleCanvas>(); }

  PlayedGame game;
};

struct LateCastlePage : CastlePage {
  LateCastlePage() : CastlePage(TestPlayer::Late) {}
};

TEST_F(CastlePage, OneTapBuysOneLevelHoweverOftenThePageWasOpened) {
  // Leaves and opens the page a second time. If its buttons were then connected twice, one tap
  // would buy two levels, and if its rows were added twice there would be more than three.
  Visit("BattleTab", "Home");
  Visit("CastleTab", "Castle/Page");
  Hold(CurrencyType::Soft, 100);
  const double price = Meta().GetProperty("damage")->GetPrice().value;
  // Read before buying: the value promised for the next level has to be the current one
  // afterwards.
  const std::string promised = Text("Rows/Row[0]/Line/Texts/Values/NextValue");
  Tap("Rows/Row[0]/Line/Buy");
  EXPECT_EQ(Held(CurrencyType::Soft), 100 - price);
  EXPECT_EQ(Text("Rows/Row[0]/Line/Texts/Level"), "Lv 2");
  EXPECT_EQ(Text("Rows/Row[0]/Line/Texts/Values/CurrentValue"), promised);
  EXPECT_EQ(game.driver->FindAll("Rows/Row").size(), 3u);

  game.Restart();
  game.WaitForHome();
  // Stored levels begin at zero and shown ones at one, so this is the \"Lv 2\" from above, kept
  // over the restart.
  EXPECT_EQ(LevelOf("damage"), 1);
}

TEST_F(CastlePage, WhoIsShortOfMoneyIsToldHowMuchButNotAtTheTop) {
  // Ten short of the price, which is the number the panel has to name. The button looks switched
  // off but still answers a tap.
  Hold(CurrencyType::Soft, Meta().GetProperty("damage")->GetPrice().value - 10);
  EXPECT_TRUE(Sees("Rows/Row[0]/Line/Buy/Off"));
  Tap("Rows/Row[0]/Line/Buy");
  EXPECT_EQ(LevelOf("damage"), 0);
  game.driver->WaitFor("ExtraMoney/Panel");
  EXPECT_EQ(Text("Need/Missing/Text"), "10");
  Tap("ExtraMoney/Panel/Close");
  game.driver->WaitForNo("ExtraMoney");

  Meta().GetProperty("damage")->SetLevel(1000);
  EXPECT_TRUE(Sees("Rows/Row[0]/Line/Buy/Max"));
  Tap("Rows/Row[0]/Line/Buy");
  // Gives the panel time to appear, or its absence would prove nothing.
  game.driver->Wait(0.5f);
  EXPECT_FALSE(Sees("ExtraMoney"));
}

TEST_F(CastlePage, WhoGoesOnTappingWhenHisGoldRunsOutSpendsNoCrystals) {
  Hold(CurrencyType::Hard, 1000);
  // The level bought in one round carries over to the next, so the price is read again each time.
  // Gold for three levels at most runs out long before twenty taps.
  for (const float beat : {0.1f, 0.25f, 0.5f}) {
    Hold(CurrencyType::Soft, 3 * Meta().GetProperty("damage")->GetPrice().value);
    // Taken while the button is free. The later taps go to this place whatever lies there by then,
    // the panel included.
    const engine::Vec2 place = game.driver->Center("Rows/Row[0]/Line/Buy");
    for (int i = 0; i < 20; ++i) {
      game.driver->TapAt(place);
      game.driver->Wait(beat);
    }
    EXPECT_TRUE(Sees("ExtraMoney/Panel"));
    EXPECT_EQ(Held(CurrencyType::Hard), 1000) << "a tap every " << beat << " s";
    Tap("ExtraMoney/Panel/Close");
    game.driver->WaitForNo("ExtraMoney");
  }
}

TEST_F(CastlePage, AnOfferForCrystalsLeavesTheButtonBelowHisFinger) {
  Hold(CurrencyType::Soft, 100000);
  Hold(CurrencyType::Hard, 1000);
  const engine::Vec2 place = game.driver->Center("Rows/Row[0]/Line/Buy");
  for (int i = 0; i < 8; ++i) {
    // Four taps have bought four levels when the offer arrives. The other four, at the same place,
    // have to go on buying for gold: eight levels in the end, and the crystals untouched.
    if (i == 4) {
      Meta().State().RandomHardUpgradeInfo().ReadSave(
          engine::Json::Parse(R"({"lvls_t_upgrd": 4, "upgrd_b_crystls": "damage"})"));
    }
    game.driver->TapAt(place);
    game.driver->Wait(0.2f);
  }
  EXPECT_TRUE(Sees("Rows/Row[0]/Line/BuyOffer"));
  EXPECT_EQ(LevelOf("damage"), 8);
  EXPECT_EQ(Held(CurrencyType::Hard), 1000);
}

TEST_F(CastlePage, ANewGroupAddsItsRowsIsPresentedAndPlaysItsEffectOnce) {
  int effects = 0;
  // The subscription has to be held, or nothing would be counted.
  const auto heard = Meta().OnUpgradeCategoryEvent().Subscribe([&](const auto&) { ++effects; });
  const auto before = game.driver->FindAll("Rows/Row");
  Hold(CurrencyType::Soft, 5000);
  EXPECT_FALSE(Sees("LabTab"));
  Tap("NextGroup/Open");
  // The two new properties are presented one after the other, and the effect waits until the
  // second alert is closed.
  for (const char* title : {"Critical chance", "Critical damage"}) {
    game.driver->WaitFor("PropertyAlert");
    EXPECT_EQ(Text("PropertyAlert/Card/Ribbon"), title);
    EXPECT_EQ(effects, 0);
    Tap("PropertyAlert/Card");
  }
  game.driver->WaitForNo("PropertyAlert");
  EXPECT_EQ(effects, 1);
  const auto after = game.driver->FindAll("Rows/Row");
  ASSERT_EQ(after.size(), 5u);
  // The three old rows have to be the same objects in the same order, with the two new ones behind
  // them.
  EXPECT_TRUE(std::equal(before.begin(), before.end(), after.begin()));
  EXPECT_TRUE(Sees("LabTab")) << "this group opens the laboratories";
  EXPECT_FALSE(Sees("NextGroup")) << "the next one waits for a group of the defence";

  Tap("DefenceTab/Button");
  // Reading about a group and closing the alert buys nothing, so the count of effects stays at
  // one.
  Tap("NextGroup/Info");
  game.driver->WaitFor("CategoryAlert");
  Tap("CategoryAlert/Card/Close");
  EXPECT_EQ(effects, 1);
  Tap("NextGroup/Open");
  game.driver->WaitFor("PropertyAlert");
  game.driver->Key("Escape");
  // The group bought in the defence was what the attack's next group waited for, so it is offered
  // now.
  Tap("AttackTab/Button");
  EXPECT_TRUE(Sees("NextGroup"));
}

TEST_F(CastlePage, WhileHiddenItPresentsNothing) {
  game.driver->Key("Escape");
  game.WaitForHome();
  // Raised through the manager while the page is closed. The page must not present the new
  // properties over another screen.
  Meta().UpgradeCategory("defence", true);
  game.driver->Wait(1);
  EXPECT_FALSE(Sees("PropertyAlert"));
}

TEST_F(CastlePage, AnAlertEndsItsPauseOnEveryWayOut) {
  const auto timeScale = [] { return The<engine::Clock>().TimeScale(); };
  Tap("Rows/Row[1]/Info");
  game.driver->WaitFor("PropertyAlert");
  EXPECT_EQ(timeScale(), 0);
  // Leaves by the router without closing the alert. If the pause were ended only by the alert's
  // own buttons, the game would stand still from here on.
  The<IRouter>().GoTo(RoutKeys::Hub::hubCastlePage, {}, true);
  game.driver->WaitForNo("PropertyAlert");
  EXPECT_GT(timeScale(), 0);

  // A category that does not exist still opens an alert, and a tap on the shade beside the card
  // has to end its pause too.
  OpenPropertyCategoryAlert({{{"no such category", 1}}});
  game.driver->WaitFor("CategoryAlert");
  Tap("CategoryAlert/Shade");
  EXPECT_GT(timeScale(), 0);
}

TEST_F(CastlePage, APropertyWithoutAViewShowsItsKeyAndLetsThePlayerMoveOn) {
  // Allowed before the alert opens, as the error about this key is expected there.
  game.AllowError("unheard_of");
  OpenUnitPropertyAlert({{{"unheard_of", 0}, {"damage", 0}}});
  game.driver->WaitFor("PropertyAlert");
  EXPECT_EQ(Text("PropertyAlert/Card/Ribbon"), "unheard_of");
  // The alert goes through its list one tap at a time, and the unknown key must not keep it from
  // reaching the second.
  Tap("PropertyAlert/Card");
  EXPECT_EQ(Text("PropertyAlert/Card/Ribbon"), "Damage");
}

TEST_F(CastlePage, FreeLevelsAreCountedOnTheTabAndComeBeforeAnOfferForCrystals) {
  Meta().State().RandomHardUpgradeInfo().ReadSave(
      engine::Json::Parse(R"({"lvls_t_upgrd": 4, "upgrd_b_crystls": "damage"})"));
  Meta().State().FreeUpgradesInfo().Add("damage", 2);
  Meta().State().FreeUpgradesInfo().Add("range", 1);
  Hold(CurrencyType::Soft, 1000);
  // It counts properties, not levels: two free levels of damage and one of range make 2.
  EXPECT_EQ(Text("AttackTab/Counter"), "2");
  for (const std::string row : {"Rows/Row[0]/Line/", "Rows/Row[2]/Line/"}) {
    EXPECT_FALSE(Sees(row + "Buy") || Sees(row + "BuyOffer"));
    // For damage both taps find a free level. For range the second finds none left, and it must
    // not spend gold.
    game.driver->TapTwice(row + "TakeFree");
    game.driver->Step(3);
    if (Sees("PropertyAlert")) Tap("PropertyAlert/Card");
  }
  EXPECT_EQ(Held(CurrencyType::Soft), 1000) << "A double tap takes the free level, and buys none";
  EXPECT_EQ(LevelOf("damage"), 2);
  EXPECT_FALSE(Sees("AttackTab/Counter"));

  Hold(CurrencyType::Hard, 1000);
  // With the free levels gone the offer shows: its four levels raise damage from 2 to 6, and then
  // the usual button is back.
  Tap("Rows/Row[0]/Line/BuyOffer");
  EXPECT_EQ(LevelOf("damage"), 6);
  EXPECT_TRUE(Sees("Rows/Row[0]/Line/Buy"));
}

TEST_F(CastlePage, AFreeLevelIsShownOnTheCastleOnceLikeOneThatIsBought) {
  auto& battles = The<BattleManager>();
  game.driver->WaitUntil([&] { return battles.IsLocationOpen(); }, "the castle");
  // Effects of enemies would spoil the count, so no more of them come, and three seconds let the
  // present ones end.
  battles.EndSpawnHubEnemy();
  game.driver->Wait(3);
  const Filter<FxView> effects(The<Systems::IGameController>().GetWorld());
  const auto shownBy = [&](const std::string& button) {
    // The tap is the driver's own, without further frames, so the difference holds just what the
    // tap has added. An effect that ended in between would make it wrong, hence the wait before
    // the second tap.
    const size_t before = effects.Count();
    game.driver->Tap(button);
    return effects.Count() - before;
  };
  Hold(CurrencyType::Soft, 1000);
  EXPECT_EQ(shownBy("Rows/Row[0]/Line/Buy"), 1u);
  Meta().State().FreeUpgradesInfo().Add("damage", 1);
  game.driver->Wait(3);
  EXPECT_EQ(shownBy("Rows/Row[0]/Line/TakeFree"), 1u);
}

TEST_F(CastlePage, TheTutorialGetsOneUpgradeForFree) {
  Hold(CurrencyType::Soft, 100);
  // The buttons are found by the tutorial's triggers and clicked through their callbacks, as no
  // names are needed for that. The defence has to be opened before its health button is asked for.
  Page().GetTriggerTarget(TutorialTriggerKey::OpenDefends)->OnClickCallback();
  UIButton* buy = Page().GetTriggerTarget(TutorialTriggerKey::HubUpgradeHealth);
  game.driver->WaitForText("Free");
  buy->OnClickCallback();
  EXPECT_EQ(Held(CurrencyType::Soft), 100);
  // The gift holds for one click: the second is paid for, and together they make level 2.
  buy->OnClickCallback();
  EXPECT_LT(Held(CurrencyType::Soft), 100);
  EXPECT_EQ(LevelOf("health"), 2);
  // This player has no laboratories yet, so there is no target and the answer is null.
  EXPECT_EQ(Page().GetTriggerTarget(TutorialTriggerKey::OpenLab), nullptr);
}

TEST_F(LateCastlePage, AnotherLanguageKeepsTheTabAndItsPosition) {
  auto& languages = The<GameCore::Features::Localization::LocalizationFeature>();
  auto& tabs = game.driver->Get("Properties").Get<PropertyTabsContainer>();
  The<ICastlePage>().OpenUpgradeTab(1);
  // -1 names no tab and has to leave the defence open, as the check after the change of language
  // shows.
  The<ICastlePage>().OpenUpgradeTab(-1);
  tabs.SetScrollTab(1, 0.5f);
  languages.SetCurrentLanguageCode("ru");
  game.driver->Wait(1);
  EXPECT_TRUE(Sees("DefenceTab/On"));
  EXPECT_NEAR(tabs.GetScrollY(1), 0.5f, 0.01f);
  // The ending is a Cyrillic letter, so the rows really were written anew in Russian.
  EXPECT_THAT(Text("Rows/Row[1]/Line/Texts/Values/CurrentValue"), testing::EndsWith("/с"));

  // Now with the laboratories open: a change of language must not fall back to the defence, which
  // was chosen earlier.
  The<ICastlePage>().SwitchToLabTab();
  languages.SetCurrentLanguageCode("en");
  game.driver->WaitForText("Tempered bolts");
  EXPECT_FALSE(Sees("DefenceTab/On"));
}

TEST_F(LateCastlePage, RowsShowTheSkinAndTheHeroThatRaiseThem) {
  Tap("DefenceTab/Button");
  EXPECT_FALSE(Sees("Rows/Row[1]/Well/SkinBadge"));
  // This skin raises the second row of the defence and not the first, so just one badge may
  // appear.
  The<UnitSkinManager>().ExecuteMethod("gold");
  EXPECT_TRUE(Sees("Rows/Row[1]/Well/SkinBadge"));
  EXPECT_FALSE(Sees("Rows/Row[0]/Well/SkinBadge"));

  Meta().GetProperty("health")->SetBuff(0.5f, "knight");
  EXPECT_TRUE(Sees("Rows/Row[0]/Well/HeroBadge"));
  // Taken away by the same amount that was set; the badge has to go along with the buff.
  Meta().GetProperty("health")->RemoveBuff(0.5f);
  EXPECT_FALSE(Sees("Rows/Row[0]/Well/HeroBadge"));
}

TEST_F(LateCastlePage, AResearchGoesToTheTopKeepsTheOthersWaitingAndCanBeFinished) {
  Visit("BattleTab", "Home");  // its rows are used again, in another order
  Visit("CastleTab", "Castle/Page");
  Tap("LabTab/Button");
  // Read before the tap, because the row moves from second to first place when its research
  // begins.
  const std::string name = Text("Row[1]/Idle/Title");
  const int level = std::stoi(Text("Row[1]/Idle/Property/Level"));
  const double crystals = Held(CurrencyType::Hard);
  Tap("Row[1]/Idle/Research");
  EXPECT_EQ(Text("Row[0]/Running/Title"), name);
  EXPECT_TRUE(Sees("Row[1]/Idle/Busy"));
  // The button has just come to this place. A tap that early has to be ignored, or a finger still
  // tapping would spend crystals.
  game.driver->TapAt(game.driver->Center("Row[0]/Running/Finish"));
  game.driver->Wait(0.5f);
  EXPECT_EQ(Held(CurrencyType::Hard), crystals) << "the rows have just moved";
  // The first three characters are enough to see that the tab and the row show the same time, and
  // they leave out the part that changes fastest.
  EXPECT_EQ(Text("LabTab/Timer").substr(0, 3), Text("Row[0]/Running/Progress").substr(0, 3));
  // Without crystals the button has to look switched off, which is checked a little more than a
  // second later. Then the old amount is put back to pay for the finish.
  The<MetaCurrencyManager>().ReplaceCurrency(CurrencyType::Hard, 0);
  game.driver->Wait(1.1f);
  EXPECT_TRUE(Sees("Row[0]/Running/Finish/Off"));
  The<MetaCurrencyManager>().ReplaceCurrency(CurrencyType::Hard, crystals);

  Tap("Row[0]/Running/Finish");
  game.driver->WaitForNo("Running");
  game.driver->Wait(0.2f);
  EXPECT_LT(Held(CurrencyType::Hard), crystals);
  EXPECT_EQ(std::stoi(Text("Row[0]/Idle/Property/Level")), level + 1);
  EXPECT_FALSE(Sees("LabTab/Timer"));

  // Less than a second shows nothing, and from a day on there are only days and hours: 97200
  // seconds are 86400 and three times 3600.
  for (const auto& [seconds, text] : std::map<double, std::string>{
           {0.9, ""}, {59, "00:59"}, {3605, "01:00:05"}, {86400, "1 d 0 h"}, {97200, "1 d 3 h"}})
    EXPECT_EQ(CountdownText(seconds), text);
}

TEST_F(LateCastlePage, AResearchThatEndsLetsThePlayerBuyOnAtAnotherTab) {
  auto& labs = The<LabsUpgradeManager>();
  const auto lab = labs.Labs().Find("masonry")->entity;
  labs.BeginResearch(lab);
  game.driver->Wait(1);
  // Ends while the page shows the attack rows. The short guard against taps on rows that have
  // moved must not reach the buttons of this tab.
  labs.EndResearch(lab);
  game.driver->Step(3);
  EXPECT_FALSE(The<engine::ui::Pointers>().WouldIgnoreTap(game.driver->Center("Rows/Row[0]/Line/Buy")));
}

TEST(BattleUpgrades, TabsCountWhatCanBeBoughtAndEachBattleBeginsAnew) {
  PlayedGame game({.player = TestPlayer::Late});
  game.WaitForHome();
  engine::Driver& driver = *game.driver;
  // The second round expects level 17 again, although the first has raised it to 18: what is
  // bought in a battle ends with it.
  for (int battle = 0; battle < 2; ++battle) {
    game.StartBattle(0);
    auto& iron = The<BattleCurrencyManager>();
    // Starting from nothing makes the counters certain: none without iron, then the numbers that
    // 5000 can pay for.
    iron.SetCurrency(CurrencyType::Battle, 0, true);
    EXPECT_FALSE(driver.Sees("AttackTab/Counter"));
    EXPECT_FALSE(driver.Sees("SlotsTab/Counter"));
    iron.AddCurrency(CurrencyType::Battle, 5000);
    EXPECT_EQ(driver.Text("AttackTab/Counter"), "5");
    EXPECT_EQ(driver.Text("SlotsTab/Counter"), "2");
    EXPECT_EQ(driver.Text("Rows/Row[0]/LevelText"), "Lv 17");
    driver.Tap("Rows/Row[0]/Buy");
    EXPECT_EQ(driver.Text("Rows/Row[0]/LevelText"), "Lv 18");

    driver.Tap("SlotsTab/Button");
    EXPECT_EQ(driver.FindAll("Rows/Row").size(), 2u);
    // As on the castle page, the promised value is read first and has to come true after the
    // purchase.
    const std::string promised = driver.Text("Rows/Row[1]/Attack/Gain/Next");
    driver.Tap("Rows/Row[1]/Buy");
    EXPECT_EQ(driver.Text("Rows/Row[1]/Attack/Now"), promised);
    EXPECT_TRUE(driver.Get("Rows/Row[1]/Portrait/Window/Hero").Get<engine::ui::Image>().GetSprite());
    game.CloseBattle();
    game.WaitForHome();
  }
}

TEST(BattleUpgrades, WithoutHeroesThereIsNoTabForThemAndARowExplainsItselfInAPause) {
  PlayedGame game({.player = TestPlayer::PastTutorial});
  game.WaitForHome();
  game.StartBattle(0);
  EXPECT_FALSE(game.driver->Sees("SlotsTab"));
  game.driver->Tap("Rows/Row[0]/Info");
  game.driver->WaitFor("PropertyAlert");
  EXPECT_EQ(The<engine::Clock>().TimeScale(), 0);
  game.driver->Tap("PropertyAlert/Card");
  EXPECT_GT(The<engine::Clock>().TimeScale(), 0);
}

// The castle page stays below the cards, so its rows can still be read while they are open.
struct CardsPage : LateCastlePage {
  CardsPage() { Visit("CardsButton", "Cards"); }
  static CardsState& Cards() { return The<CardsState>(); }
  static std::vector<std::string> Equipped() {
    std::vector<std::string> ids;
    // An empty slot is a null pointer in the state and becomes an empty text here, so the result
    // shows the places as well as the cards.
    for (const CardInfo* card : Cards().EquippedCards()) ids.push_back(card ? card->Id() : "");
    return ids;
  }
  void TapCard(int index) { Tap(engine::Format("Tiles/Tile[{0}]/Face", index)); }
  void TapSlot(int index) { Tap(engine::Format("Slots/Tile[{0}]/Face", index)); }
  // The width of the circle drawn around the castle in the world. It tells whether the scene
  // follows the cards, and not just the texts.
  static float RangeCircle() {
    const Entity castle = Filter<MainCastleTag>(The<Systems::IGameController>().GetWorld()).First();
    return castle.Get<UnitController>().view->SceneObject()->Child("RangeView")->Child("Circle")->Scale().x;
  }
};

TEST_F(CardsPage, ACardTakesTheFirstEmptySlotOrElseTheFirstAndTheCastleShowsIt) {
  const std::string damage = Text("Rows/Row[0]/Line/Texts/Values/CurrentValue");
  const float range = RangeCircle();
  TapCard(0);  // equipped already
  TapCard(2);  // not found yet
  EXPECT_THAT(Equipped(), ElementsAre("sharp_bolts", ""));
  // This fills the empty second slot. The next card finds none empty and pushes sharp_bolts out of
  // the first.
  TapCard(1);
  TapCard(4);
  EXPECT_THAT(Equipped(), ElementsAre("spyglass", "thick_walls"));
  TapSlot(1);
  EXPECT_THAT(Equipped(), ElementsAre("spyglass", ""));
  EXPECT_FALSE(Sees("AddGold"));
  game.driver->Key("Escape");
  game.driver->WaitForNo("Cards");
  // The damage differs because sharp_bolts is gone, and the circle below grows because spyglass is
  // in.
  EXPECT_NE(Text("Rows/Row[0]/Line/Texts/Values/CurrentValue"), damage);
  game.driver->Wait(0.5f);
  EXPECT_GT(RangeCircle(), range);
}

TEST_F(CardsPage, MoneyIsGivenAwayOnlyWhenItOpensInDebugMode) {
  EXPECT_FALSE(Sees("AddGold"));
  game.driver->Key("Escape");
  game.driver->WaitForNo("Cards");
  // The flag is read when the cards open, so they are closed before it is set and opened again
  // after.
  The<MainConfig>().debugMode = true;
  Visit("CardsButton", "Cards");
  const double gold = Held(CurrencyType::Soft);
  Tap("AddGold");
  EXPECT_EQ(Held(CurrencyType::Soft), gold + 500);
}

TEST_F(CardsPage, OnlyTheNextSlotIsSold) {
  const double crystals = Held(CurrencyType::Hard);
  // The fourth place is not for sale while the third is still closed, so this tap changes nothing.
  TapSlot(3);
  EXPECT_EQ(Cards().EquippedCount(), 2);
  TapSlot(2);
  EXPECT_EQ(Cards().EquippedCount(), 3);
  EXPECT_EQ(Held(CurrencyType::Hard), crystals - Cards().EquippedSlotPrice().value);
}

TEST_F(CardsPage, ALongPressShowsTheCardWithoutEquippingIt) {
  // A card that has not been found shows no details, however long it is pressed.
  game.driver->Hold("Tiles/Tile[2]/Face", 1.2f);
  EXPECT_FALSE(Sees("CardDetail"));
  const auto& face = game.driver->Get("Tiles/Tile[4]/Face").Get<UIButton>();
  bool wasGrey = false;
  const auto isOpen = [&] {
    // Looks at the button at each check while the finger is down: it must not turn grey before the
    // details open.
    wasGrey |= !face.IsInteractable();
    return Sees("CardDetail");
  };
  game.driver->Press("Tiles/Tile[4]/Face");
  game.driver->WaitUntil(isOpen, "the card's details");
  // Letting go must not count as a tap, or the card would be equipped. The short tap further down
  // shows that it still can be.
  game.driver->Release();
  EXPECT_FALSE(wasGrey);
  EXPECT_THAT(Equipped(), ElementsAre("sharp_bolts", ""));
  game.driver->Key("Escape");
  TapCard(4);
  EXPECT_THAT(Equipped(), ElementsAre("sharp_bolts", "spyglass"));
}

TEST_F(CardsPage, AcceptingDoesOnlyWhatWasAskedLast) {
  const double gold = Held(CurrencyType::Soft), crystals = Held(CurrencyType::Hard);
  // Opened and closed without accepting. If that request were still waiting, Accept would also buy
  // a card and take crystals.
  Tap("BuyCard");
  Tap("CardDetail/Panel/Close");
  Tap("Tiles/Tile[1]/LevelUp");
  // The second tap falls on the card below the closed panel and must not equip it.
  game.driver->TapTwice("Accept");  // a card lies there
  EXPECT_THAT(Equipped(), ElementsAre("sharp_bolts", ""));
  EXPECT_EQ(Cards().GetCard("thick_walls")->Level(), 2);
  EXPECT_EQ(Held(CurrencyType::Soft), gold - 300);
  EXPECT_EQ(Held(CurrencyType::Hard), crystals);

  // One crystal is too little for a card, so the offer of more money comes instead of the card's
  // details.
  Hold(CurrencyType::Hard, 1);
  Tap("BuyCard");
  EXPECT_FALSE(Sees("CardDetail"));
  game.driver->WaitFor("ExtraMoney/Panel");
}

TEST_F(CardsPage, ABoughtCardIsOneThatIsNotFull) {
  // Fills the collection except for one card, so that the random choice can only fall on hawk_eye.
  for (CardInfo& card : Cards().CardsCollection()) {
    while (card.Id() != "hawk_eye" && !card.IsFull()) card.AddMany(1);
  }
  Tap("BuyCard");
  Tap("Accept");
  // Bought on until it is full as well; a purchase that fails ends the test instead of looping
  // forever. With nothing left to find, the button opens no details.
  CardInfo& last = *Cards().GetCard("hawk_eye");
  EXPECT_EQ(last.Level(), 1);
  while (!last.IsFull()) ASSERT_TRUE(The<CardsManager>().BuyRandomCard());
  Tap("BuyCard");
  EXPECT_FALSE(Sees("CardDetail"));
}

}  // namespace
}  // namespace app
