// The war between clans, played by taps.
#include <gmock/gmock.h>

#include "app/testing/other_games.h"
#include "app/testing/running_offers.h"
#include "app/testing/versus_war.h"
#include "clans/core/badges/player_badges.h"
#include "clans/events_ui/map/map_point.h"
#include "engine/data/preferences.h"
#include "engine/net/answers.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/localization/localization_feature.h"
#include "framework/meta_ui/drops/drop_system.h"
#include "framework/router/router.h"
#include "framework/save/save_feature.h"
#include "game/api/routes.h"
#include "game/api/sound.h"
#include "game/battle/flow/lifecycle/battle_controller.h"
#include "game/battle/flow/lifecycle/battle_manager.h"
#include "game/battle/flow/records/battle_state.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/skins/skin_sources.h"
#include "game/meta/skins/unit_skin_manager.h"
#include "game/meta/versus/clans_versus_manager.h"
#include "game/ui/hub/versus/notify.h"
#include "services/clans/seed.h"

namespace Tovaru::Game {
namespace {

using app::TheWar;

// Each test starts with a late player at home who has joined a seeded clan while a war is on.
// Tests reach the war in two ways: by taps through the driver, and by calls that act on the server
// directly, such as FightOnTheServer(game, 3, 3), which fights at point 3 for 3 stars. BeAway
// moves time on, and Answers holds, replaces or restores what the server says. beforeStart runs
// ahead of the first start, for what has to be set by then.
struct VersusTest : testing::Test {
  explicit VersusTest(std::function<void()> beforeStart = {})
      : game({.player = TestPlayer::Late, .beforeStart = std::move(beforeStart)}) {
    game.WaitForHome();
    clans.emplace(Driver());
    // Keeps the other players from changing the counts that the tests compare.
    clans->KeepSeededPlayersStill();
    clans->Join();
    The<engine::Preferences>().SetInt("mention_showed", 1);
    Clans::Core()->IntroduceClans();
  }
  engine::Driver& Driver() { return *game.driver; }
  static ClansVersusManager& Manager() { return The<ClansVersusManager>(); }
  static double Crystals() { return The<MetaCurrencyManager>().GetCurrency(CurrencyType::Hard); }
  engine::Color RibbonOf(const std::string& point) {
    return Driver().Get(point + "/Foot/Ribbon").Get<engine::ui::Image>().GetColor();
  }
  static engine::Color Locked() { return TheWar().EventViewConfig().defaultRibbon.mainColor; }
  void OpenMap() {
    // Without the mark the map opens behind its tutorial, as in TheWholeRoad, and taps on the
    // points would not reach them.
    TheWar().MarkShowed();
    TheWar().OpenMap();
    Driver().Wait(0.5f);
  }
  void TakeTheCards() {
    Driver().WaitFor("ChestRewards");
    // He taps at one spot until the cross is seen, for 80 taps or about 16 s at most.
    for (int i = 0; i < 80 && !Driver().Sees("ChestRewards/Close"); ++i) {
      Driver().TapAt({360, 100});
      Driver().Wait(0.2f);
    }
    Driver().Tap("ChestRewards/Close");
    Driver().WaitForNo("ChestRewards");
  }

