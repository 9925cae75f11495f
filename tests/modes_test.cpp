/*
 * Plays the special modes, alerts, shop boxes, bonuses and debug screens the way a player does, by
 * taps on named objects, and compares the screen with the state behind it. ModesTest starts the
 * game of a late player and waits for the home page; its helpers open screens and read currencies.
 * Many tests first put the state into a rare situation by hand and then open the screen that must
 * react to it. Waits stand between the steps because screens load and move over several frames,
 * and a tap too early would miss.
 */
#include <gmock/gmock.h>

#include "app/testing/played_game.h"
#include "engine/platform/clipboard.h"
#include "engine/scene/templates.h"
#include "engine/ui/input_field.h"
#include "framework/router/rout_container.h"
#include "game/api/routes.h"
#include "game/battle/combat/stats/stats.h"
#include "game/battle/combat/units/identity.h"
#include "game/battle/ecs/game_systems.h"
#include "game/battle/flow/lifecycle/battle_manager.h"
#include "game/bonuses/global/gbonus_upgrade_manager.h"
#include "game/core/configs/main_config.h"
#include "game/core/configs/units_view_config.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/gold_bonus/gold_bonus_manager.h"
#include "game/meta/hell_mode/hell_mode_state.h"
#include "game/meta/heroes/heroes_state.h"
#include "game/meta/shop/shop_state.h"
#include "game/meta/shop/shopping_manager.h"
#include "game/meta/story/storyline_state.h"
#include "game/meta/upgrades/meta_state.h"
#include "game/ui/hub/modes/hell_leaders.h"
#include "game/ui/kit/basics/ui_button.h"
#include "game/ui/kit/status/status_badge.h"

namespace Tovaru::Game {
namespace {

using namespace Managers::Router;
using testing::HasSubstr;

class ModesTest : public testing::Test {
 protected:
  ModesTest() { game.WaitForHome(); }

  static ShopState& Shop() { return The<ShopState>(); }
  static HellModeState& Hell() { return The<HellModeState>(); }
  static StorylineState& Story() { return The<ActivitiesState>().Storyline(); }
  static double Held(CurrencyType type) { return The<MetaCurrencyManager>().GetCurrency(type); }
  // Goes through the router without any button. The order has to be loaded before the screen
  // exists, and the short wait after that gives it time to settle.
  void Open(const RoutKey& rout, bool isFirst = false) {
    The<IRouter>().GoTo(rout, {}, isFirst);
    driver.WaitUntil([] { return !The<IRouter>().IsOrderLoading(); }, "the screen");
    driver.Wait(0.3f);
  }
  void OpenHome() { Open(RoutKeys::Hub::hubBattlePage, true); }
  void OpenHell() {
    driver.Tap("Home/Page/HellMode");
    driver.WaitFor("Foot");
    driver.Wait(0.5f);
  }
  // Scrolls first, because an entry outside the visible part of the list cannot be tapped.
  void TapInList(const std::string& name) {
    driver.ScrollTo(name);
    driver.Tap(name);
  }
  void Enter(const std::string& field, std::string text) {
    driver.Get(field).Get<engine::ui::InputField>().SetText(std::move(text));
  }

