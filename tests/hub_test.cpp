/*
 * Plays the home page and what can be reached from it: the choice of location, chests, news,
 * bonuses, the keys box, the mine and its skins. Most tests write the player's progress straight
 * into the game's state, enter the home page again so that it takes this up, and then tap, swipe
 * or wait. Where OpenHome is left out after a change, the open page often has to notice it by
 * itself. Locations count from 0: Green Valley, Amber Dunes, Frost Pass, Miller's Orchard. The
 * last test needs no game and asks the battle button's model directly.
 */
#include <gmock/gmock.h>

#include "app/testing/played_game.h"
#include "clans/testing/clan_driver.h"
#include "engine/data/translations.h"
#include "engine/net/answers.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/core/feature_storage.h"
#include "framework/core/tqgc.h"
#include "framework/meta/events/events_feature.h"
#include "framework/router/router_config.h"
#include "game/api/routes.h"
#include "game/battle/flow/lifecycle/battle_manager.h"
#include "game/core/configs/hub_config.h"
#include "game/core/configs/main_config.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/gold_bonus/gold_bonus_manager.h"
#include "game/meta/hell_mode/hell_mode_state.h"
#include "game/meta/heroes/heroes_manager.h"
#include "game/meta/mine/mine_manager.h"
#include "game/meta/rewards/rewards_manager.h"
#include "game/meta/rewards/take_result.h"
#include "game/meta/shop/shop_state.h"
#include "game/meta/skins/unit_skin_manager.h"
#include "game/meta/slots/slot_manager.h"
#include "game/meta/upgrades/meta_upgrade_manager.h"
#include "game/meta/versus/clans_versus_state.h"
#include "game/ui/hub/home/home_page.h"
#include "game/ui/kit/purchases/buying.h"
#include "game/ui/kit/skins/skin_view_model.h"

namespace Tovaru::Game {
namespace {

using namespace Managers::Router;
using enum CurrencyType;
using testing::ElementsAre;

class HubTest : public testing::Test {
 protected:
  HubTest() {
    game.WaitForHome();
    driver.Wait(1.2f);
  }

  static StorylineState& Story() { return The<ActivitiesState>().Storyline(); }
  static MetaCurrencyManager& Money() { return The<MetaCurrencyManager>(); }
  static IRouter& Router() { return The<IRouter>(); }
  // Called also when the home page is already open, after a test has changed the state: the page
  // is entered anew, and its chests, news and offers are looked at again.
  void OpenHome() {
    Router().GoTo(RoutKeys::Hub::hubBattlePage, {}, true);
    driver.WaitUntil([] { return !Router().IsOrderLoading(); }, "the home page");
  }
  void OpenMine() {
    driver.Tap("Home/Page/Mine");
    driver.WaitFor("Mining");
    driver.Wait(1);
  }
  // The list is scrolled first, since a tap needs the skin on the screen. The alert is left open
  // for the test to use.
  void OpenSkin(const std::string& id) {
    driver.ScrollTo(id + "/Frame");
    driver.Tap(id + "/Frame");
    driver.WaitFor("SkinAlert");
  }
  // The ribbon's text is searched for a location's name and not compared as a whole.
  std::string Place() const { return driver.Text("Location/Ribbon"); }
  // A negative distance moves the finger to the left and turns to the next location, a positive
  // one to the previous. 100 is too short to turn the page, 200 is enough.
  void Swipe(float by) { driver.Drag(engine::Vec2{360, 500}, engine::Vec2{360 + by, 500}); }

