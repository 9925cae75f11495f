// A new player's first day, and his return. He taps, types and waits; the game's insides are only read, to
// see that it has all counted. No number of the tuning is known here: when he loses, he buys strength.
#include <gmock/gmock.h>

#include "app/testing/played_game.h"
#include "clans/core/clan_core.h"
#include "clans/events/events_core.h"
#include "engine/core/text.h"
#include "engine/render/window.h"
#include "framework/core/battle_passes.h"
#include "framework/core/tqgc.h"
#include "game/battle/flow/lifecycle/battle_manager.h"
#include "game/bonuses/labs/labs_upgrade_manager.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/heroes/heroes_state.h"
#include "game/meta/mine/mine_manager.h"
#include "game/meta/offers/offers_manager.h"
#include "game/meta/slots/slots_state.h"
#include "game/meta/story/storyline_state.h"
#include "game/meta/tutorial/tutorial_state.h"
#include "game/meta/upgrades/meta_upgrade_manager.h"

namespace Tovaru::Game {
namespace {

using engine::Json;
using testing::Contains;
using testing::Not;

// The first number is how many battles he fights before the rest of the day begins. The second is
// the count at which FightOn gives up. The clan's battle and the one after his return raise the
// same counter, so the first number must stay well below the second.
constexpr int kBattles = 10, kMostBattles = 25;
// Ten steps of 0.1 seconds make one second of battle.
constexpr int kFramesASecond = 10;  // of battles: a slow machine's
constexpr const char* kGreeting = "Good evening, all";
constexpr const char* kPromoCode = "WELCOME";

// ---- What can be read ----

double Held(CurrencyType type) { return The<MetaCurrencyManager>().GetCurrency(type); }
double Crystals() { return Held(CurrencyType::Hard); }
int32_t DamageLevel() { return The<MetaUpgradeManager>().GetProperty("damage")->Level(); }
int32_t ResearchLeft() { return The<LabsUpgradeManager>().LevelsLeftToResearch(); }
bool IsInTutorial() { return !The<TutorialState>().IsComplete(); }

// An open hero counts for one and its spare cards are added: a hero with 4 cards gives 5. So a
// chest raises the sum whether it brings a new hero or more cards of a known one.
int32_t HeroCards() {
  int32_t cards = 0;
  for (const HeroSaveData& hero : The<HeroesState>().HeroesOpen()) cards += 1 + hero.countCards;
  return cards;
}

std::vector<std::string> RunningOffers() {
  std::vector<std::string> ids;
  for (const RunningOffer& each : The<OffersManager>().Running()) ids.push_back(each.activation.Id);
  return ids;
}

// Throws when no pass has started, so callers may use the reference without a check.
auto& Pass() {
  for (auto* pass : The<GameCore::Features::BattlePass::IBattlePasses>().Instances()) {
    if (pass->IsBattlePassStarted()) return *pass;
  }
  throw std::runtime_error("No pass runs");
}

// What no time away may change.
Json Belongings() {
  // The clan and the pass are read without a check, so this may be called only once he has joined
  // a clan and while a pass runs.
  Json all = Json::Object({{"locations", The<ActivitiesState>().Storyline().LastPassedLocation()},
                           {"cards", HeroCards()},
                           {"slots", engine::Write(The<SlotsState>().HeroesSelect())},
                           {"pass", Json::List({Pass().Id(), Pass().Level(), Pass().Points()})},
                           {"clan", Clans::Core()->State().Clan()->Id}});
  for (const auto& [name, currency] : EnumNames(CurrencyType())) {
    if (currency != CurrencyType::Battle && currency != CurrencyType::VersusStars)
      all.Set(name, Held(currency));
  }
  for (const auto& [key, property] : The<MetaUpgradeManager>().State().PropertiesInfo()->Properties())
    all.Set(key.Text(), property->Level());
  return all;
}

class Journey : public testing::Test {
 protected:
  // The body runs before the members are destroyed, so the game is still there to be read. The
  // texts are printed only when the test has failed.
  ~Journey() override {
    EXPECT_FALSE(HasFailure()) << "He last saw: " << engine::Join(Screen().Texts(), " | ");
  }