  app::PlayedGame game{{.player = TestPlayer::Late}};
  // Refers into game and is therefore declared after it, since members are initialised in the
  // order of their declaration.
  engine::Driver& driver = *game.driver;
};

TEST(HellModeLeadersTest, ThePlayerFindsHisPlace) {
  struct Case {
    std::vector<int32_t> rivals;
    int32_t wave, row, place;
  };
  // The rivals are ranked from the highest wave down, 30, 20, 10, and row counts from 0 while
  // place counts from 1. With 20 the player stands behind the equal rival, in row 2 at place 3.
  // Below the last rival the place moves towards fakeMinPlace: wave 5, half of 10, gives 501 and
  // wave 0 gives 1000, although the row stays 3. Wave 0 gives 1000 even beside a rival who has 0
  // too, and without rivals the player is first.
  for (const Case& each : std::vector<Case>{{{10, 30, 20}, 31, 0, 1},
                                            {{10, 30, 20}, 20, 2, 3},  // behind a rival who is as far
                                            {{10, 30, 20}, 10, 3, 4},
                                            {{10, 30, 20}, 5, 3, 501},
                                            {{10, 30, 20}, 0, 3, 1000},
                                            {{30, 0}, 0, 2, 1000},
                                            {{}, 4, 0, 1}}) {
    HellModeConfig config;
    config.fakeMinPlace = 1000;
    for (int32_t wave : each.rivals) config.fakePlayers.push_back({.name = "Rival", .wave = wave});
    const HellModeLeaders leaders(config, {.name = "Me", .wave = each.wave});
    EXPECT_EQ(leaders.own, size_t(each.row)) << each.wave;
    EXPECT_EQ(leaders.Me().place, each.place) << each.wave;
  }
}

TEST_F(ModesTest, HellModeIsExplainedOnceAndAnAttackTakesOneEnergy) {
  // The late player may have seen the explanation already; with the flag taken back, the home page
  // has to show it.
  Hell().SetFirstInfoAlertShowed(false);
  OpenHome();
  driver.Tap("HellModeInfo/Panel/Answers/Ok");
  driver.WaitForNo("HellModeInfo");
  EXPECT_TRUE(Hell().FirstInfoAlertShowed());

  OpenHell();
  EXPECT_EQ(driver.Text("Attack/Energy"), "2/3");
  EXPECT_FALSE(driver.Sees("Content/Own")) << "his own row is in view";
  driver.Tap("Bar/Attack");
  game.WaitForBattle();
  EXPECT_EQ(The<BattleManager>().CurrentBattleType(), BattleType::HellMode);
  // One less than the 2/3 shown before the attack: the energy is gone once the battle has begun.
  EXPECT_EQ(Hell().EnergyCount(), 1);
  driver.Tap("Page/Pause");
}

TEST_F(ModesTest, WhoHasAskedWhatHellIsIsNotToldAgainAtHome) {
  Hell().SetFirstInfoAlertShowed(false);
  OpenHell();
  // Opens the explanation by the button in the header. Having read it there must count just as
  // much as having been shown it at home.
  driver.Tap("Container/Header/Bar/Tool");
  driver.Tap("HellModeInfo/Panel/Answers/Ok");
  driver.WaitForNo("HellModeInfo");
  OpenHome();
  // Gives the alert time to appear, so that its absence means something.
  driver.Wait(1);
  EXPECT_FALSE(driver.Sees("HellModeInfo"));
}

TEST_F(ModesTest, AHellBattleThatCannotStartCostsNothingAndCanBeTriedAgain) {
  game.AllowError("A listener failed");
  OpenHell();
  HellModeState& hell = Hell();
  // Takes the state out of the container without destroying it, so hell stays valid while a lookup
  // by The<HellModeState> fails. The helper Hell() would fail as well, which is why the reference
  // is taken before.
  DI::Offer<HellModeState>(&hell).End();
  // Called directly and not by a tap, so that no frame runs while the state is missing.
  driver.Get("Bar/Attack").Get<UIButton>().OnClickCallback();
  // Has to come before the second attempt, which needs the state again.
  DI::Add<HellModeState>(&hell);
  EXPECT_EQ(hell.EnergyCount(), 2);
  driver.Tap("Bar/Attack");
  game.WaitForBattle();
}

TEST_F(ModesTest, AHellBattleThatFailsWhileItLoadsCostsNoEnergy) {
  game.AllowError("lost_skeleton");
  OpenHell();
  // Gives all looks an asset that does not exist, so the battle fails while it loads, whichever
  // units it wants. The allowed error above carries the same name. The const_cast changes the
  // configs that this game has loaded, not the files.
  for (const RigData& look :
       The<Providers::Configs::IConfigsProvider>().GetConfig<UnitsViewConfig>()->rigsData)
    const_cast<RigData&>(look).frontAsset = "lost_skeleton";
  driver.Tap("Bar/Attack");
  // The battle counts as running while it loads, so the energy is checked only after it has been
  // given up.
  driver.WaitUntil([] { return !The<BattleManager>().IsBattle(); }, "the failure");
  EXPECT_EQ(Hell().EnergyCount(), 2);
}

TEST_F(ModesTest, AHellBattleBelowTheRecordIsNoNewOne) {
  OpenHell();
  driver.Tap("Bar/Attack");
  game.WaitForBattle();
  // Completes one wave by hand, far below the record of 28 that the late player brings along.
  The<BattleState>().Info()->NextWave();
  driver.Tap("Page/Pause");
  driver.Tap("GiveUp");
  driver.WaitForText("Best wave: 28");
  EXPECT_TRUE(driver.SeesText("Waves: 1"));
  EXPECT_FALSE(driver.SeesText("New record!"));
}

TEST_F(ModesTest, EnergyIsRefilledForNothingThenForCrystalsAndByALatePurchase) {
  // Spends energy until SpendEnergy refuses, so the refill window opens on an empty store however
  // much the step before has left.
  const auto askForMore = [&] {
    while (Hell().SpendEnergy()) continue;
    driver.Tap("Bar/Restore");
    driver.WaitFor("HellModeRefill");
    driver.Wait(0.3f);
  };
  OpenHell();
  askForMore();
  driver.Tap("ForFree/Reward");
  driver.WaitForNo("HellModeRefill");
  EXPECT_EQ(driver.Text("Attack/Energy"), "3/3");

  const double crystals = Held(CurrencyType::Hard);
  askForMore();
  EXPECT_FALSE(driver.Sees("ForFree/Reward"));
  // The free refill has just been used, and the next one is nearly an hour away.
  EXPECT_THAT(driver.Text("ForFree/Wait"), testing::StartsWith("59:"));
  // The second tap must not pay again: exactly 30 crystals are gone afterwards.
  driver.TapTwice("ForCrystals/Price");
  driver.WaitForNo("HellModeRefill");
  EXPECT_EQ(Held(CurrencyType::Hard), crystals - 30);
  EXPECT_EQ(Hell().EnergyCount(), 3);

  askForMore();
  // Without crystals the same button has to lead to the offer of more money instead of a refill.
  The<MetaCurrencyManager>().ReplaceCurrency(CurrencyType::Hard, 0);
  driver.Tap("ForCrystals/Price");
  driver.WaitFor("ExtraMoney/Panel");
  driver.Wait(1);
  // Escape closes the topmost window, so the offer goes first and the refill window under it
  // second.
  for (const char* next : {"ExtraMoney", "HellModeRefill"}) {
    driver.Key("Escape");
    driver.WaitForNo(next);
    driver.Wait(1);
  }
  // Has to be set before the purchase starts. The item is then bought with the refill window
  // closed, and the energy, still at 0 from askForMore, has to be filled all the same.
  The<engine::Store>().EndNextWith(engine::Purchase::Outcome::Paid);
  The<ShoppingManager>().BuyShopItem(*Shop().FindItem(The<HellModeConfig>().energyRealShopId)).Forget();
  driver.Step(2);
  EXPECT_EQ(driver.Text("Attack/Energy"), "3/3");
}

TEST_F(ModesTest, HardModeOpensOnceByItselfAndIsSwitchedThere) {
  // Location 2 has to be passed and its reward settled before the home page offers the hard mode
  // by itself.
  Story().SetPassedLocation(2, true);
  Story().GetLocation(2)->SetRewardState(true);
  OpenHome();
  driver.TapTwice("HardModeInfo/Panel/Answers/Enable");
  EXPECT_TRUE(Story().IsHardMode()) << "A double tap does not switch it off again";
  driver.Tap("HardModeInfo/Panel/Answers/Disable");
  EXPECT_FALSE(Story().IsHardMode());
  driver.Tap("HardModeInfo/Panel/Close");
  OpenHome();
  driver.Wait(1);
  EXPECT_FALSE(driver.Sees("HardModeInfo"));
}

TEST_F(ModesTest, AFullStorageIsEmptiedOnceForNothingAndThenForCrystals) {
  KeysStorageInfo& storage = Shop().KeysStorage();
  // Puts the storage into the wanted state through its save format: 10 keys, and 100.7 seconds to
  // wait, which the timer shows as one minute and some seconds. In this state it can be emptied
  // for a reward, and no price is offered.
  storage.ReadSave(engine::Json::Parse(R"({"ks_cnt_nw":10,"ks_dl_tmr":100.7,"ks_ads_avlbl":true})"));
  Open(RoutKeys::Hub::keysAlert);
  EXPECT_THAT(driver.Text("Full/Time/Timer"), HasSubstr("01:"));
  EXPECT_FALSE(driver.Sees("Full/Answers/Price"));
  driver.Tap("Full/Answers/Reward");
  EXPECT_EQ(storage.Count(), 0);
  EXPECT_FALSE(storage.IsAdsAvailable());
  driver.WaitForNo("KeysAlert");

  const double crystals = Held(CurrencyType::Hard);
  // The same full storage with no time left and the free way used up, so now the price of 20
  // crystals is the way to empty it.
  storage.ReadSave(engine::Json::Parse(R"({"ks_cnt_nw":10,"ks_dl_tmr":0,"ks_ads_avlbl":false})"));
  Open(RoutKeys::Hub::keysAlert);
  EXPECT_FALSE(driver.Sees("Full/Time/Timer"));
  driver.Tap("Full/Answers/Price");
  EXPECT_EQ(Held(CurrencyType::Hard), crystals - 20);
  EXPECT_EQ(storage.Count(), 0);
}

TEST_F(ModesTest, AFullBoxIsOfferedAndBought) {
  const double keys = Held(CurrencyType::Keys), crystals = Held(CurrencyType::Hard);
  Shop().KeysBox().Add(10);
  OpenHome();
  driver.Tap("KeysBoxAlert/Panel/Close");
  // Closing the offer neither sells nor empties the box; it is remembered that the alert was
  // shown, and the offer can still be opened through the router.
  EXPECT_TRUE(Shop().KeysBox().ShowFullAlert());
  Open(RoutKeys::Hub::keysBoxAlert);
  driver.Tap("Offer/Answers/Price");
  driver.WaitForNo("KeysBoxAlert");
  EXPECT_EQ(Held(CurrencyType::Keys), keys + 10);
  EXPECT_EQ(Held(CurrencyType::Hard), crystals - 60);
  EXPECT_EQ(Shop().KeysBox().Count(), 0);
}

TEST_F(ModesTest, OnTheLastChanceTheBoxCanOnlyBeBoughtOrGivenUp) {
  const double keys = Held(CurrencyType::Keys), crystals = Held(CurrencyType::Hard);
  KeysBoxInfo& box = Shop().KeysBox();
  box.Add(10);
  // Moves the end to three seconds after the start of the countdown. The screen therefore opens
  // before the last chance, and the test can watch it begin: the flag is false at first and true
  // once the notice is there.
  box.SetCompleteTime(box.CompleteTime() - box.Config().timeCountdown + 3);
  Open(RoutKeys::Hub::keysBoxAlert);
  EXPECT_FALSE(box.ShowLastChanceAlert());
  driver.WaitFor("Offer/LastChance");
  EXPECT_TRUE(box.ShowLastChanceAlert());
  // On the last chance closing does not leave at once but asks first, and the price behind the
  // question is out of reach meanwhile.
  driver.Tap("KeysBoxAlert/Panel/Close");
  EXPECT_FALSE(driver.Sees("Offer/Answers/Price"));
  driver.TapTwice("ExitAlert/Answers/Stay");
  EXPECT_EQ(Held(CurrencyType::Hard), crystals) << "A double tap on staying does not buy it";
  driver.Key("Escape");
  driver.Tap("ExitAlert/Answers/Exit");
  driver.WaitForNo("KeysBoxAlert");
  // Leaving gives the keys up: the box is empty and the player's own keys have not grown.
  EXPECT_EQ(box.Count(), 0);
  EXPECT_EQ(Held(CurrencyType::Keys), keys);
}

TEST_F(ModesTest, APromotionIsShownAndItsRewardTakenOnce) {
  // Enough spending for a promotion, which the home page then has to announce by itself.
  Shop().Status().NoteSpending(StatusRequirementsType::HardCurrency, 60);
  const double gold = Held(CurrencyType::Soft);
  OpenHome();
  driver.WaitFor("PlayerStatus");
  EXPECT_FALSE(Shop().Status().IsRequiredShowAlert());
  EXPECT_THAT(driver.Text("Badges/Next"), HasSubstr("BRONZE"));
  // Counts from the status just reached and not from the start, so it shows 10 and not the 60 that
  // were spent.
  EXPECT_EQ(driver.Text("PlayerStatus/Panel/Progress"), "10/200");
  driver.Tap("Rewards/Take");
  // The wait takes the place of the button, so the reward of 100 gold cannot be taken a second
  // time right away.
  driver.WaitFor("Rewards/Wait");
  EXPECT_EQ(Held(CurrencyType::Soft), gold + 100);
}

TEST_F(ModesTest, TheTopStatusHasNoNextOneAndOpensItsChest) {
  Shop().Status().OverrideStatus(StatusType::Diamond);
  Open(RoutKeys::Hub::playerStatus);
  EXPECT_FALSE(driver.Sees("Badges/Next"));
  EXPECT_FALSE(driver.Sees("PlayerStatus/Panel/Progress"));
  EXPECT_EQ(driver.Text("Modifier"), "+20%");

  // A second view of the same status, made by hand outside the screen. It is not told about the
  // tap, so its notification can only go out if it follows the status itself.
  engine::Object& panel = engine::Instantiate("kit/status/panel");
  panel.Get<AdvancedPlayerStatusContainer>().Init(Shop().Status());
  EXPECT_EQ(panel.Child("UpperText")->Get<engine::ui::Label>().Text(), "YOU HAVE THE HIGHEST STATUS!");
  EXPECT_TRUE(panel.Child("Info/Notification")->IsSwitchedOn());
  driver.Tap("Rewards/Take");
  driver.WaitUntil(
      [] {
        // Compares the identifier of the current route, as the chest opens as a screen of its own.
        return The<IRouter>().CurrentRout().Get()->Data()->identifier == RoutKeys::Hub::chestRewards.Text();
      },
      "the chest");
  EXPECT_FALSE(panel.Child("Info/Notification")->IsSwitchedOn());
}

TEST_F(ModesTest, EnergyThatHasComeBackIsNotSold) {
  OpenHell();
  while (Hell().SpendEnergy()) continue;
  driver.Tap("Bar/Restore");
  driver.WaitFor("HellModeRefill");
  // Lets two hours pass within the running game, unlike Restart, so the open window has to notice
  // the refilled energy and close by itself.
  game.BeAway(2 * app::kHour);
  driver.WaitForNo("HellModeRefill");
  EXPECT_EQ(driver.Text("Attack/Energy"), "3/3");
}

TEST_F(ModesTest, TheGoldBonusAddsUpWhatIsInForce) {
  The<GoldBonusManager>().AddGoldBonusTime(2 * 3600);
  driver.Wait(1.5f);
  driver.Tap("Right/GoldBonus");
  driver.WaitFor("GoldBonusAlert");
  EXPECT_EQ(driver.Text("Panel/Location/Value"), "×2.2");
  EXPECT_EQ(driver.Text("Panel/GoldBonus/Value"), "+0.5");
  // Compared with the label of the battle button rather than with a number, so the two screens
  // cannot disagree about the sum.
  EXPECT_EQ(driver.Text("Panel/Sum/Value"), driver.Text("Battle/Rewards/FactorText"));
  // Two hours minus the few seconds since the bonus was added: the check holds while 50 to 59
  // seconds are shown.
  EXPECT_THAT(driver.Text("Panel/GoldBonus/Words/Clock"), HasSubstr("01:59:5"));
  EXPECT_FALSE(driver.Sees("Panel/Madness"));
}

TEST_F(ModesTest, ABonusThatRunsOutWhileThePlayerLooksIsNoLongerCounted) {
  const std::string without = driver.Text("Battle/Rewards/FactorText");
  // Eight seconds are long enough to open the alert while the bonus is in force and short enough
  // to see it run out there.
  The<GoldBonusManager>().AddGoldBonusTime(8);
  driver.Wait(2.5f);
  EXPECT_NE(driver.Text("Battle/Rewards/FactorText"), without);
  driver.Tap("Right/GoldBonus");
  driver.WaitFor("GoldBonusAlert/Panel/GoldBonus");
  driver.WaitForNo("GoldBonusAlert/Panel/GoldBonus");
  // The sum in the open alert has to go back as well, not just the button behind it.
  EXPECT_EQ(driver.Text("Panel/Sum/Value"), without);
  EXPECT_EQ(driver.Text("Battle/Rewards/FactorText"), without);
}

TEST_F(ModesTest, ABonusIsPaidOnceAlsoAfterItHasRunOut) {
  const auto shopBonus = [] {
    return The<GBonusUpgradeManager>().GetShopCurrencyUpgradePercent(CurrencyType::Soft);
  };
  // Searches again at each call instead of keeping the row, as the rows may be rebuilt when a
  // bonus starts or ends. Hidden rows are skipped, and a missing one stops the test with a clear
  // message.
  const auto merchant = [&]() -> engine::Object& {
    for (engine::Object* row : driver.FindAll("GlobalBonuses/Panel/Rows/Row")) {
      if (row->IsActive() && row->Child("Title")->Get<engine::ui::Label>().Text().starts_with("Merchant"))
        return *row;
    }
    throw std::runtime_error("The merchant has no row");
  };
  driver.Tap("Left/Bonuses");
  driver.WaitFor("GlobalBonuses");
  // The second round buys the same bonus after it has run out. It has to cost 10 once more, not
  // nothing and not double, and its effect must start from 0 again.
  for (int round = 0; round < 2; ++round) {
    driver.Wait(1);
    const double crystals = Held(CurrencyType::Hard);
    EXPECT_EQ(shopBonus(), 0);
    merchant().Child("Pay")->Get<UIButton>().OnClickCallback();
    driver.Wait(1.5f);
    EXPECT_EQ(Held(CurrencyType::Hard), crystals - 10);
    EXPECT_FLOAT_EQ(shopBonus(), 0.2f);
    EXPECT_FALSE(merchant().Child("Pay")->IsActive());
    EXPECT_TRUE(merchant().Child("Progress")->IsActive());
    // Longer than the bonus lasts, as the next round begins by expecting it gone.
    game.BeAway(1900);
  }
  const float before = The<GBonusUpgradeManager>().GetCurrencyUpgradePercent(CurrencyType::Soft);
  driver.Tap("GlobalBonuses/Panel/Answers/Reward");
  driver.Wait(0.5f);
  // Measured against the value before, so other bonuses on gold do not matter.
  EXPECT_FLOAT_EQ(The<GBonusUpgradeManager>().GetCurrencyUpgradePercent(CurrencyType::Soft), before + 0.5f);
  auto& reward = driver.Get("GlobalBonuses/Panel/Answers/Reward").Get<UIButton>();
  EXPECT_FALSE(reward.IsInteractable()) << "it would give nothing";
  // After this absence the bonus is over, and the same button, not a new one, has to become usable
  // again.
  game.BeAway(700);
  driver.Wait(0.5f);
  EXPECT_TRUE(reward.IsInteractable());
}

TEST_F(ModesTest, ABattleShowsTheGoldBonusThatItsButtonHasPromised) {
  const std::string before = driver.Text("Rewards/FactorText");
  driver.Tap("Left/Bonuses");
  driver.Tap("GlobalBonuses/Panel/Answers/Reward");
  driver.Wait(0.5f);
  driver.Key("Escape");
  driver.WaitForNo("GlobalBonuses");
  const std::string promised = driver.Text("Rewards/FactorText");
  EXPECT_NE(promised, before) << "the town crier adds to it";
  driver.Tap("Home/Page/Battle");
  game.WaitForBattle();
  // The label in the battle has no sign of its own, so it is added before the two texts are
  // compared.
  EXPECT_EQ("×" + driver.Text("LocationBonus"), promised);
  // The bonus ends in the middle of the battle, and the label there has to follow at once instead
  // of keeping the promised value.
  game.BeAway(700);
  driver.Wait(0.2f);
  EXPECT_EQ("×" + driver.Text("LocationBonus"), before) << "its time is over";
}

TEST_F(ModesTest, TheDebugScreenCreditsOnceAtItsSecondOpeningAndIgnoresNonsense) {
  // Has to be set before the home page is opened, which then shows the debug button.
  The<MainConfig>().debugMode = true;
  OpenHome();
  driver.Tap("Home/Page/Debug");
  driver.Tap("HubDebug/Header/Bar/Back");
  // Opens the screen a second time on purpose: if the first opening left its listeners behind, one
  // tap would credit twice.
  driver.Tap("Home/Page/Debug");
  driver.WaitFor("HubDebug");
  const double gold = Held(CurrencyType::Soft);
  // Only the last entry is a usable whole number. Nothing, words, a fraction and a number too
  // large for 64 bits have to add nothing, so the sum of five taps is exactly 700.
  for (const char* typed : {"", "many", "1.5", "99999999999999999999", "700"}) {
    Enter("Currency/Line1/Input", typed);
    driver.Tap("Currency/Line2/Add");
  }
  EXPECT_EQ(Held(CurrencyType::Soft), gold + 700);
  // Uses the 700 that still stands in the field, this time as the new amount and not as an
  // addition.
  driver.Tap("Currency/Line2/Set");
  EXPECT_EQ(Held(CurrencyType::Soft), 700);

  Enter("Rows/Location/Line1/Input", "0");
  TapInList("Line1/Pass");
  EXPECT_EQ(Story().LastPassedLocation(), 0);
  TapInList("AllToMax");
  EXPECT_TRUE(The<MetaState>().PropertiesInfo()->Properties().front().second->IsMaxLevel());
  TapInList("Lend");
  EXPECT_TRUE(The<HeroesState>().IsOpen("paladin"));
}

TEST_F(ModesTest, TheDebugScreenExportsItsTables) {
  const auto copied = [] { return The<engine::Clipboard>().Text(); };
  Open(RoutKeys::Hub::debug);
  TapInList("CopyPacks");
  // One or more lines of exactly six whole numbers, each line ended by a line break.
  EXPECT_THAT(copied(), testing::MatchesRegex("([0-9]+(,[0-9]+){5}\n)+"));
  EXPECT_THAT(copied(), testing::StartsWith("1,100,"));  // at the first location's own rate
  Enter("HellWaves/Line1/Input", "1");
  // The upper end is not included: from 1 to 3 gives two waves, numbered 0 and 1 in the table,
  // with two lines each. From 1 to 1 is therefore empty, and the clipboard has to be emptied too
  // instead of keeping the old table.
  Enter("HellWaves/Line1/SecondInput", "3");
  TapInList("CopyWaves");
  EXPECT_THAT(copied(), testing::MatchesRegex("0,0,[0-9.,]+\n0,1,[0-9.,]+\n1,0,[0-9.,]+\n1,1,[0-9.,]+\n"));
  Enter("HellWaves/Line1/SecondInput", "1");
  TapInList("CopyWaves");
  EXPECT_EQ(copied(), "");
}

TEST_F(ModesTest, NoButtonOfTheDebugScreenFails) {
  Open(RoutKeys::Hub::debug);
  // The buttons are collected before the first is pressed, including hidden ones if the flag asks
  // for them, and pressed by their callbacks, so a screen opened by one cannot cover the next.
  for (UIButton* button : driver.Get("HubDebug/Body").AllBelow<UIButton>(true)) {
    button->OnClickCallback();
    driver.Step(2);
  }
  // Shows that the presses had an effect: one of them has asked for this screen.
  driver.WaitFor("PlayerStatus");
}

TEST_F(ModesTest, TheBattlesDebugScreenHurtsTheCastleAndKillsOnlyWhomItIsAskedTo) {
  using namespace Components;
  The<MainConfig>().debugMode = true;
  game.StartBattle(0);
  driver.Wait(2);
  World& world = The<Systems::IGameController>().GetWorld();
  // Generic because the two filters below have different types. It goes through the filter at each
  // call, so it sums up whoever is in the world at that moment.
  const auto healthOf = [](const auto& filter) {
    float sum = 0;
    for (Entity each : filter) sum += each.Get<Health>().currentValue;
    return sum;
  };
  const Filter<MainCastleTag, Health> castles(world);
  const Filter<HeroTag, Health> heroes(world);
  // The pause comes before the first measurement, so that no enemy changes the health between the
  // two and the loss is exactly the 100 typed in.
  driver.Tap("Page/Pause");
  driver.TapText("Debug");
  driver.WaitFor("BattleDebug");
  const float before = healthOf(castles);
  Enter("Rows/Castle/Line1/Input", "-100");
  driver.Tap("AddHealth");
  driver.Tap("KillAllies");
  // The heroes must outlive the button for the allies; only their own button brings them to 0.
  EXPECT_GT(healthOf(heroes), 0);
  driver.Tap("KillHeroes");
  EXPECT_EQ(healthOf(heroes), 0);
  EXPECT_FLOAT_EQ(healthOf(castles), before - 100);
  driver.Tap("BattleDebug/Header/Bar/Back");
  driver.WaitFor("GiveUp");
}

}  // namespace
}  // namespace Tovaru::Game