  // Declared before driver, which refers into it.
  app::PlayedGame game{{.player = TestPlayer::PastTutorial}};
  engine::Driver& driver = *game.driver;
};

using GameCore::Features::Events::EventsFeature;

// A war on the calendar, which also has two prizes waiting. Its type is one that nobody else handles.
struct FakeEvents final : IHomeVersus, GameCore::Features::Events::IEventRouteHandler {
  explicit FakeEvents(engine::Driver& driver) {
    // The answer must be in place before the calendar is loaded below. The event began long ago
    // and ends far ahead, so it is running. Of the three past ones, two say that their reward was
    // not taken, and the empty entry must not count as a prize.
    The<engine::Answers>().Replace("events/get", engine::Answers::Text(R"({"response": {
        "current_event": [{"event_type": 1, "start_date": 1, "end_date": 9000000000}],
        "history": [{"got_reward": false, "end_date": 1}, {"got_reward": false, "end_date": 2}, {}]}})"));
    const auto loading = calendar.GetMainInfo();
    driver.WaitUntil([&] { return loading.IsDone(); }, "the calendar");
    calendar.RegisterRouteHandler(this);
  }
  ~FakeEvents() override { calendar.UnregisterRouteHandler(this); }
  std::optional<Versus> VersusData() const override { return versus; }
  void ReloadVersus() override {}
  int32_t EventTypeId() const override { return 1; }
  bool IsRouteAvailable() const override { return true; }
  void OpenEvent(const GameCore::Features::Events::EventsItemData&) override {
    // Counted before the throw, so that attempts that fail are seen as well.
    ++opened;
    if (isBroken) throw std::runtime_error("no map");
  }