  // ---- His hands ----

  engine::Driver& Screen() { return *game.driver; }
  void Tap(const std::string& name) {
    Screen().Tap(name);
    Screen().Skip(1);
  }
  // When there is nothing to tap it returns false at once and no time passes. After a tap the game
  // has gone on by 0.6 seconds, so callers must look at the screen anew.
  bool TapIfThere(const std::string& name) {
    const auto point = Screen().PointToTap(name);
    if (!point) return false;
    Screen().TapAt(*point);
    Screen().Skip(0.6);
    return true;
  }
  void ScrollAndTap(const std::string& name) {
    Screen().ScrollTo(name);
    Tap(name);
  }
  void Back() {
    Screen().Key("Escape");
    Screen().Skip(1);
  }
  void Pay() { Tap("LocalStore/Panel/Answers/Buy"); }

  // He follows the tutorial's finger, turns a chest's cards, and puts aside whatever else is in the way.
  void StepHomewards() {
    // One tap at most for each call, since a tap may change the whole screen. The tutorial's
    // finger comes first, as it may be the one way on.
    for (const char* way : {"Target", "Stage/Double", "Stage/Next", "ChestRewards/Close",
                            "ChestRewards/Continue", "Answers/Take"}) {
      if (TapIfThere(way)) return;
    }
    // Here waiting is right: nothing can be tapped, the battle's end is on show, or he is home
    // already. Without this he would press Escape at home or during the end of a battle.
    if (Screen().Tappable().empty() || Screen().Sees("EndBattle") || Screen().CanTap("Home/Page/Mine"))
      return;
    if (!TapIfThere("TabBar/Tabs/BattleTab")) Back();
  }
  // Until nothing more opens by itself. Should he get home on the way, the door leads back.
  void GetTo(const std::string& name, const std::string& door = "BattleTab") {
    // The goal must be tappable, with no finger on the screen, in five looks running, 0.6 seconds
    // apart; one bad look starts the count again. The wait with a limit of 0 is there to fail with
    // a message once the patience of 100 is used up.
    for (int patience = 100, calm = 0; calm < 5; Screen().Skip(0.6)) {
      Screen().WaitUntil([&] { return --patience > 0; }, "a way to " + name, 0);
      calm = Screen().CanTap(name) && !Screen().Sees("Target") ? calm + 1 : 0;
      // At home StepHomewards may find nothing to do. If a popup has led him there from the
      // castle, it is the door, such as CastleTab, that brings him back to the goal.
      if (calm == 0 && !(Screen().CanTap("Home/Page/Mine") && TapIfThere(door))) StepHomewards();
    }
  }
  void GoHome() { GetTo("Home/Page/Mine"); }
  void Open(const std::string& name) {
    // Going home first lets a step of the day begin from whatever screen the last one left.
    GoHome();
    Tap(name);
  }

  // ---- Battles ----

  void Defend() {
    Screen().WaitUntil([] { return The<BattleManager>().IsBattle(); }, "the battle");
    const auto isOver = [] { return !The<BattleManager>().IsBattle(); };
    // Counts rounds of one second of steps. A tap lets a further 0.6 seconds pass, so the game's
    // own clock may run ahead of it.
    for (int second = 0; !isOver(); ++second) {
      Screen().WaitUntil([&] { return second < app::kHour; }, "the end of the battle", 0);
      for (int frame = 0; frame < kFramesASecond; ++frame) game.program->Step(1.0f / kFramesASecond);
      if (isOver() || TapIfThere("Target") || second % 4 != 0) continue;
      // Every fourth round he tries to buy, and the rows take turns: round 0 gives row 0, round 4
      // row 1, round 8 row 0 again. If he can't buy and the battle is paused, something lies over
      // it, and Back puts it away.
      if (!TapIfThere(engine::Format("Rows/Row[{0}]/Buy", second / 4 % 2)) &&
          The<BattleManager>().IsPausing())
        Back();
    }
    ++battles;
    // Kept for the next FightOn, which buys strength first if this battle was lost.
    hasWon = The<BattleState>().Info()->Result().Get() == BattleResult::Win;
  }