  // The game is declared first, because the clan driver is built on its driver and has to go
  // before it.
  app::PlayedGame game;
  std::optional<Clans::ClanDriver> clans;
};

TEST_F(VersusTest, TheWholeRoad) {
  engine::Driver& driver = Driver();
  driver.Tap("ClansTab");
  driver.WaitFor("Versus/Card/Running");
  // The cards in the head give way to the war's card while one runs; after the prize it is the
  // other way round.
  EXPECT_FALSE(driver.Find("Head/Cards"));
  EXPECT_EQ(driver.Text("Running/Energy/Text"), "5/5");
  driver.Tap("Versus/Card");
  driver.Tap("VersusTutorial/Panel/Foot/Ok");
  driver.Tap("Point1");
  EXPECT_EQ(driver.Text("Head/Name"), "1. Goblin Camp");
  EXPECT_EQ(driver.Text("Head/Win/Text"), "+4");
  driver.Tap("Actions/Attack");
  // StartBattle is polled as a question: it turns true once the server has granted the battle.
  driver.WaitUntil([] { return Manager().StartBattle(); }, "the battle");
  EXPECT_FALSE(driver.Find("VersusMap"));
  ASSERT_EQ(game.PlayBattle().Result().Get(), BattleResult::Win);
  game.CloseBattle();

  driver.WaitFor("VersusMap");
  // Items in the drop system and the cleared flag together tell that the stars are flying and not
  // merely due.
  driver.WaitUntil(
      [] {
        return GameCore::Features::Drops::FindDropSystem()->AmountItems() > 0 &&
               !TheWar().State().Info->NeedToShowStars;
      },
      "the stars");
  EXPECT_TRUE(driver.Get("Point1/Foot/Win").Get<engine::ParticleEmitter>().IsPlaying());
  driver.Wait(1);
  // The point just won is locked for a while, the next one is not.
  EXPECT_EQ(RibbonOf("Point1"), Locked());
  EXPECT_NE(RibbonOf("Point2"), Locked());
  // The win brings the 4 stars that were promised, and the bonus makes 5 more.
  EXPECT_EQ(driver.Get("Clans/First/Own").Parent()->Child("Stars/Text")->Get<engine::ui::Label>().Text(), "9")
      << "4 and the bonus";
  driver.Tap("Point1");
  driver.Tap("Actions/Attack");
  driver.Wait(1);
  EXPECT_THAT(driver.Text("Attack/Waiting"), testing::StartsWith("09:"));
  // Still one request: an attack on a locked point shows the time left and sends nothing.
  EXPECT_EQ(clans->CountSent("battle/start"), 1u);
  driver.Key("Escape");
  driver.Key("Escape");
  driver.Tap("ClansTab");
  driver.WaitFor("Versus/Card/Running");
  EXPECT_EQ(driver.Text("Running/First/Stars"), "9") << "as on the map";
  driver.Tap("Versus/Card");

  const int64_t firstEnd = TheWar().Data()->EndTime;
  // 15 s past the end, so the result is there but the next war is not.
  game.BeAway(double(TheWar().TimeLeft()) + 15);
  driver.WaitFor("Container/Prize");
  driver.Tap("Container/Prize");
  driver.WaitForText("YOUR CLAN FINISHED #1");
  const double crystals = Crystals();
  driver.Tap("Ended/Take");
  driver.WaitFor("VersusPrize");
  const double paid = Crystals();
  // The crystals are paid on taking the prize; the cards shown afterwards add none, as the check
  // after TakeTheCards says.
  EXPECT_GE(paid, crystals + 80);
  EXPECT_TRUE(The<UnitSkinManager>().Invoker().IsOwned("conqueror"));
  EXPECT_FALSE(driver.Sees("Prize/Skin/Owned")) << "it is his only now";
  driver.Tap("VersusPrize/Panel/Foot/Ok");
  TakeTheCards();
  EXPECT_EQ(Crystals(), paid);

  // The badges have waited for the cards.
  auto& alerts = The<GameCore::Features::Alerts::AlertsFeature>();
  EXPECT_TRUE(alerts.IsHasAnyAlert());
  const auto closeAlerts = [&] {
    do {
      alerts.CloseAllAlerts();
      driver.Wait(0.5);
    } while (alerts.IsHasAnyAlert());  // one may follow another
  };
  closeAlerts();
  driver.Tap("ClansTab");
  driver.Wait(1);
  EXPECT_FALSE(driver.Find("Versus/Card"));
  EXPECT_TRUE(driver.Find("Head/Cards"));
  Clans::Core()->Close();
  // Long enough for the pause between two wars to pass.
  game.BeAway(15 * app::kMinute);
  closeAlerts();  // the clan has won a badge, and a day of quests has ended
  driver.Tap("ClansTab");
  driver.WaitFor("Versus/Card/Running");
  EXPECT_GT(TheWar().Data()->EndTime, firstEnd);
  EXPECT_EQ(driver.Text("Running/First/Stars"), "0");
}

TEST_F(VersusTest, LocksAndAPrizeFromTheCalendarOutlastARestart) {
  app::FightOnTheServer(game, 3, 3);
  game.Restart();
  game.WaitForHome();
  The<engine::WallClock>().Advance(-5);  // set right, and the servers' dates follow
  app::ReloadTheWar(game);
  // A lock lasts about 600 s, so more than 500 means that it came through the restart.
  EXPECT_GT(TheWar().Battles().LockLeft(3), 500);
  Driver().Tap("Events");
  Driver().Tap("Enter");
  Driver().Tap("VersusTutorial/Panel/Foot/Ok");
  EXPECT_EQ(RibbonOf("Point3"), Locked());

  game.Restart(3 * app::kDay);  // another map runs by then
  game.WaitForHome();
  const double crystals = Crystals();
  Driver().Tap("Events");
  Driver().Tap("Take");
  Driver().WaitFor("VersusPrize");
  const double paid = Crystals();
  EXPECT_GT(paid, crystals);
  // Neither the clock set back nor a new start may pay the prize a second time.
  The<engine::WallClock>().Advance(-5);
  game.Restart();
  game.WaitForHome();
  EXPECT_EQ(Crystals(), paid);
  EXPECT_EQ(Manager().CountRewardAvailable(), 0);
}

TEST_F(VersusTest, TheCardInTheClanFollowsTheWarWhoeverHasAskedForIt) {
  Driver().Tap("ClansTab");
  Driver().WaitFor("Versus/Card/Running");
  EXPECT_EQ(Driver().Text("Running/First/Stars"), "0");
  // The stars change without a tap on the card, which has to show the new count without being
  // opened anew.
  app::FightOnTheServer(game, 3, 4);
  EXPECT_NE(Driver().Text("Running/First/Stars"), "0");
}

TEST_F(VersusTest, WhoComesToSeeTheResultsSeesThemAlsoWhenTheNextWarHasBegun) {
  app::FightOnTheServer(game, 3, 0);  // too few stars for a prize, for which the server would wait
  // The war whose results he came for; its id must still be in the data after the next one could
  // have begun.
  const int32_t war = TheWar().Data()->EventId;
  app::EndTheWar(game);
  Driver().Tap("ClansTab");
  Driver().WaitForText("See the results");
  game.BeAway(15 * app::kMinute);
  Driver().Tap("Versus/Card");
  Driver().Tap("VersusTutorial/Panel/Foot/Ok");
  Driver().Wait(5);
  EXPECT_EQ(TheWar().Data()->EventId, war);
  Driver().Key("Escape");
  Driver().WaitUntil([] { return TheWar().EventInProcess(); }, "the next war");
}

TEST_F(VersusTest, ARefusedPrizeIsNoOpenClaimInTheSaveEither) {
  app::FightOnTheServer(game, 3, 3);
  app::EndTheWar(game);
  // Reads the save as it lies on the disk. The wait gives the game time to save, and Finish lets
  // the writing end, or an older file would be read.
  const auto saved = [&] {
    Driver().Wait(0.5f);
    The<engine::Workers>().Finish();
    return The<GameCore::Features::Save::SaveFeature>()
        .Decode(engine::ReadFile(game.folder.Path("main.state")).value())
        ->AsString();
  };
  The<engine::Answers>().Replace(
      "battle/grab-reward", engine::Answers::Text(R"({"error_code": 0, "response": {"successful": false}})"));
  // The refusal is held back so that the save can be looked at in between: first with the open
  // claim, then without it.
  The<engine::Answers>().Hold("battle/grab-reward");
  TheWar().Prize().GetReward().Forget();
  EXPECT_THAT(saved(), testing::HasSubstr(R"("kind":"prize")"));
  The<engine::Answers>().Release("battle/grab-reward");
  EXPECT_THAT(saved(), testing::Not(testing::HasSubstr(R"("kind":"prize")")));
}

TEST_F(VersusTest, WhoCannotTakeHisPrizeIsToldWhyAndFindsItAgain) {
  app::FightOnTheServer(game, 3, 3);
  app::EndTheWar(game);
  OpenMap();
  // Each command fails one time. The first round therefore ends with the message, and the second
  // finds the prize still there and takes it.
  for (const char* command : {"battle/grab-reward", "clan-user/close-deal"})
    The<engine::Answers>().Replace(command, engine::Answers::NoConnection(), 1);
  for (const char* outcome : {"Check your connection", "PRIZE FOR #1"}) {
    Driver().Wait(1);
    Driver().Tap("Container/Prize");
    Driver().WaitFor("Ended/Take");
    Driver().Tap("Ended/Take");
    Driver().WaitForText(outcome);
  }
}

TEST_F(VersusTest, WithoutEnergyARefillIsBoughtOnceThoughItsAlertHasGone) {
  for (int i = 0; i < 5; ++i) app::FightOnTheServer(game, 1, 0, false);
  OpenMap();
  Driver().Tap("Point2");
  Driver().Tap("Actions/Refill");
  const double crystals = Crystals();
  Driver().Wait(1);
  // First the purchase fails for want of the war's data and costs nothing, so the 10 crystals
  // below are those of the one that follows.
  The<engine::Answers>().Replace("battle/get-info", engine::Answers::NoConnection());
  Driver().Tap("Refills/Refill[0]");
  Driver().WaitForText("Check your connection");
  The<engine::Answers>().Restore("battle/get-info");
  // With the answer held, the second tap and the closed alert both fall into a running purchase:
  // it must go through, and a single time.
  The<engine::Answers>().Hold("battle/buy-energy");
  Driver().Tap("Refills/Refill[0]");
  Driver().Tap("Refills/Refill[0]");
  Driver().Tap("VersusEnergy/Content/Panel/Close");
  Driver().WaitForNo("VersusEnergy");
  The<engine::Answers>().Release("battle/buy-energy");
  Driver().WaitFor("Actions/Attack");
  EXPECT_EQ(Crystals(), crystals - 10);
  EXPECT_EQ(Driver().Text("Actions/Energy"), "5/5");
}

TEST_F(VersusTest, AServerThatRefusesNeitherBlocksTheMapNorIsStormed) {
  app::FightOnTheServer(game, 1, 0, false);
  OpenMap();
  The<engine::Answers>().Replace("battle/start", engine::Answers::NoConnection());
  Driver().Tap("Point2");
  Driver().Tap("Actions/Attack");
  Driver().WaitForText("The attack could not begin");
  Driver().Key("Escape");
  Driver().WaitFor("Point5");
  EXPECT_FALSE(Manager().StartBattle());

  The<engine::Answers>().Replace("clan/get-clans", engine::Answers::NoConnection());
  game.BeAway(app::kHour);
  // Empties the list of requests, so that the count covers just the next 12 s.
  clans->TakeSent();
  Driver().Wait(12);
  // At least two show that it tries again, at most three that it leaves a pause between the tries.
  EXPECT_THAT(clans->CountSent("battle/get-info"), testing::AllOf(testing::Ge(2u), testing::Le(3u)));
}

TEST_F(VersusTest, AnAttackWithEnergyThatWasSpentElsewhereSaysSo) {
  OpenMap();
  const std::string me = Clans::Core()->State().Game()->PlayerId();
  // The five battles are started as the same player but past the game, which therefore still
  // believes in its energy and sends the attack.
  for (const char* battle : {"a", "b", "c", "d", "e"})
    clans->Await(clans->As(me).VersusEventBattleStart(me, battle, true));
  Driver().Tap("Point2");
  Driver().Tap("Actions/Attack");
  Driver().WaitForText("No energy");
  Driver().WaitFor("Actions/Refill");
}

TEST_F(VersusTest, TheCalendarBehindASkinLeadsToAMapThatBeganMeanwhile) {
  TheWar().MarkShowed();
  game.BeAway(3 * app::kDay);
  The<ISkinNavigation>().OpenEvents();
  Driver().Tap("Enter");
  Driver().WaitFor("VersusMap");
}

TEST_F(VersusTest, AWarThatBeginsWhileTheCalendarIsOpenIsEnteredAtOnce) {
  TheWar().MarkShowed();
  app::EndTheWar(game);
  // 570 s stop shortly before the next war, as the checks below show: the old one is still
  // finished, and Enter comes within 30 s.
  game.BeAway(570);
  Driver().Wait(1);
  Driver().Tap("Events");
  Driver().Wait(1);
  ASSERT_TRUE(TheWar().Data()->BattleFinished);
  Driver().WaitFor("Enter", 30);
  Driver().Tap("Enter");
  Driver().WaitFor("VersusMap");
  Driver().WaitUntil([] { return TheWar().EventInProcess(); }, "the new map");
}

TEST_F(VersusTest, NoEnergyIsSoldForAWarThatHasEnded) {
  // Leaves a minute of the war; the 75 s further down then end it while the alert is open.
  game.BeAway(double(TheWar().TimeLeft()) - 60);
  for (int i = 0; i < 5; ++i) app::FightOnTheServer(game, 1, 0, false);
  OpenMap();
  Driver().Tap("Point2");
  Driver().Tap("Actions/Refill");
  Driver().WaitFor("Refills/Refill[0]");
  game.BeAway(75);
  Driver().WaitForNo("VersusEnergy");
}

TEST_F(VersusTest, WhoWasKickedIsToldSoWhenHeBuysEnergy) {
  for (int i = 0; i < 5; ++i) app::FightOnTheServer(game, 1, 0, false);
  OpenMap();
  Driver().Tap("Point2");
  Driver().Tap("Actions/Refill");
  Driver().Wait(1);
  // A member of the clan expels him on the server, and the game learns of it when he tries to buy.
  clans->Await(clans->As("1001").KickFromClan(Clans::Core()->PlayerId(), "1001", Clans::SeededClan::Open));
  Driver().Tap("Refills/Refill[0]");
  Driver().WaitForText("no longer in this clan");
  Driver().WaitForNo("VersusEnergy");
}

TEST_F(VersusTest, NoEnergyAndNoRefillLeftIsATimeToWait) {
  // Three purchases use up the refills, so after five battles he can just wait.
  for (int i = 0; i < 3; ++i) clans->Await(TheWar().Refills().BuyFullEnergy(0));
  for (int i = 0; i < 5; ++i) app::FightOnTheServer(game, 1, 0, false);
  OpenMap();
  Driver().Tap("Point2");
  Driver().Wait(0.5f);
  EXPECT_FALSE(Driver().Sees("Actions/Refill"));
  EXPECT_THAT(Driver().Text("Attack/Waiting"), testing::StartsWith("29:"));
  // A server may take its time.
  const_cast<Clans::VersusEventEnergyData&>(TheWar().Energy()).EnergyRegenDate += 7200;
  // The date was moved by 7200 s, two hours, so 29 minutes become 02:29. The wait of more than a
  // second lets the text be written anew.
  Driver().Wait(1.1f);
  EXPECT_THAT(Driver().Text("Actions/Next"), testing::StartsWith("+1 in 02:29:"));
}

TEST_F(VersusTest, ASkinOfAnEarlierPrizeIsNotAnnouncedAgain) {
  Clans::VersusChest earlier = *Manager().GetChestByPlace(1);
  // Gives him the skin of the first place in advance, so the prize of this war brings one he has
  // already.
  Manager().ApplyReward(earlier);
  app::FightOnTheServer(game, 3, 3);
  app::EndTheWar(game);
  TheWar().Prize().GetReward().Forget();
  Driver().WaitFor("Prize/Skin/Owned");
  EXPECT_FALSE(Driver().SeesText("NEW!"));
}

TEST_F(VersusTest, ABattleThatOutlastsTheWarSaysSo) {
  TheWar().Battles().StartBattle(1).Forget();
  Driver().WaitUntil([] { return Manager().StartBattle(); }, "the battle");
  // Goes one second past the end of the war while the battle is still on; the win then comes too
  // late.
  game.BeAway(double(TheWar().TimeLeft()) + 1);
  The<BattleController>().SetBattleResult(BattleResult::Win);
  The<BattleController>().ShowReward(0).Forget();
  Driver().WaitForText("The war is over");
}

TEST_F(VersusTest, MoreStarsThanAPointHasCountAsNone) {
  app::FightOnTheServer(game, 1, 2, false);
  TheWar().Battles().StartBattle(1).Forget();
  Driver().WaitUntil([] { return Manager().StartBattle(); }, "the battle");
  EXPECT_EQ(Manager().Stars(), 2);
  // Point 1 is worth 4 stars, so 7 are more than it can give. The server is told 0 and not 7, and
  // Stars falls to 0 as well.
  The<BattleState>().Info()->AddBattleReward(CurrencyType::VersusStars, 7);
  game.CloseBattle();
  EXPECT_EQ(clans->LastForm("battle/finish")["score"].AsText(), "0");
  EXPECT_EQ(Manager().Stars(), 0);
  EXPECT_FALSE(Manager().GetPointById(8));
}

TEST_F(VersusTest, TheChestsTellWhatTheyHoldAndTheSkinOpensAboveThem) {
  OpenMap();
  Driver().Tap("VersusMap/Container/Header/Bar/Tool");
  Driver().Tap("VersusStatistics/Container/Header/Bar/Tool");
  Driver().Tap("Stage/Second");
  Driver().WaitFor("VersusChestInfo");
  EXPECT_EQ(Driver().Text("Gold/Amount"), "600");
  Driver().Tap("VersusChestInfo/Panel/Close");
  Driver().Tap("Prize/Skin");
  Driver().WaitForText("Win a clan war and earn 3 stars");
  Driver().Wait(1);
  Driver().Key("Escape");
  Driver().WaitForNoText("Win a clan war and earn 3 stars");
  Driver().Tap("VersusChests/Panel/Foot/Ok");
  // Two pages remain, the statistics and the map below them, and each back key closes one.
  for (int pages = 0; pages < 2; ++pages) {
    Driver().Wait(1);
    Driver().Key("Escape");
  }
  Driver().WaitForNo("VersusMap");
}

TEST_F(VersusTest, ItsSignCountsDown) {
  engine::Object& sign = engine::Instantiate("versus/notify", &Driver().Get("CoreCanvas/Game"));
  // The activation on the outer object is set up before the sign below it.
  sign.Get<ClansVersusNotifyActivation>().Init();
  sign.FindBelow<ClansVersusNotify>()->Init();
  game.BeAway(app::kHour + 10);
  // The war began with about a day to run: 24:00:00 less 1:00:10 leaves 22:59:50.
  EXPECT_THAT(Driver().Text("Sign/Timer"), testing::StartsWith("22:59:"));
  EXPECT_TRUE(Driver().Find("Sign/Badge"));
  app::EndTheWar(game);
  Driver().Step();
  EXPECT_FALSE(Driver().Find("VersusNotify/Sign")) << "he has won nothing";
}

TEST_F(VersusTest, EachWarStartsItsOffer) {
  // Offers that are already there are cleared, so that war_chest can come just from the new war.
  ForgetOffers();
  app::EndTheWar(game);
  Driver().Tap("CastleTab");
  game.BeAway(app::kHour);
  app::ReloadTheWar(game);
  Driver().Wait(2);
  EXPECT_THAT(TheOffers().GenerateSaveData()["actvtns"].Write(), testing::HasSubstr("war_chest"));
}

TEST_F(VersusTest, ABattleDoesNotWaitBehindAnAlertThatIsSwitchedOffForIt) {
  TheWar().MarkShowed();
  OpenMap();
  // The answer is held until the alert is up, which puts the alert between the tap and the battle.
  The<engine::Answers>().Hold("battle/start");
  Driver().Tap("Point1");
  Driver().Tap("Actions/Attack");
  The<GameCore::Features::Alerts::AlertsFeature>().AddAlert<GameCore::Features::Alerts::ErrorAlert>(
      "", "", "", [] {});
  Driver().WaitUntil([] { return The<engine::Answers>().Held("battle/start") > 0; }, "the request");
  The<engine::Answers>().Restore("battle/start");
  Driver().WaitFor("BattleScreen/Page/Pause");
  Driver().Wait(3);
  // A clock that stands still would mean that the battle waits for the hidden alert.
  EXPECT_GT(The<engine::Clock>().TimeScale(), 0);
}

TEST_F(VersusTest, APointIsWonFromTheCalendarAndAgainAfterARestart) {
  TheWar().MarkShowed();
  // Two rounds of 4 stars each at the same point: the clan's total is 4 after the first and 8
  // after the second.
  for (const char* stars : {"4", "8"}) {
    Driver().Tap("Events");
    Driver().Tap("Enter");
    Driver().Tap("Point1");
    const std::string promised = Driver().Text("Head/Win/Text");
    Driver().Tap("Actions/Attack");
    Driver().WaitFor("BattleScreen/Page/Pause");
    game.PlayBattle();
    Driver().WaitForText("VICTORY!");
    std::string listed;
    // Blanks stand round each amount, so that a promised "+4" is not found inside "+40".
    for (const auto* cell : Driver().Get("RootItems").AllBelow<engine::ui::Label>())
      listed += " +" + cell->Text();
    EXPECT_THAT(listed + " ", testing::HasSubstr(" " + promised + " "));
    // Just the first win is a record, since the second brings as many stars.
    EXPECT_EQ(Driver().SeesText("New record!"), stars[0] == '4');
    Driver().Wait(0.5f);
    Driver().Tap("Stage/Next");
    Driver().WaitFor("VersusMap");

    game.Restart();
    game.WaitForHome();
    Driver().WaitUntil([] { return TheWar().EventInProcess(); }, "the map");
    EXPECT_GT(TheWar().Battles().LockLeft(1), 500);
    EXPECT_EQ(engine::ToText(TheWar().Data()->Points.ClansTotalPoints.Of(Clans::Core()->State().Clan()->Id)),
              stars);
    // The lock is waited out, or the second round could not attack the point.
    game.BeAway(double(TheWar().Battles().LockLeft(1)));
  }
}

TEST_F(VersusTest, TheTileCountsAndTheCalendarPaysOnceAndLeadsToAMapThatBeganMeanwhile) {
  TheWar().MarkShowed();
  app::FightOnTheServer(game, 3, 3);
  game.BeAway(3 * app::kDay);
  Driver().Wait(2);
  // The prize and the unspent energy make 2; once the prize is taken 1 is left.
  EXPECT_EQ(Driver().Text("Events/Counter"), "2") << "also where he left the game open";
  Driver().Tap("Events");
  Driver().Tap("Enter");
  Driver().WaitFor("VersusMap");
  Driver().Wait(1);
  Driver().Key("Escape");
  Driver().WaitForNo("VersusMap");
  Driver().Wait(1);
  EXPECT_EQ(Driver().Text("Events/Counter"), "2") << "a prize, and energy to spend";

  Driver().Tap("Events");
  Driver().Tap("Take");
  Driver().Tap("VersusPrize/Panel/Foot/Ok");
  const double paid = Crystals();
  TakeTheCards();
  EXPECT_FALSE(clans->Await(TheWar().Prize().GetReward()).Success());
  EXPECT_EQ(Crystals(), paid);
  Driver().Wait(1);
  EXPECT_EQ(Driver().Text("Events/Counter"), "1");
  const auto& badges = *Clans::Core()->State().Modules().Find<Clans::Badges::PlayerBadgesStorage>();
  const auto entered =
      std::ranges::find(badges.BadgeList(), "player_events_enter", &Clans::Badges::PlayerBadge::Id);
  ASSERT_NE(entered, badges.BadgeList().end());
  EXPECT_EQ(entered->CurrentProgressValue, 1);
}

TEST_F(VersusTest, WhoHasLeftAndAppliesElsewhereHasNoRunningMap) {
  clans->Await(TheWar().GetMainInfo());
  ASSERT_TRUE(Manager().VersusData()->isRunning);
  clans->Await(Clans::Core()->LeaveClan());
  clans->Join(Clans::SeededClan::Closed);
  // An application already counts as being in a clan here, so isRunning is what tells him from a
  // member.
  ASSERT_TRUE(Manager().IsUserInClan());
  EXPECT_FALSE(Manager().VersusData()->isRunning);
  Driver().Tap("Events");
  Driver().Tap("Enter");
  Driver().WaitForText("The clan has to accept you first");

  Driver().Key("Escape");
  const std::string me = Clans::Core()->State().Game()->PlayerId();
  // Someone of the closed clan accepts him, and the same taps now lead to the map.
  clans->Await(clans->As("1051").PromoteUser(me, "1051", Clans::SeededClan::Closed));
  TheWar().MarkShowed();
  Driver().Tap("Events");
  Driver().Wait(1);
  Driver().Tap("Enter");
  Driver().WaitFor("VersusMap");
}

TEST_F(VersusTest, WhoHasBeenExpelledLeavesTheStatisticsWithTheMap) {
  OpenMap();
  Driver().Tap("VersusMap/Container/Header/Bar/Tool");
  Driver().WaitFor("VersusStatistics");
  const std::string me = Clans::Core()->State().Game()->PlayerId();
  // Expelled on the server while he looks at the statistics; once the war's end has passed, both
  // pages have to go.
  clans->Await(clans->As("1001").KickFromClan(me, "1001", Clans::SeededClan::Open));
  game.BeAway(double(TheWar().TimeLeft()) + 1);
  Driver().WaitForNo("VersusMap");
  Driver().WaitForNo("VersusStatistics");
}

TEST_F(VersusTest, TheBackKeyLeavesTheShopAndNotTheRefillsHiddenBehindIt) {
  for (int i = 0; i < 5; ++i) app::FightOnTheServer(game, 1, 0, false);
  // Without crystals the refill leads to the shop, and its purchase stays open behind it. That is
  // why the direct call below is refused.
  The<MetaCurrencyManager>().ReplaceCurrency(CurrencyType::Hard, 0);
  OpenMap();
  Driver().Tap("Point2");
  Driver().Tap("Actions/Refill");
  Driver().Wait(1);
  Driver().Tap("Refills/Refill[0]");
  Driver().WaitFor("ExtraMoney/Panel");
  Driver().Wait(1);
  EXPECT_FALSE(clans->Await(TheWar().Refills().PurchaseEnergy(0)).Success()) << "one is under way";
  Driver().Key("Escape");
  Driver().WaitForNo("ExtraMoney");
  The<MetaCurrencyManager>().AddCurrency(CurrencyType::Hard, 25);
  Driver().Wait(1);
  Driver().Tap("Refills/Refill[0]");
  Driver().WaitFor("Actions/Attack");
  EXPECT_EQ(Crystals(), 15);
}

TEST_F(VersusTest, TheFightAtTheCastleIsNotHeardUnderTheMap) {
  const auto isHeard = [] { return The<ISfxManager>().IsSfxSourcePlaying(SfxSource::World); };
  Driver().WaitUntil(isHeard, "a shot");
  OpenMap();
  Driver().WaitUntil([&] { return !isHeard(); }, "silence");
  bool isHeardAgain = false;
  // 100 steps of 0.05 s listen for 5 s; a single check could fall between two shots.
  for (int i = 0; i < 100; ++i) {
    Driver().Wait(0.05f);
    isHeardAgain |= isHeard();
  }
  EXPECT_FALSE(isHeardAgain);
}

TEST_F(VersusTest, TheBackKeyClosesTheMapAlsoWhenTheHomePageHasOpenedBelowIt) {
  OpenMap();
  The<Managers::Router::IRouter>().GoTo(Managers::Router::RoutKeys::Hub::hubBattlePage, {}, true);
  Driver().Wait(1);
  Driver().Key("Escape");
  Driver().WaitForNo("VersusMap");
  EXPECT_FALSE(Driver().Sees("Alerts/Alert")) << "it asks whether to leave the game";
}

TEST_F(VersusTest, ABattleThatIsGrantedLateDisturbsNoOther) {
  OpenMap();
  // The request is out when he leaves: one key closes the point's menu, one the map.
  const auto attackAndLeave = [&] {
    Driver().Tap("Point2");
    Driver().Tap("Actions/Attack");
    Driver().Wait(1);
    for (int pages = 0; pages < 2; ++pages) {
      Driver().Key("Escape");
      Driver().Wait(0.5f);
    }
    Driver().WaitForNo("VersusMap");
  };
  The<engine::Answers>().Hold("battle/start");
  attackAndLeave();
  game.StartBattle(0);
  The<engine::Answers>().Release("battle/start");
  Driver().Wait(3);
  // He is in another battle, so the late one is given up: the running battle keeps its type and
  // the server is told of a defeat.
  EXPECT_EQ(The<BattleState>().Info()->Type(), BattleType::None);
  EXPECT_EQ(clans->LastForm("battle/finish")["result"], engine::Json("0")) << "it is lost, as its energy is";
  game.CloseBattle();

  OpenMap();
  attackAndLeave();
  Driver().Tap("ClansTab");
  Driver().WaitFor("Versus/Card/Running");
  The<engine::Answers>().Release("battle/start");
  // This time he is in no battle but between two pages, and the granted battle begins.
  The<Managers::Router::IRouter>().GoTo(Managers::Router::RoutKeys::Hub::hubCastlePage);
  Driver().WaitUntil([] { return Manager().StartBattle(); }, "the battle");
  Driver().Tap("BattleScreen/Page/Pause");
}

TEST_F(VersusTest, APrizeThatComesLateWaitsForTheEndOfABattle) {
  app::FightOnTheServer(game, 3, 3);
  app::EndTheWar(game);
  const double crystals = Crystals();
  The<engine::Answers>().Hold("battle/grab-reward");
  TheWar().Prize().GetReward().Forget();
  game.StartBattle(0);
  The<engine::Answers>().Release("battle/grab-reward");
  Driver().Wait(2);
  // The crystals come at once; just the window that shows them waits until the battle is closed.
  EXPECT_GT(Crystals(), crystals);
  EXPECT_FALSE(Driver().Sees("VersusPrize"));
  The<BattleManager>().CloseBattle();
  Driver().Tap("VersusPrize/Panel/Foot/Ok");
  TakeTheCards();
  Driver().WaitFor("Home/Page");
}

TEST_F(VersusTest, AMapThatIsStillLoadingOpensAndWhatFailsIsSaid) {
  TheWar().MarkShowed();
  game.Restart();
  The<engine::Answers>().Hold("battle/get-info");
  game.WaitForHome();
  Driver().Tap("Events");
  Driver().Tap("Enter");
  Driver().WaitFor("VersusMap");
  // The map opens before there is data. As the answer stays away, the connection message comes and
  // the map closes by itself.
  ASSERT_FALSE(TheWar().Data());
  Driver().WaitForText("Check your connection");
  Driver().WaitForNo("VersusMap");

  The<engine::Answers>().Restore("battle/get-info");
  Driver().Tap("Events");
  Driver().Tap("Enter");
  Driver().WaitUntil([] { return TheWar().EventInProcess(); }, "the map");
  Driver().Wait(1);
  Driver().Key("Escape");
  Driver().WaitForNo("VersusMap");

  Driver().Tap("ClansTab");
  Driver().WaitFor("Versus/Card/Running");
  // With data already loaded a failed request has to be told all the same.
  The<engine::Answers>().Replace("battle/get-info", engine::Answers::NoConnection());
  Driver().Tap("Versus/Card");
  Driver().WaitForText("Check your connection");
}

struct WideVersusTest : VersusTest {
  // Handed on as beforeStart, so the game comes up in the wide shape and is not turned later.
  WideVersusTest() : VersusTest(app::TurnOnItsSide) {}
};

TEST_F(WideVersusTest, TheMenuTakesThePlaceOfBothTabs) {
  OpenMap();
  Driver().Tap("Point7");
  Driver().Wait(0.5f);
  EXPECT_FALSE(Driver().Find("Container/Clans") || Driver().Find("VersusMap/Container/Header/Bar/Tool"));
  EXPECT_TRUE(Driver().Sees("Point7"));
  app::EndTheWar(game);
  EXPECT_FALSE(Driver().Find("Menu/Sheet") || Driver().Find("VersusMap/Container/Header/Bar/Tool"));
  Driver().WaitFor("Container/Results");
}

TEST(VersusContent, TheMapTheGameAndTheServerAgree) {
  app::PlayedGame game;
  game.WaitForHome();
  const auto& config = The<ClansVersusConfig>();
  const auto& manager = The<ClansVersusManager>();
  const Clans::VersusEventViewConfig& views = TheWar().EventViewConfig();
  // The game's config, the views and the server's seed hold the same facts in separate places;
  // what follows compares them, so a new point has to be added to each.
  const services::ClanSeed::Versus rules = services::ClanSeed::Load().versus;
  EXPECT_THAT(GameCore::Localize("TQGC_CLAN_VERSUS_TUTORIAL_PRIZE_INFO"),
              testing::HasSubstr(engine::Format(" {0} ", rules.minStars)));
  const auto& map = engine::Instantiate(views.mapController, &game.driver->Get("CoreCanvas/Game"))
                        .Get<Clans::VersusEventMapController>();
  const auto exists = [](const std::string& look) {
    return The<engine::Content>().Has("templates/" + look + ".json");
  };

  // The loop below uses one index for these lists, so a difference in length has to end the test
  // here.
  for (const size_t count :
       {map.mapPoints.size(), views.mapPointIds.size(), rules.pointsScore.size(), rules.pointBonus.size()})
    ASSERT_EQ(count, config.points.size());
  for (size_t i = 0; i < config.points.size(); ++i) {
    const auto id = int32_t(i) + 1;
    SCOPED_TRACE(id);
    EXPECT_EQ(std::pair(map.mapPoints[i].id, views.mapPointIds[i]), std::pair(id, id));
    EXPECT_TRUE(exists(views.pointObjects.Find(config.points[i].type)) &&
                exists(views.subMenus.Find(config.points[i].type)));
    EXPECT_TRUE(views.FindRibbon(rules.pointsScore[i]));
    EXPECT_EQ(config.points[i].isBossPoint, id == rules.bossPoint);
    // What a battle brings must be positive and no more than the server accepts as a score.
    EXPECT_THAT(manager.GetPointsReward(manager.GetPointById(id)),
                testing::AllOf(testing::Gt(0), testing::Le(rules.mostBattleScore)));
    // A name that still contains VERSUS is the key itself, shown because its text is missing.
    EXPECT_THAT(manager.GetMapPointLocalization(*manager.GetPointById(id)),
                testing::Not(testing::HasSubstr("VERSUS")));
  }
  for (int32_t place = 1; place <= 3; ++place) {
    SCOPED_TRACE(place);
    EXPECT_TRUE(views.FindClanColor(place) && exists(views.chestObjects.Find(place)));
    const Clans::VersusChest* chest = manager.GetChestByPlace(place);
    // ASSERT, because the loop after it goes through the chest's rewards. The first of them has to
    // be a chest.
    ASSERT_TRUE(chest && VersusReward::As<ChestReward>(*chest->Rewards.at(0)));
    for (const auto& reward : chest->Rewards) EXPECT_TRUE(exists(views.awards.Find(reward->Type())));
  }
  const engine::Json texts = The<engine::Content>().ReadJson("texts/framework/clans/versus.json");
  for (const auto& [key, forms] : texts.AsObject()) {
    if (!key.starts_with("TQGC_CLAN_VERSUS_POINTS")) continue;
    for (const auto& [language, text] : forms.AsObject())
      EXPECT_THAT(text.Text(), testing::HasSubstr("|")) << key;
  }
}

}  // namespace
}  // namespace Tovaru::Game