  EventsFeature& calendar = The<EventsFeature>();
  bool isBroken = false;
  std::optional<Versus> versus = Versus{.energy = 1, .isRunning = true};
  int32_t opened = 0;
  // Declared last and therefore destroyed first, before the versus that VersusData hands out.
  engine::Subscription offered = DI::Offer<IHomeVersus>(this);
};

TEST_F(HubTest, WaitingChestsHoldTheSelectorUntilOneTapTakesThemAll) {
  // Passing location 1 leaves the chests of 0 and 1 waiting, which makes the counter read 2.
  Story().SetPassedLocation(1, true);
  OpenHome();
  EXPECT_THAT(Place(), testing::HasSubstr("Amber Dunes"));
  EXPECT_FALSE(driver.Find("Home/Page/Battle"));
  EXPECT_TRUE(driver.Find("LeftButton/Locked") && driver.Find("RightButton/Locked"));
  EXPECT_EQ(driver.Text("ChestCounter"), "2");
  // Long enough to turn the page, but the locked selector must not move.
  Swipe(-200);
  EXPECT_THAT(Place(), testing::HasSubstr("Amber Dunes"));

  const double gold = Money().GetCurrency(Soft);
  driver.Tap("TakeReward");
  EXPECT_TRUE(Story().GetLocation(0)->RewardReceived() && Story().GetLocation(1)->RewardReceived());
  EXPECT_GT(Money().GetCurrency(Soft), gold);
  EXPECT_THAT(Place(), testing::HasSubstr("Amber Dunes"))
      << "it can still be seen below the chest that opens";
  driver.WaitFor("ChestRewards");
  // Only when the chest screen is left does the selector go on to the next location.
  Router().GoBack();
  EXPECT_THAT(Place(), testing::HasSubstr("Frost Pass"));
  EXPECT_FALSE(driver.Find("TakeReward"));
}

TEST_F(HubTest, AChestThatCannotBeGivenKeepsWaiting) {
  game.AllowError("The chest of a location cannot be given");
  Story().SetPassedLocation(0, true);
  OpenHome();
  RewardsManager& rewards = The<RewardsManager>();
  // Offering the manager and ending the offer at once takes it out of the container, so the chest
  // cannot be given. The reference was fetched before, because the manager has to be put back for
  // the rest of the game.
  DI::Offer<RewardsManager>(&rewards).End();
  driver.Tap("TakeReward");
  // The chest may be marked as received only when its contents were given, or the player would
  // lose them.
  EXPECT_FALSE(Story().GetLocation(0)->RewardReceived());
  DI::Add<RewardsManager>(&rewards);
}

TEST_F(HubTest, ArrowsAndSwipesStayAmongTheOpenLocationsAndTheShownOneIsFought) {
  Story().SetPassedLocation(0, true);
  // The chest has to count as taken, or it would hold the selector.
  Story().GetLocation(0)->SetRewardState(true);
  OpenHome();
  // The start is Amber Dunes, the last open location, so the first swipe has nowhere to go. 100 is
  // too short, 200 turns back to Green Valley, the next 200 meets the beginning, and -200 returns.
  const std::pair<float, const char*> swipes[] = {{-200, "Amber Dunes"},
                                                  {100, "Amber Dunes"},
                                                  {200, "Green Valley"},
                                                  {200, "Green Valley"},
                                                  {-200, "Amber Dunes"}};
  for (const auto& [by, place] : swipes) {
    Swipe(by);
    driver.Step();
    EXPECT_THAT(Place(), testing::HasSubstr(place)) << by;
  }
  // Turns to location 0 while 1 is the furthest open one: the battle must take the location shown,
  // not the latest.
  driver.Tap("LeftButton");
  driver.Tap("Home/Page/Battle");
  game.WaitForBattle();
  EXPECT_EQ(The<BattleState>().Info()->CurrentLocation(), 0);
}

TEST_F(HubTest, TheLocationThatThePlayerTurnsToStaysWhenGoldHasLanded) {
  Story().SetPassedLocation(0, true);
  Story().GetLocation(0)->SetRewardState(true);
  OpenHome();
  // The gold lands while the player is already looking elsewhere. The four seconds give it time,
  // and what the page then refreshes must not carry him back to Amber Dunes.
  Money().AddCurrency(Soft, 500);
  driver.Tap("LeftButton");
  driver.Wait(4);
  EXPECT_THAT(Place(), testing::HasSubstr("Green Valley"));
}

TEST_F(HubTest, ItAlsoStaysWhenALentHeroLeavesMeanwhile) {
  Story().SetPassedLocation(0, true);
  Story().GetLocation(0)->SetRewardState(true);
  // Ten seconds leave room to open the page and turn to the left before the loan ends. Its end
  // changes the army, and the location shown must outlast that too.
  The<ShopState>().TemporaryHeroes().AddHero({"paladin", 1, 10, TypeOfCrystalsCoefficient::FreeShopItem, 1});
  The<SlotManager>().SelectHero("paladin");
  OpenHome();
  driver.Wait(2);
  driver.Tap("LeftButton");
  driver.WaitUntil([] { return !The<HeroesManager>().HeroIsSelect("paladin"); }, "the end of the loan");
  driver.Wait(3);
  EXPECT_THAT(Place(), testing::HasSubstr("Green Valley"));
}

TEST_F(HubTest, ItFollowsAPromoCodeThatMovesThePlayerOn) {
  // The chests are marked as taken first, so that none holds the selector when the player is moved
  // on. The home page is not opened again: it has to follow by itself.
  for (const int32_t place : {0, 1, 2}) Story().GetLocation(place)->SetRewardState(true);
  Story().SetPassedLocation(2, true);
  driver.Wait(2);
  EXPECT_THAT(Place(), testing::HasSubstr("Miller's Orchard"));
}

TEST_F(HubTest, NoBattleBeginsOnTheWayToAnotherPage) {
  engine::ui::Button& fight = *driver.Get("Home/Page/Battle").FindBelow<engine::ui::Button>();
  Router().GoTo(RoutKeys::Hub::hubCastlePage);
  // Clicked directly and while the other page is still loading, as a finger might that was a
  // moment too late. Afterwards the way back must still lead to a working battle button.
  fight.Click();
  EXPECT_FALSE(The<BattleManager>().IsBattle());
  driver.WaitUntil([] { return !Router().IsOrderLoading(); }, "the castle");
  driver.Tap("TabBar/Tabs/BattleTab");
  driver.WaitFor("Home/Page/Battle");
}

TEST_F(HubTest, HardModeIsFoughtOnItsOwnLocations) {
  Story().SetPassedLocation(2, true);
  Story().SetShowHardModeState(true);
  Story().SetActiveState(true);
  // Otherwise the introduction to this mode would open over the home page.
  The<HellModeState>().SetFirstInfoAlertShowed(true);
  OpenHome();
  EXPECT_TRUE(driver.Sees("HardInfo"));
  driver.Tap("Home/Page/Battle");
  game.WaitForBattle();
  EXPECT_EQ(The<BattleManager>().CurrentBattleType(), BattleType::HardMode);
}

TEST_F(HubTest, ItsButtonsWorkOnceAfterAChangeOfLanguage) {
  The<engine::Translations>().SetLanguage("ru");
  driver.WaitForText("Зелёная долина");
  driver.Wait(1.2f);
  int32_t openings = 0;
  // Counted from just before the tap. If the change of language had connected the button a second
  // time, one tap would open the mine twice.
  const auto counting = Router().OnStartLoadRout().Subscribe([&](const RoutData&) { ++openings; });
  OpenMine();
  EXPECT_EQ(openings, 1);
}

TEST_F(HubTest, AnEntryQueueThatFailsLeavesTheBackKeyAndTheNextQueueAlive) {
  game.AllowError("no map");
  FakeEvents events(driver);
  events.isBroken = true;
  // The handler throws in both rounds. A count of 2 after the second shows that the first failure
  // did not stop the queue for good, and the back key then shows that input is not left blocked.
  for (const int32_t times : {1, 2}) {
    The<ClansVersusState>().SetShowMapState(true);
    OpenHome();
    driver.Wait(0.5f);
    EXPECT_EQ(events.opened, times);
  }
  driver.Key("Escape");
  driver.WaitForText("LEAVING ALREADY?");
}

TEST_F(HubTest, NewsWaitWhenTheTutorialBlocksThemOrABattleHasStarted) {
  FakeEvents events(driver);
  auto& home = driver.Get("Home").Get<BattlePageCanvas>();
  The<ClansVersusState>().SetShowMapState(true);
  // Set before the page is entered, because that is when the news would come.
  home.SetStartEvent(TutorialTriggerKey::Block);
  OpenHome();
  driver.Wait(0.5f);
  EXPECT_EQ(events.opened, 0);

  home.Reset();
  OpenHome();
  // Starts right after the page was entered, before the news had their turn. They are not lost:
  // the map is still due and opens after the battle.
  The<BattleManager>().StartBattle(0);
  game.WaitForBattle();
  EXPECT_EQ(events.opened, 0);
  game.CloseBattle();
  driver.WaitUntil([&] { return events.opened == 1; }, "the map");
}

TEST_F(HubTest, HisChestComesFirstAndThenOneScreenWithEachVisit) {
  const auto& alerts = The<GameCore::Features::Alerts::AlertsFeature>();
  Story().SetPassedLocation(3, true);
  The<HellModeState>().SetFirstInfoAlertShowed(false);
  OpenHome();
  driver.Wait(1);
  // The chest of the passed locations is still waiting, so nothing else may come up. The back key
  // must work meanwhile: it opens the question about leaving, and a second press closes it.
  EXPECT_FALSE(driver.Find("HardModeInfo") || alerts.IsHasAnyAlert());
  driver.Key("Escape");
  driver.WaitForText("LEAVING ALREADY?");
  driver.Key("Escape");
  driver.Tap("TakeReward");
  driver.WaitFor("ChestRewards");
  Router().GoBack();
  driver.WaitFor("HardModeInfo");
  Router().GoBack();
  // One screen has been shown on this visit, so the next has to wait until the home page is
  // entered again.
  driver.Wait(1);
  EXPECT_FALSE(alerts.IsHasAnyAlert());
  OpenHome();
  driver.WaitUntil([&] { return alerts.IsHasAnyAlert(); }, "what is said of hell");
}

TEST_F(HubTest, TheEventsButtonCountsWhatCanBeTakenOrPlayed) {
  FakeEvents events(driver);
  OpenHome();
  EXPECT_FALSE(driver.Find("Events/Counter")) << "it is locked";
  Story().SetPassedLocation(0, true);
  Clans::ClanDriver(driver).Join();
  driver.Wait(0.1f);
  // Two prizes and one energy make 3. Without the energy 2 remain, and without a versus the
  // counter goes, prizes or not. These fields announce no change, so the button has to look again
  // by itself.
  EXPECT_EQ(driver.Text("Events/Counter"), "3");
  events.versus->energy = 0;
  driver.Wait(0.1f);
  EXPECT_EQ(driver.Text("Events/Counter"), "2");
  events.versus.reset();
  driver.Wait(0.1f);
  EXPECT_FALSE(driver.Find("Events/Counter"));
}

TEST_F(HubTest, TheGoldBonusShowsDaysAndHoursAndGoesWhenItIsOver) {
  const std::pair<double, const char*> cases[] = {{3 * app::kDay + 2 * app::kHour, "3 d 2 h"},
                                                  {23 * app::kHour, "23:00:00"}};
  for (const auto& [seconds, text] : cases) {
    // The time runs on while the page opens. The extra 0.9 seconds keep the whole seconds from
    // dropping below the expected text: 23 hours must not read 22:59:59.
    The<GoldBonusState>().time = seconds + 0.9;
    OpenHome();
    EXPECT_EQ(driver.Text("GoldBonus/Plate"), text);
  }
  The<GoldBonusState>().time = 1;
  driver.WaitForNo("Right/GoldBonus", 4);
}

TEST_F(HubTest, AFullKeysStorageWithoutTimeLeftStartsNoCountdown) {
  KeysStorageInfo& storage = The<ShopState>().KeysStorage();
  // With room for 0 keys the page has to show Unlimited instead of a countdown. The config is
  // handed out as const, hence the cast.
  const_cast<KeysStorageConfig&>(storage.Config()).maxKeys = 0;
  storage.SetFullAlertState(true);
  OpenHome();
  EXPECT_TRUE(driver.Sees("KeysStorage/Unlimited"));
}

TEST_F(HubTest, TheKeysBoxShowsItsShareOnceAfterABattle) {
  game.StartBattle(0);
  The<BattleState>().Info()->RewardInfo().AddReward(Keys, 4);
  game.CloseBattle();
  driver.WaitFor("KeysBox/Content");
  driver.Wait(1.6f);
  // The box gets only its share of the keys, so the expected number is read from the state and not
  // worked out from the 4.
  EXPECT_EQ(driver.Text("KeysBox/Content/Progress"),
            engine::Format("{0}/10", The<ShopState>().KeysBox().Count()));
  driver.Wait(2);
  // Asks for the same animation once more by hand. The share has been shown already, so nothing
  // may appear.
  driver.Get("KeysBox").Get<KeysBoxContainer>().PlayAddKeysBoxAsync().Forget();
  driver.Wait(1);
  EXPECT_FALSE(driver.Sees("KeysBox/Content"));

  game.StartBattle(0);
  game.CloseBattle();
  Money().AddCurrency(Keys, 3);
  driver.Wait(1.5f);
  EXPECT_FALSE(driver.Sees("KeysBox/Content")) << "The battle had no keys, and these are not for the box";

  // Ten keys fill the box. The next battle does bring keys, but with no room for them there is
  // nothing to show.
  The<ShopState>().KeysBox().Add(10);
  The<ShopState>().KeysBox().SetFullAlertState(true);
  game.StartBattle(0);
  The<BattleState>().Info()->RewardInfo().AddReward(Keys, 4);
  game.CloseBattle();
  driver.Wait(1.5f);
  EXPECT_FALSE(driver.Sees("KeysBox/Content")) << "It was full before";
}

TEST_F(HubTest, ABoxThatIsBoughtOnComingHomeIsSeenEmptying) {
  Money().ReplaceCurrency(Hard, 100);
  The<ShopState>().KeysBox().Add(10);
  OpenHome();
  driver.Tap("Offer/Answers/Price");
  driver.WaitFor("KeysBox/Content");
  // The box is paid for, but it must first be seen full and only then run down to 0/10.
  EXPECT_TRUE(driver.Find("KeysBox/Content/Full"));
  driver.Wait(1.7f);
  EXPECT_EQ(driver.Text("KeysBox/Content/Progress"), "0/10");
}

TEST_F(HubTest, ARatingIsAskedForOnceAfterAWonBattleOnly) {
  RateModel rate;
  for (const BattleResult result : {BattleResult::Win, BattleResult::Defeat}) {
    Story().SetPassedLocation(0, true);
    game.StartBattle(0);
    // In the second round this also shows that the win before has left no question behind.
    // TryOpenRate uses up the one chance, whether or not there was any.
    EXPECT_FALSE(rate.IsAvailableOpenRate());
    The<BattleState>().Info()->SetBattleResult(result);
    game.CloseBattle();
    EXPECT_EQ(rate.IsAvailableOpenRate(), result == BattleResult::Win);
    rate.TryOpenRate();
    EXPECT_FALSE(rate.IsAvailableOpenRate());
  }
}

TEST_F(HubTest, TheMinePaysDoubleOnceAlsoAtItsSecondOpening) {
  // The mine is opened, left and opened again before anything is taken. If the first visit left
  // something connected, the tap on Take would pay more than twice the amount held.
  OpenMine();
  driver.Key("Escape");
  driver.WaitFor("Home/Page/Mine");
  driver.Wait(1);
  OpenMine();
  auto& mine = The<MineManager>();
  // Adding the whole capacity fills the mine whatever was in it. The amount held is read before
  // the tap, because taking it resets the mine to 0.
  mine.AddGold(mine.SoftCurrentMaxCapacity());
  EXPECT_TRUE(driver.Find("Shaft/Gold/CompleteState"));
  const double gold = Money().GetCurrency(Soft), held = mine.SoftCurrent();
  driver.Tap("Shaft/Take");
  EXPECT_NEAR(Money().GetCurrency(Soft), gold + 2 * held, 0.5);
  EXPECT_THAT(driver.Text("Shaft/Gold/Amount"), testing::StartsWith("0/"));
}

TEST_F(HubTest, TheMineSaysWhatItMakesAlsoWhenABonusEndsMeanwhile) {
  // Six seconds outlast the opening of the mine, so the raised rate is read first. The wait of 10
  // then runs past the end of the bonus with the page still open.
  The<GoldBonusState>().time = 6;
  driver.Wait(0.5f);
  OpenMine();
  const std::string raised = driver.Text("Shaft/Rate");
  driver.Wait(10);
  EXPECT_NE(driver.Text("Shaft/Rate"), raised);
}

TEST_F(HubTest, WhatReturnsWithTimeDoesSoAlsoInTheBackground) {
  const auto& mine = The<MineManager>();
  auto& hell = The<HellModeState>();
  The<MineManager>().TakeReward(false);
  // Spends until SpendEnergy refuses. Mine and energy both start from empty, so what is there
  // after a day away came back in that time.
  while (hell.SpendEnergy()) {
  }
  game.BeAway(app::kDay);
  EXPECT_EQ(mine.SoftCurrent(), mine.SoftCurrentMaxCapacity());
  EXPECT_EQ(hell.EnergyCount(), The<HellModeConfig>().maxEnergy);
}

TEST_F(HubTest, ASkinIsChargedOnceAndThenOfferedToBePutOn) {
  Money().ReplaceCurrency(Soft, 12'000);
  OpenMine();
  OpenSkin("gold");
  driver.Tap("SkinAlert/Panel/Close");
  driver.WaitForNo("SkinAlert");
  // Opened for the second time, to show that the earlier visit does not lead to a second charge:
  // 12,000 - 5,000 leaves 7,000.
  OpenSkin("gold");
  driver.TapTwice("Answers/Price");  // the second tap does not put it on
  EXPECT_EQ(Money().GetCurrency(Soft), 7'000);
  EXPECT_EQ(driver.Text("Mining/Page/TopBar/Currencies"), "7K");
  EXPECT_FALSE(driver.Find("Answers/Price"));
  EXPECT_TRUE(driver.Find("gold/Use"));
  // Buying does not put the skin on. That takes the separate tap on Select.
  EXPECT_FALSE(The<UnitSkinManager>().Invoker().IsSelected("gold"));
  driver.Tap("Answers/Select");
  driver.WaitForNo("SkinAlert");
  EXPECT_TRUE(The<UnitSkinManager>().Invoker().IsSelected("gold"));
  EXPECT_EQ(driver.Text("WornBonus/ValueText"), "+20%");

  driver.Wait(0.5f);
  driver.ScrollTo("default/Use");
  driver.TapTwice("default/Use");  // while the row moves below the finger
  EXPECT_TRUE(driver.Find("gold/Use") && driver.Find("default/Worn"));
  // The default skin brings no bonus, so the line for it goes.
  EXPECT_FALSE(driver.Find("WornBonus"));
}

TEST_F(HubTest, AFingerOnAFreeSkinDoesNotBuyTheOneThatComesBelowIt) {
  Money().ReplaceCurrency(Hard, 1'000);
  OpenMine();
  OpenSkin("forest");
  driver.Press("Answers/Price");
  // Another skin's alert opens between press and release. The finger went down on the free forest
  // skin, so lifting it over the crystal one must buy nothing. Only the full tap afterwards pays,
  // 1,000 - 400 = 600.
  std::make_shared<CastleSkinItemViewModel>("crystal")->OpenAlert();
  driver.Wait(1);
  driver.Release();
  EXPECT_EQ(Money().GetCurrency(Hard), 1'000);
  driver.Tap("Answers/Price");
  EXPECT_EQ(Money().GetCurrency(Hard), 600);
}

TEST_F(HubTest, ASkinIsOfferedAsSoonAsItCanBeHadAndNotOnceItIs) {
  Money().ReplaceCurrency(Soft, 0);
  OpenMine();
  OpenSkin("ember");
  EXPECT_FALSE(driver.Find("Answers/Price") || driver.Find("ember/Buy"));
  auto& upgrades = The<MetaUpgradeManager>();
  // Ends when the group is open or when no further upgrade is possible, so it cannot run for ever.
  while (!upgrades.IsOpenGroup("attack", "alchemy") && upgrades.UpgradeCategory("attack", true)) {
  }
  // The alert stays open the whole time and has to offer the skin by itself once its condition is
  // met.
  driver.Wait(1.1f);
  EXPECT_TRUE(driver.Find("Answers/Price") && driver.Find("ember/Buy"));
  EXPECT_EQ(driver.Get("Answers/Price").Get<engine::ui::Image>().GetSprite(),
            The<engine::Assets<engine::Sprite>>().LoadNow("button_grey"))
      << "he cannot pay for it";
  // Obtained without the button: the open alert must still change from the price to Select.
  The<UnitSkinManager>().TryPay("ember");
  EXPECT_TRUE(driver.Find("Answers/Select") && !driver.Find("Answers/Price"));
}

TEST_F(HubTest, AWayThatFailsGivesTheInputBack) {
  game.AllowError("cannot be opened");
  game.AllowError("did not open");
  game.AllowError("nowhere");
  // Points both routes at an asset that does not exist, so that opening either one fails.
  for (const RoutKey& rout : {RoutKeys::Hub::mining, RoutKeys::Alerts::extraMoneyAlert})
    const_cast<RoutData*>(The<RouterConfig>().GetRout(rout))->asset = "nowhere";
  driver.Tap("Home/Page/Mine");
  driver.Wait(1);
  // This tap works only if the failed way to the mine has given the input back.
  driver.Tap("Home/Page/SettingsButton");
  driver.WaitFor("Settings");
  const auto visit = ShowExtraMoneyAlert({Hard, 1e6});
  // The caller must be told that the visit is over even though the alert never opened, and the
  // settings below must take taps again.
  driver.WaitUntil([&] { return visit.IsDone(); }, "the way back");
  driver.Wait(1);
  driver.Tap("MusicSwitch");
}

TEST_F(HubTest, MissingMoneyThatIsLeftForAnotherPageBringsBackWhatItHid) {
  driver.Tap("Home/Page/SettingsButton");
  driver.WaitFor("Settings");
  const auto visit = ShowExtraMoneyAlert({Hard, 1e6});
  driver.WaitFor("ExtraMoney/Panel");
  EXPECT_FALSE(driver.Sees("Settings"));
  // The alert is left by going elsewhere and not by its own button. The settings it had hidden
  // must come back, and the waiting caller must be released.
  OpenHome();
  driver.WaitFor("Settings");
  EXPECT_TRUE(visit.IsDone());
}

TEST_F(HubTest, ALockedSkinSaysWhyAndIsNotSold) {
  OpenMine();
  OpenSkin("frost");
  EXPECT_TRUE(driver.SeesText("Complete location 3."));
  EXPECT_FALSE(driver.Find("Answers/Price") || driver.Find("Answers/Select"));
}

TEST_F(HubTest, TheChestsOfABattleAreShownTogetherAndOnce) {
  game.StartBattle(0);
  for (const double gold : {50, 70}) {
    The<BattleState>().Info()->RewardInfo().AddChestReward(
        std::make_shared<ChestTakeResult>(ChestTakeResult{"-1", {{RewardType::Currency, Soft, gold}}}));
  }
  std::vector<std::vector<RewardChestData>> shown;
  // Watches from before the battle closes, so no chest screen is missed. There may be no current
  // screen, hence the check, and the rewards are read while their screen is the current one.
  const auto watching = Router().CurrentRout().Subscribe([&](const RoutRef& screen) {
    if (screen && screen->Data()->identifier == RoutKeys::Hub::chestRewards.Text())
      shown.push_back(Router().GetRoutArgData(RoutArgKeys::Hub::ChestRewards::rewards));
  });
  game.CloseBattle();
  OpenHome();
  // One showing with one entry: 50 + 70 = 120. Entering the home page again must not bring the
  // chests a second time.
  EXPECT_THAT(shown, ElementsAre(ElementsAre(RewardChestData(RewardType::Currency, Soft, 120))));
}

TEST(BattleButtonModelTest, KeysAndPointsComeOnlyFromTheLastLocationAndTheNext) {
  LocationData data{.rewardFactor = 1};
  data.waves = {{.rewards = {std::make_shared<BattlePassExperienceReward>(30, TypeOfBattlePass::Base)}},
                {.saveRewards = {std::make_shared<CurrencyReward>(Hard, 0.02),
                                 std::make_shared<CurrencyReward>(Soft2, 0.01)}}};
  const std::vector<LocationInfo> locations(7, LocationInfo(data));
  BattleButtonViewModel::Income income{.bonusFactor = [](int32_t) { return 0.256f; }, .maxKeys = 10};
  const BattleButtonViewModel model(locations, 4, income);
  // With 4 as the last location reached, only 4 and 5 offer keys and points. -3 and 9 lie outside
  // the seven locations and must still get an answer, the same as any location that is not near.
  for (const int32_t index : {-3, 3, 4, 5, 6, 9}) {
    const bool isNear = index == 4 || index == 5;
    EXPECT_EQ(model.GetAvailableCurrencyTypes(index),
              (isNear ? std::vector{Soft, Hard, Keys} : std::vector{Soft, Hard}));
    EXPECT_EQ(model.GetRewardsExcludeCurrency(index).size(), size_t(isNear)) << index;
  }
  // The base factor 1 is raised by the bonus of 0.256 to 1.256 and shown with two decimals.
  EXPECT_EQ(model.GetRewardFactor(0), "1.26");
  // Without room for keys they are not promised, even at a near location.
  income.maxKeys = 0;
  EXPECT_THAT(BattleButtonViewModel(locations, 4, income).GetAvailableCurrencyTypes(5),
              ElementsAre(Soft, Hard));

  std::vector<LocationInfo> beaten(1, LocationInfo(data));
  // With this wave passed, its one-time crystals are no longer on offer and only gold remains.
  beaten[0].SetLastPassedWave(1, false);
  EXPECT_THAT(BattleButtonViewModel(beaten, 4, income).GetAvailableCurrencyTypes(0), ElementsAre(Soft))
      << "the crystals have been paid";
}

}  // namespace
}  // namespace Tovaru::Game