  void FightOn() {
    // An ASSERT leaves only this method. Callers have to look for a fatal failure themselves, or
    // they would go on calling it.
    ASSERT_LT(battles, kMostBattles) << "He does not get on";
    if (!hasWon && !IsInTutorial()) BuyStrength();
    for (int patience = 100; !The<BattleManager>().IsBattle(); Screen().Skip(0.6)) {
      ASSERT_GT(--patience, 0) << "No battle begins: " << engine::Join(Screen().Texts(), " | ");
      // A waiting reward is taken before the battle button is tried. If neither is there, one step
      // homewards is made and the screen is looked at again.
      if (!TapIfThere("Home/Page/TakeReward") && !TapIfThere("Home/Page/Battle")) StepHomewards();
    }
    Defend();
  }

  // ---- The shop and the castle ----

  void BuyCrystals() {
    const double before = Crystals();
    Open("ShopTab");
    ScrollAndTap("Crystals/Items/Card6/Real");
    Pay();
    EXPECT_GT(Crystals(), before);
  }

  void BuyGold() {
    const double before = Held(CurrencyType::Soft);
    Open("ShopTab");
    ScrollAndTap("Gold/Items/Card5/Price");
    EXPECT_GT(Held(CurrencyType::Soft), before);
  }

  void UpgradeCastle() {
    Open("CastleTab");
    for (const char* tab : {"DefenceTab/Button", "AttackTab/Button"}) {
      TapIfThere(tab);
      // The two rows take turns, so each gets at most 8 of the 16 tries. The first button that
      // can't be tapped ends the tab, even if the other row could still be bought.
      for (int i = 0; i < 16; ++i) {
        if (!TapIfThere(engine::Format("Rows/Row[{0}]/Line/Buy", i % 2))) break;
      }
      // Closes what the purchases may have opened and returns to the castle, so that the next tab
      // can be reached.
      GetTo("CardsButton", "CastleTab");
    }
  }

  void BuyStrength() {
    BuyCrystals();
    BuyGold();
    UpgradeCastle();
  }

  // ---- His first day ----

  void LearnTheGame() {
    The<engine::Window>().SetDrawing(false);
    Screen().WaitFor("Target");
    // The first slot is empty until the tutorial has given him a hero, so he fights at least once
    // and goes on until it is filled.
    do {
      ASSERT_NO_FATAL_FAILURE(FightOn());
    } while (The<SlotsState>().HeroesSelect().at(0).empty());
  }

  void GetStronger() {
    const int32_t level = DamageLevel();
    BuyStrength();
    EXPECT_GT(DamageLevel(), level);
  }

  void OpenAChest() {
    const int32_t cards = HeroCards();
    Open("ShopTab");
    ScrollAndTap("Chests/Card3/Price");
    Screen().WaitFor("ChestRewards");
    // On the way home StepHomewards turns the cards and closes the chest, so no taps for that are
    // needed here.
    GoHome();
    EXPECT_GT(HeroCards(), cards);
  }

  void PutASecondHeroIntoASlot() {
    const std::string first = The<SlotsState>().HeroesSelect().at(0);
    const auto heroes = The<HeroesState>().HeroesOpen();
    const auto second = std::ranges::find_if(heroes, [&](auto& hero) { return hero.keyHero != first; });
    // Must stop here if no other hero is found, as the lines below read through the iterator.
    ASSERT_NE(second, heroes.end()) << "His chests held only one hero";
    Open("HeroesTab");
    Tap("Slot[1]/Buy");
    ScrollAndTap(second->keyHero + "/Select");
    ScrollAndTap(second->keyHero + "/Panel/Choose");
    EXPECT_EQ(The<SlotsState>().HeroesSelect().at(1), second->keyHero);
  }

  void BeginAResearch() {
    BuyGold();
    Open("CastleTab");
    TapIfThere("AttackTab/Button");
    ScrollAndTap("Attack/Scroll/Content/NextGroup/Open");
    GetTo("LabTab/Button", "CastleTab");
    Tap("LabTab/Button");
    Tap("Row[0]/Idle/Research");
    // The test counts on this research having begun: after two days it expects one level fewer to
    // be left.
    Screen().WaitFor("Row[0]/Running");
  }

  void TakeAQuestsReward() {
    Open("QuestButton");
    Tap("Buttons/OneTime");
    // The two currencies are added up, so the check holds whichever of them the quest pays.
    const double before = Crystals() + Held(CurrencyType::Soft);
    Tap("Row[0]/TakeButton");
    EXPECT_GT(Crystals() + Held(CurrencyType::Soft), before);
  }

  void TakeWhatTheDayHasEarned() {  // or it is paid while he is away
    Open("QuestButton");
    Tap("Buttons/Daily");
    while (Screen().Sees("Row[0]/TakeButton/Take")) Tap("Row[0]/TakeButton");
  }

  void BuyAnOffer() {
    const std::vector<std::string> offered = RunningOffers();
    const double before = Crystals();
    Open("MiniOffer[0]");
    Tap("OfferScreen/Page/Card/Panel/RealBuyButton");
    Pay();
    GoHome();
    EXPECT_GT(Crystals(), before);
    // The offer that ran before and is gone now is the one he bought: with a and b before and b
    // after, it is a. The name is kept, as the test checks after his return that it does not run
    // again.
    for (const std::string& id : offered) {
      if (std::ranges::count(RunningOffers(), id) == 0) boughtOffer = id;
    }
    EXPECT_NE(boughtOffer, "");
  }

  void TakeAPassReward() {
    GoHome();
    if (!TapIfThere("Banners/BigBattlePass")) Tap("Banners/BattlePass");
    // Stage[0] holds the reward of level 1. A player still on that level has to buy the stage
    // before he can take it.
    if (Pass().Level() == 1) {
      Tap("Stage[0]/Body/Skip");
      Tap("Answers/PurchaseButton");
      Screen().WaitForNo("StageSkip");
    }
    ScrollAndTap("Stage[0]/Body/Free/RewardContainer/Actions/TakeButtonContainer/TakeButton");
    EXPECT_TRUE(Pass().CheckRewardTaken({.Level = 1}));
  }

  double EnterThePromoCode() {  // returns the crystals that it has brought
    const double before = Crystals();
    Open("Home/Page/SettingsButton");
    ScrollAndTap("CouponButton");
    Screen().Type("Entry/Input", kPromoCode);
    Tap("ApplyButton");
    Screen().Skip(2);
    // Optional, because the code is entered a second time after his return, when it must bring
    // nothing.
    TapIfThere("Answers/Take");
    return Crystals() - before;
  }

  void JoinAClanAndSayHello() {
    Open("ClansTab");
    Screen().Type("Newcomer");
    Tap("SaveButton");
    Screen().WaitForText("Recommended for you");
    for (const char* name : {"Clan[0]", "JoinButton", "Answers/Ok"}) Tap(name);
    // Later steps and Belongings read his clan without a check, so joining is made certain here.
    ASSERT_TRUE(Clans::Core()->State().IsUserInClan());
    Screen().Key("Return");
    Screen().Type(kGreeting);
    Screen().Key("Return");
    Screen().Skip(2);
    GetTo("Versus/Card", "ClansTab");
    EXPECT_TRUE(Screen().SeesText(kGreeting));
  }

  void FightForTheClan() {
    for (const char* name : {"Versus/Card", "VersusTutorial/Panel/Foot/Ok", "Point1", "Actions/Attack"})
      Tap(name);
    // The taps above have started the battle, so Defend is called directly. FightOn would look for
    // the home page's button and might buy strength first.
    Defend();
    EXPECT_TRUE(hasWon);
    GetTo("Point2");
    EXPECT_GT(Clans::FindVersusEvent()->Data()->UserPoints.Of(Clans::Core()->State().User()->Id).At(1), 0);
  }

  // ---- His return ----

  void ComeBackAfter(double seconds) {
    GoHome();
    game.Leave();
    game.Restart(seconds);
    The<engine::Window>().SetDrawing(false);
    // The start screen has to be gone before GoHome begins to look for things to tap.
    Screen().WaitUntil([this] { return !Screen().Find("Root/Start"); }, "the start");
    GoHome();
  }

  void EmptyTheFullMine() {
    const IMineManager& mine = The<IMineManager>();
    EXPECT_EQ(mine.SoftCurrent(), mine.SoftCurrentMaxCapacity());
    // Added up before the tap, because taking the gold empties the mine that is read here.
    const double gold = Held(CurrencyType::Soft) + mine.SoftCurrent();
    Open("Home/Page/Mine");
    Tap("Shaft/Take");
    // One piece may be missing: with 500 held and 120 in the mine, 619 is enough.
    EXPECT_GE(Held(CurrencyType::Soft), gold - 1);
  }

  void TakeTheWarsPrize() {
    const double before = Crystals();
    Open("Left/Events");
    ScrollAndTap("Take");
    Tap("VersusPrize/Panel/Foot/Ok");
    EXPECT_GT(Crystals(), before);
  }

  void FindHisGreetingInTheChat() {
    GetTo("MyClanTab", "ClansTab");
    // The loop ends quietly after 100 notches, so the check below it is what fails when the
    // greeting is not found.
    for (int notches = 0; notches < 100 && !Screen().SeesText(kGreeting); ++notches) {
      Screen().Wheel("View/List", 1);
      Screen().Skip(0.6);
    }
    EXPECT_TRUE(Screen().SeesText(kGreeting));
  }

  app::PlayedGame game{{.player = TestPlayer::New}};
  int battles = 0;
  // Starts as true so that he does not buy strength before he has lost a battle.
  bool hasWon = true;
  std::string boughtOffer;
};

TEST_F(Journey, ANewPlayerTriesEverythingAndFindsItAllAgainTwoDaysLater) {
  LearnTheGame();
  GetStronger();
  while (!HasFatalFailure() && (battles < kBattles || IsInTutorial())) FightOn();
  // A fatal failure ends the loop above, since a FightOn that gives up counts no battle and the
  // loop would never end. This check also stops the day for failures that were not fatal.
  ASSERT_FALSE(HasFailure());

  BuyCrystals();
  BuyAnOffer();
  OpenAChest();
  PutASecondHeroIntoASlot();
  TakeAQuestsReward();
  TakeAPassReward();
  EXPECT_GT(EnterThePromoCode(), 0);
  JoinAClanAndSayHello();
  FightForTheClan();
  BeginAResearch();
  TakeWhatTheDayHasEarned();

  // Taken after the last step that pays or spends, and compared before the mine and the prize
  // change the balances again.
  const Json belongings = Belongings();
  const int32_t researchLeft = ResearchLeft();
  const int64_t passSeconds = Pass().GetSecondsToEnd();
  ComeBackAfter(2 * app::kDay);

  EXPECT_EQ(Belongings().WriteIndented(), belongings.WriteIndented());
  EXPECT_FALSE(IsInTutorial());
  EXPECT_EQ(ResearchLeft(), researchLeft - 1);
  // The five minutes leave room for the time that the start and the way home take.
  EXPECT_NEAR(double(passSeconds - Pass().GetSecondsToEnd()), 2 * app::kDay, 5 * app::kMinute);
  EXPECT_TRUE(Pass().CheckRewardTaken({.Level = 1}));
  EXPECT_THAT(RunningOffers(), Not(Contains(boughtOffer)));
  EXPECT_EQ(EnterThePromoCode(), 0);
  EmptyTheFullMine();
  TakeTheWarsPrize();
  FindHisGreetingInTheChat();
  FightOn();
}

}  // namespace
}  // namespace Tovaru::Game
