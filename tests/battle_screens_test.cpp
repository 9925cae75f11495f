/*
 * Runs a whole game under a scripted driver and compares what the screen shows with what the
 * game's services hold. A test sets up waves, configs or player progress, usually starts a battle,
 * and then either taps through the driver or feeds events straight into the services. Game time
 * moves through the driver's waits, skips and steps, so the expected counts and texts depend on
 * the exact sum of waits before them. Pauses and double speed are read from the clock's scale,
 * payments from the currency managers. The fixtures share one set of helpers, while the tests of a
 * late player build their own game and wait for its home screen first.
 */
#include "tests/battle_testing.h"

#include "engine/render/skeletons.h"
#include "game/api/routes.h"
#include "game/battle/combat/damage/damage.h"
#include "game/battle/combat/skills/cooldown.h"
#include "game/battle/ui/screen/battle_canvas.h"
#include "game/core/asset_config.h"
#include "game/core/configs/chests_config.h"
#include "game/core/configs/hub_config.h"
#include "game/meta/battle_bonuses/bonus_config.h"
#include "game/meta/cards/cards_manager.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/heroes/new_board_manager.h"
#include "game/meta/rewards/take_result.h"
#include "game/meta/shop/shop_state.h"
#include "game/quests/quests_manager.h"
#include "game/quests/quests_state.h"
#include "game/quests/view/quest_view_model.h"
#include "game/ui/kit/rewards/chest_card.h"

// What the player sees and taps during a battle, at its end and at a chest.

namespace Tovaru::Game {

namespace {

using namespace Managers::Router;
using testing::ElementsAre;

// The helpers come in two kinds: those that go through the driver see what is on screen, the
// static ones ask or feed the services directly. Comparing the two is how a test tells a wrong
// display from a wrong payment.
class BattleScreenTest : public PlayedBattleTest {
 protected:
  // The waves have 600 and an empty list, so that neither enemies nor a change of wave disturb the
  // timings of a test. The half second at the end is already part of the battle's time when the
  // test goes on.
  void StartQuietBattle(size_t location = 0, size_t waves = 1) {
    SetWaves(std::vector(waves, Wave(600, {})), location);
    game.StartBattle(int32_t(location));
    Driver().Wait(0.5f);
  }
  // The result has to be set before the reward is shown. ShowReward is not awaited here, so the
  // appearance of the panel is what tells the test that it may go on.
  void Finish(BattleResult result) {
    The<BattleController>().SetBattleResult(result);
    The<BattleController>().ShowReward(0).Forget();
    Driver().WaitFor("EndBattle/Stage/Panel");
  }
  engine::Driver& Driver() { return *game.driver; }
  // Counts the widgets of one type below the battle screen at this moment. Zero is an ordinary
  // answer, and several tests wait for it to learn when an item has gone.
  template <class T>
  size_t CountShown() {
    return Driver().Get("BattleScreen").AllBelow<T>().size();
  }
  // Collects labels at any depth below the named object, in the order in which the tree yields
  // them. Expectations with ElementsAre therefore also fix the order and the absence of further
  // labels.
  std::vector<std::string> TextsOf(const std::string& name) {
    std::vector<std::string> texts;
    for (const auto* label : Driver().Get(name).AllBelow<engine::ui::Label>()) texts.push_back(label->Text());
    return texts;
  }
  // Asks only for a number to be shown at the unit. No damage is dealt, so the castle can be hit
  // as often as a test likes.
  static void Hit(Entity unit) { The<IDamageInfoContainer>().ShowInfo(DamageInfoKeys::damage, unit, 7); }
  // The 5 is what a tap on the bubble pays; the last value is the life the bubble is given.
  static void Drop(float seconds) {
    The<ITapRewardContainer>().CreateTapItem({CurrencyType::Battle, 1, 5, seconds}, {2, 2, 0});
  }
  static double Iron() { return The<BattleCurrencyManager>().GetCurrency(CurrencyType::Battle); }
  static double Gold() { return The<MetaCurrencyManager>().GetCurrency(CurrencyType::Soft); }
  // 0 stands for a held battle, 1 for normal and 2 for double speed.
  static float TimeScale() { return The<engine::Clock>().TimeScale(); }
  static IRouter& Router() { return The<IRouter>(); }
};

TEST_F(BattleScreenTest, TheNumbersOfOneUnitFollowEachOtherAndWaitInAPause) {
  StartQuietBattle();
  const Entity other = CreateEntity(GetWorld(), EntityType::Battle).Replace(Position{{3, 0, 0}});
  const Entity gone = CreateEntity(GetWorld(), EntityType::Battle).Replace(Position{});
  // Five numbers are asked for in the same moment: three for the castle, one for each of the
  // others. The castle's have to queue, and the one of the destroyed unit must drop out, which
  // leaves 2 on screen at first and 4 in the end.
  for (Entity unit : {Castle(), Castle(), Castle(), other, gone}) Hit(unit);
  gone.Destroy();
  Driver().Wait(0.1f);
  EXPECT_EQ(CountShown<DamageInfoItem>(), 2);
  Battles().SetPauseState(true);
  // A second is longer than the whole remaining show, so an unchanged count proves that both the
  // queue and the fading stand still.
  Driver().Wait(1);
  EXPECT_EQ(CountShown<DamageInfoItem>(), 2);
  Battles().SetPauseState(false);
  // The castle's third number completes the four about 0.3 seconds after the hits: 0.1 passed
  // before the pause and 0.2 after it.
  EXPECT_NEAR(SecondsUntil([&] { return CountShown<DamageInfoItem>() == 4; }), 0.2, 0.06);
  EXPECT_NEAR(SecondsUntil([&] { return CountShown<DamageInfoItem>() == 0; }), 0.5, 0.06);
}

TEST_F(BattleScreenTest, TheGameClosesQuietlyWhileNumbersAreShown) {
  StartQuietBattle();
  // After 0.1 seconds some of the castle's three numbers are still waiting, so the restart meets
  // both shown and queued ones.
  for (int i = 0; i < 3; ++i) Hit(Castle());
  Driver().Wait(0.1f);
  // Only lines written from here on are checked, so that messages of the start do not count.
  // Anything above the Info level fails the test.
  const size_t before = game.log.Lines().size();
  game.Restart();
  for (size_t i = before; i < game.log.Lines().size(); ++i)
    EXPECT_EQ(game.log.Lines()[i].level, engine::LogLevel::Info) << game.log.Lines()[i].text;
}

TEST_F(BattleScreenTest, ABubblePaysOnlyWhenItIsTapped) {
  StartQuietBattle();
  const double before = Iron();
  Drop(2.5f);
  // The bubble leaves the screen somewhat before its 2.5 seconds are up, yet must stay for more
  // than one.
  EXPECT_THAT(SecondsUntil([&] { return CountShown<TapRewardItem>() == 0; }),
              testing::AllOf(testing::Gt(1), testing::Le(2.05)));
  EXPECT_EQ(Iron(), before);
  // This one would have run out during the 5 seconds of pause if its life went on there. That it
  // can still be tapped 1.1 seconds later shows that the timer was held.
  Drop(3.5f);
  Battles().SetPauseState(true);
  Driver().Wait(5);  // nobody can tap it meanwhile
  Battles().SetPauseState(false);
  Driver().Wait(1.1f);
  Driver().Tap("TapRewards/Bubble");
  EXPECT_TRUE(Driver().SeesText("+5"));
  // The wait outlasts the bubble's life, so a second payment at its end would show up in the sum.
  Driver().Wait(5);
  EXPECT_EQ(Iron(), before + 5);
}

TEST_F(BattleScreenTest, TheTutorialGetsALivingBubbleOrNoneAndCanHideThePause) {
  StartQuietBattle();
  auto& screen = Driver().Get("BattleScreen").Get<BattleCanvas>();
  TapChanceData& iron = The<BattleRewardConfig>().tapChances.at(0);
  // The config is changed in place and the old value kept. With half a second to live a bubble is
  // no use to the tutorial, so it gets a null target; with the old value back, the same call
  // yields one.
  const float lifetime = std::exchange(iron.liveTime, 0.5f);
  EXPECT_EQ(screen.GetTriggerTarget(TutorialTriggerKey::DropTapCurrency), nullptr);
  iron.liveTime = lifetime;
  // With its timer stopped the bubble must outlive the skip of its lifetime plus 2 seconds further
  // down.
  screen.GetTriggerTarget(TutorialTriggerKey::DropTapCurrency)->GetObject().Get<TapRewardItem>().StopTimer();
  // This trigger is called for its effect, not for its target: afterwards Escape must no longer
  // pause the battle.
  screen.GetTriggerTarget(TutorialTriggerKey::HideBackButton);
  Driver().Key("Escape");
  Driver().Skip(lifetime + 2);
  EXPECT_EQ(CountShown<TapRewardItem>(), 1);
  EXPECT_FALSE(Battles().IsPausing());
}

TEST_F(BattleScreenTest, TheTutorialGetsABubbleAlsoWhereEnemiesDropNothing) {
  StartQuietBattle();
  // With no chances left there is no entry to take a reward from, and the bubble then pays 1.
  The<BattleRewardConfig>().tapChances.clear();
  auto& screen = Driver().Get("BattleScreen").Get<BattleCanvas>();
  UIButton* bubble = screen.GetTriggerTarget(TutorialTriggerKey::DropTapCurrency);
  ASSERT_TRUE(bubble);
  const double before = Iron();
  // Calls the button's handler directly, so the result does not depend on where the bubble is on
  // screen.
  bubble->OnClickCallback();
  EXPECT_EQ(Iron(), before + 1);
}

TEST_F(BattleScreenTest, ASecondBattleFindsNothingOfTheFirst) {
  StartQuietBattle();
  // With 60 seconds to live the bubble cannot run out by itself before the second battle, so only
  // closing the first one can remove it.
  Drop(60);
  The<IUnitsRewardContainer>().CreatePropReward("damage", {}, true);
  game.CloseBattle();
  StartQuietBattle();
  Hit(Castle());
  Driver().Wait(0.3f);
  // One hit must give one number. Two would mean that something from the first battle still
  // answers.
  EXPECT_EQ(CountShown<DamageInfoItem>(), 1);
  Driver().Wait(1.5f);
  EXPECT_EQ(CountShown<TapRewardItem>() + CountShown<UnitRewardItem>(), 0);
  // Escape pauses and resumes by turns. A press that was handled twice would undo itself, so the
  // sequence 0, 1, 0, 1 proves that each press acts once.
  for (const float scale : {0.0f, 1.0f, 0.0f, 1.0f}) {
    Driver().Key("Escape");
    Driver().Wait(0.5f);
    EXPECT_EQ(TimeScale(), scale);
  }
}

TEST_F(BattleScreenTest, ThePauseHoldsThroughTheWikiAndGivingUpIsADefeat) {
  StartQuietBattle();
  Driver().Tap("Page/Pause");
  // The second visit checks that closing the wiki leaves the pause as it was and not merely held
  // for one time.
  for (int visit = 0; visit < 2; ++visit) {
    Driver().Tap("More/Wiki");
    Driver().Tap("Wiki/Panel/Close");
    Driver().Wait(0.3f);
    EXPECT_EQ(TimeScale(), 0);
  }
  Driver().Tap("GiveUp");
  Driver().WaitForText("DEFEAT");
  EXPECT_TRUE(Driver().SeesText("Waves: 0 of 1"));
}

TEST_F(BattleScreenTest, TheDoubleSpeedIsTakenUpAgainInTheNextBattle) {
  The<HubConfig>().conditions.battleSpeedLocationIndex = -1;
  // Gives the player time of double speed to spend, which the next test leaves out to get the hint
  // about the shop instead.
  State().SpeedInfo().AddTimeValue(600);
  StartQuietBattle();
  Driver().Tap("Page/Speed");
  EXPECT_EQ(TimeScale(), 2);
  // Closing the battle puts the clock back to 1 but does not end the double speed, so the next
  // battle starts at 2 without a tap. Only the tap on the button in that battle makes it inactive.
  game.CloseBattle();
  EXPECT_EQ(TimeScale(), 1);
  StartQuietBattle();
  EXPECT_EQ(TimeScale(), 2);
  EXPECT_EQ(Driver().Text("Page/Speed"), "×2");
  Driver().Tap("Page/Speed");
  EXPECT_EQ(TimeScale(), 1);
  EXPECT_FALSE(State().SpeedInfo().IsActive());
}

TEST_F(BattleScreenTest, WithoutDoubleSpeedItsButtonSaysWhereToGetMore) {
  The<HubConfig>().conditions.battleSpeedLocationIndex = -1;
  StartQuietBattle();
  Driver().Tap("Page/Speed");
  Driver().WaitForText("Get some in the shop");
  EXPECT_EQ(TimeScale(), 1);
  EXPECT_FALSE(State().SpeedInfo().IsActive());
}

TEST_F(BattleScreenTest, AWaveIsTickedWhenItIsPaidAndNotBefore) {
  // The reward belongs to the wave with index 1, the same index as the item looked at below. The
  // rewards have to be in the config before the battle starts.
  SetWaves({Wave(1, {}), Wave(1, {1}), Wave(600, {})})[1].saveRewards = {Money(CurrencyType::Hard, 7)};
  game.StartBattle(0);
  const auto isTicked = [&] { return Driver().Sees("WaveItemRoot/WaveItemTemplate[1]/CompleteState"); };
  // Waves follow each other by time, so the third one (index 2) begins while the enemy of the
  // second still lives. That is the moment in which a tick would come too early.
  SecondsUntil([] { return State().Info()->CurrentWave() == 2; });
  Driver().Wait(0.5f);
  EXPECT_FALSE(isTicked());
  SlayUntil(isTicked);
  // One more step passes between the tick and the reading of the reward.
  Driver().Step();
  EXPECT_EQ(State().Info()->RewardInfo().GetCurrency(CurrencyType::Hard), 7);
}

TEST_F(BattleScreenTest, TheSidePanelCountsOnFromWhatThePlayerHad) {
  StartQuietBattle();
  const double had = The<MetaCurrencyManager>().GetCurrency(CurrencyType::Keys);
  // The reward is booked before the panel hears of it, yet the panel must start from the old
  // amount. The second one arrives after 0.7 seconds, while the first is still on its way, so the
  // text stays at the old amount both times and ends at 10 + 5 = 15 more.
  for (const double amount : {10, 5}) {
    Earnings keys;
    keys.Add(CurrencyType::Keys, amount);
    State().Info()->AddBattleReward(CurrencyType::Keys, amount);
    The<IRewardPanel>().StartView(keys, {360, 640});
    Driver().Wait(0.7f);
    EXPECT_EQ(Driver().Text("ContainerTemplate/Keys"), engine::ToText(had));
  }
  Driver().Wait(2);
  EXPECT_TRUE(Driver().Sees("ContainerTemplate/Keys/Text"));
  EXPECT_EQ(Driver().Text("ContainerTemplate/Keys"), engine::ToText(had + 15));
  // The counter is still there 2 seconds after the last look and has to be gone half a second
  // later.
  Driver().Wait(0.5f);
  EXPECT_FALSE(Driver().Sees("ContainerTemplate/Keys/Text"));
}

TEST_F(BattleScreenTest, BothCountersOfCrystalsAgree) {
  StartQuietBattle();
  Earnings crystals;
  crystals.Add(CurrencyType::Hard, 3);
  // The battle earns 3 + 4 = 7 while the panel is told of 3 twice, which makes 6. Both counters
  // must show 7, so the panel has to take its final number from what was earned and not from its
  // own sum.
  for (const double earned : {3, 4}) {  // kills pay without telling the panel
    State().Info()->AddBattleReward(CurrencyType::Hard, earned);
    The<IRewardPanel>().StartView(crystals, {360, 640});
  }
  Driver().Wait(2.5f);
  const double owned = The<MetaCurrencyManager>().GetCurrency(CurrencyType::Hard);
  EXPECT_EQ(Driver().Text("ContainerTemplate/Hard"), engine::ToText(owned + 7));
  EXPECT_EQ(Driver().Text("Currencies/CurrenciesParent/CurrencyItemTemplate[1]"), engine::ToText(owned + 7));
}

TEST_F(BattleScreenTest, ATabTellsWhatItIsForAndCoversNoUpgrade) {
  StartQuietBattle();
  Driver().Tap("Upgrades/Tabs/DefenceTab");
  Driver().Wait(0.5f);
  EXPECT_TRUE(Driver().SeesText("Keep the castle standing."));
  // The lower edge of the tip has to lie above the upper edge of the upgrades, which keeps their
  // buttons free.
  EXPECT_GT(Driver().Get("Tips/Tip").Rect().WorldBounds().y,
            Driver().Get("Upgrades").Rect().WorldBounds().High().y);

  Driver().Tap("Upgrades/Tabs/AttackTab");
  Driver().Tap("Upgrades/Tabs/DefenceTab");  // by now he knows
  EXPECT_FALSE(Driver().Find("Tips/Tip"));
  // The tip must also stay away after a restart, so that it was seen has to be stored with the
  // player and not just in the running game.
  game.Restart();
  game.WaitForHome();
  StartQuietBattle();
  Driver().Tap("Upgrades/Tabs/DefenceTab");
  EXPECT_FALSE(Driver().Find("Tips/Tip"));
}

TEST_F(BattleScreenTest, AWaveWithoutItsStatsIsSaidOnce) {
  game.AllowError("Wave 1 has no damage");
  // Only health is left among the properties, so the battle starts without a damage value. The
  // error is allowed beforehand, and the second that follows gives it time to be repeated if it
  // were reported on every frame.
  SetWaves({Wave(600, {})})[0].properties = {{"health", "", 20}};
  game.StartBattle(0);
  Driver().Wait(1);
  EXPECT_EQ(Driver().Text("Wave/Health"), "20");
  EXPECT_EQ(std::ranges::count_if(
                Driver().Lines(),
                [](const auto& line) { return line.text.find("has no damage") != std::string::npos; }),
            1);
}

TEST_F(BattleScreenTest, TheSummonStripCountsDownForOrdinarySummonsAndKnowsAReusedIdFromItsUnit) {
  StartQuietBattle();
  const auto make = [] { return CreateEntity(GetWorld(), EntityType::Battle); };
  // Kind 0 takes the picture of an enemy and kind 1 that of the castle, so that a change of unit
  // can be seen on the strip.
  const auto unitOf = [&](size_t kind) {
    return make().Replace(
        UnitData{.unitInfo = kind ? Castle().Get<UnitData>().unitInfo : State().EnemyArmy().Units().front()});
  };
  const Entity timer = make();
  timer.Get<CooldownTrigger>().Init(5, 0, true, true);
  timer.Get<CooldownTrigger>().CreateTimer(timer, GetWorld(), EntityType::Battle);
  const Entity first = unitOf(0);
  // Three slots share the timer, but one carries a different pair of flags and one has a unit with
  // the dog's tag. Only the first is ordinary, hence one countdown, which reads about 4 after 1 of
  // 5 seconds.
  const Entity skill = make().Replace(
      SummonedUnits{{{first, timer}, {unitOf(0), timer, false, true}, {unitOf(0).Add<DogMopsTag>(), timer}}});
  Driver().Wait(1);
  ASSERT_EQ(CountShown<CountdownItem>(), 1);
  EXPECT_NEAR(std::stof(Driver().Text("Summons/Template")), 4, 0.1);

  // Compares sprites by address, with null for an image that has none.
  const auto pictures = [&] {
    std::vector<const void*> shown;
    for (const auto* image : Driver().Get("Summons/Template").AllBelow<engine::ui::Image>())
      shown.push_back(image->GetSprite() ? &*image->GetSprite() : nullptr);
    return shown;
  };
  // The picture must follow the new unit although its id is the old one. A strip that remembered
  // pictures by id alone would keep showing the enemy.
  const auto before = pictures();
  first.Destroy();
  skill.Get<SummonedUnits>().slots[0].unit = unitOf(1);  // it gets the id that has just become free
  Driver().Wait(1);
  EXPECT_NE(pictures(), before);
  // 1 + 1 + 3.2 seconds make 5.2, just past the timer's 5, so the countdown must have gone.
  Driver().Wait(3.2f);
  EXPECT_EQ(CountShown<CountdownItem>(), 0);
}

TEST_F(BattleScreenTest, MissingSummonsComeBackTogetherAndAreCountedSo) {
  StartQuietBattle();
  const auto make = [] { return CreateEntity(GetWorld(), EntityType::Battle); };
  SummonedUnits squires;
  // The timers differ on purpose: both units return when the shorter one ends, so each shows what
  // is left of 5 seconds. After half a second 4.5 remain, which reads as 5.
  for (float seconds : {9.0f, 5.0f}) {
    const Entity timer = make();
    timer.Get<CooldownTrigger>().Init(seconds, 0, true, true);
    timer.Get<CooldownTrigger>().CreateTimer(timer, GetWorld(), EntityType::Battle);
    squires.slots.push_back({make().Replace(UnitData{Castle().Get<UnitData>().unitInfo}), timer});
  }
  make().Replace(squires);
  Driver().Wait(0.5f);
  ASSERT_EQ(CountShown<CountdownItem>(), 2);
  EXPECT_THAT(TextsOf("Page/Summons"), ElementsAre("5", "5"));
}

TEST_F(BattleScreenTest, ABonusChoiceShowsWhatFitsAndHoldsTheBattleUntilOneIsChosen) {
  StartQuietBattle();
  // Holds pointers into the config, so that the chosen reward can later be compared by identity
  // and not by its values.
  std::vector<const RewardBonus*> all;
  for (const BonusItem& item : AssetConfig<BonusConfig>().bonusItems) {
    for (const RewardBonus& bonus : item.rewards) all.push_back(&bonus);
  }
  The<IBonusContainer>().ShowBonus({all.back()}, GetWorld());
  EXPECT_EQ(CountShown<BonusChoiceItem>(), 1);
  // The second offer replaces the first: 3 cards are shown and not 4, however many bonuses were
  // handed in.
  The<IBonusContainer>().ShowBonus(all, GetWorld());
  EXPECT_THAT(TextsOf("Cards/Bonus2"), ElementsAre("Bulwark", "More health"));
  EXPECT_EQ(CountShown<BonusChoiceItem>(), 3);
  EXPECT_EQ(TimeScale(), 0);
  Driver().Tap("Cards/Bonus1");
  ASSERT_EQ(All<BonusReward>().size(), 1);
  EXPECT_EQ(All<BonusReward>()[0].Get<BonusReward>().reward, all[0]);
  EXPECT_EQ(CountShown<BonusChoiceItem>(), 0);
  EXPECT_EQ(TimeScale(), 1);
}

TEST_F(BattleScreenTest, TheDogRepairsOnceAndTheBattleGoesOn) {
  StartQuietBattle();
  for (int visit = 0; visit < 2; ++visit) {
    // The castle is brought down to a tenth, and 25% of the total on top gives 0.35. A repair that
    // worked twice would give 0.6. The second visit shows that the alert can be opened again and
    // the clock runs on each time.
    Castle().Get<Health>().SetValue(Castle().Get<Health>().totalValue / 10);
    Router().GoTo(RoutKeys::Alerts::dogMopsUpgradeInfoAlert);
    Driver().WaitForText("+25%");
    EXPECT_EQ(TimeScale(), 0);
    Driver().Tap("Repair/Reward");
    EXPECT_NEAR(Castle().Get<Health>().Percent(), 0.35, 0.02);
    EXPECT_EQ(TimeScale(), 1);
    Driver().Wait(1.5f);
  }
}

TEST_F(BattleScreenTest, TheDogsOfferGivesItsLevelsForNothing) {
  // The offer and the card are both set before the battle begins. The card matters because the
  // gift must name the castle's present power with the card's effect in it.
  The<BattleRewardConfig>().dogMops->upgradesAds = {{{"damage", 3, 3}}};
  auto& cards = The<CardsManager>();
  ASSERT_TRUE(cards.EquipCard(*cards.AddCard("sharp_bolts", 1), 0));
  StartQuietBattle();
  const auto damage = State().PropertiesInfo()->GetProperty("damage");
  State().Info()->DogUpgrades().AddFreeUpgrade({"damage", damage, 0});
  const double iron = Iron();
  Router().GoTo(RoutKeys::Alerts::dogMopsUpgradeInfoAlert);
  Driver().WaitFor("Gift/Take");
  EXPECT_THAT(TextsOf("Gift/Values/Current"), ElementsAre(engine::ToText(Castle().Get<Power>().value)))
      << "with the card";
  // Taking the gift only leads on to the offer. The level stays at 0 until the offer's reward is
  // tapped, then rises by 3 without any iron being spent.
  Driver().Tap("Gift/Take");
  EXPECT_EQ(damage->Level(), 0);
  Driver().Tap("Offer/Reward");
  EXPECT_EQ(damage->Level(), 3);
  EXPECT_EQ(Iron(), iron);
  EXPECT_TRUE(State().Info()->DogUpgrades().FreeUpgrades().empty());
}

TEST_F(BattleScreenTest, TheBattleGoesOnWhenTheDogsAlertCannotOpen) {
  game.AllowError("bad optional access");
  StartQuietBattle();
  // Leaves the optional empty, so that opening the alert raises the error allowed above. The clock
  // must still run at 1 afterwards, and the old value is put back at the end.
  const auto dog = std::exchange(The<BattleRewardConfig>().dogMops, std::nullopt);
  Router().GoTo(RoutKeys::Alerts::dogMopsUpgradeInfoAlert);
  Driver().Wait(1);
  EXPECT_EQ(TimeScale(), 1);
  The<BattleRewardConfig>().dogMops = dog;
}

TEST_F(BattleScreenTest, WavesThatHaveOnlyBegunAreNoRecord) {
  SetWaves({Wave(1, {1}), Wave(1, {1}), Wave(600, {})});
  // The round with no beaten wave comes first, so the best is still 0 when the second round sets a
  // record with 2.
  for (const int32_t beaten : {0, 2}) {
    game.StartBattle(0);
    // This condition also acts each time it is asked: it kills all living enemies or gives them a
    // million health. With 0 beaten the third wave is reached by time alone, with 2 the waves
    // before it are really won.
    const auto isThere = [&] {
      for (Entity enemy : All<AITag, Health>()) enemy.Get<Health>().SetValue(beaten ? 0 : 1e6f);
      return State().Info()->CurrentWave() == 2 && State().Info()->BeatenWaves() == beaten;
    };
    SecondsUntil(isThere);
    Finish(BattleResult::Defeat);
    EXPECT_TRUE(Driver().SeesText(engine::Format("Waves: {0} of 3", beaten)));
    EXPECT_TRUE(Driver().SeesText(engine::Format("Best wave: {0}", beaten)));
    EXPECT_EQ(Driver().SeesText("New record!"), beaten > 0);
    Driver().Wait(0.5f);
    Driver().Tap("Stage/Next");
    game.WaitForHome();
    EXPECT_TRUE(Driver().SeesText(engine::Format("{0}/3", beaten)));
  }
}

TEST_F(BattleScreenTest, TheEndPaysAllOnceHoweverOftenItOpens) {
  Story().SetPassedLocation(0, true);
  // The factor has to be in place before the battle pays: 3 keys times 1.5 are 4.5, and the box is
  // expected to count 4.
  The<HubConfig>().keysBox.rewardFactor = 1.5;
  StartQuietBattle(1, 3);
  BattleResultInfo& earned = State().Info()->RewardInfo();
  earned.AddReward(CurrencyType::Soft, 300);
  earned.AddReward(CurrencyType::Keys, 3);
  // Too small an amount to be listed: the texts checked below have no entry for it.
  earned.AddReward(CurrencyType::Soft2, 0.004);
  earned.AddSkillReward(EndBattleRewardType::Alchemy, CurrencyType::Soft, 20);
  // The last is one of those that the location just won has not.
  for (const char* chest : {"wooden", "wooden", "wooden", "golden_rich"})
    earned.AddChestReward(std::make_shared<ChestTakeResult>(ChestTakeResult{chest, {}}));
  const double before = Gold();
  int closings = 0;
  const auto counting = Battles().OnCloseBattle().Subscribe([&](int32_t) { ++closings; });
  // Leaves the end screen and enters it again by the same route. Every payment checked after this
  // must be as if the screen had been opened once.
  const auto reopen = [&] {
    Router().GoBack();
    Router().GoTo(RoutKeys::Battle::endBattle, {}, false, {RoutArgKeys::Battle::EndBattle::data(true)});
    Driver().Wait(1.5f);
  };

  Finish(BattleResult::Win);
  reopen();
  EXPECT_TRUE(Driver().SeesText("Waves: 3 of 3"));
  // Chests of one kind share an entry, so three wooden ones read ×3. The 20 earned by a skill
  // stands apart from the 300 but is paid with it, which makes 320.
  EXPECT_THAT(TextsOf("RootItems"), ElementsAre("300", "3", "20", "×3", "×1"));
  EXPECT_EQ(Gold(), before + 320);
  EXPECT_FALSE(Driver().Sees("Stage/Next"));
  // Two quick taps may double only once, and only the 300: 320 + 300 = 620. The 20 of the skill is
  // not doubled. Doubling does not close the battle either.
  Driver().TapTwice("Stage/Double");
  EXPECT_EQ(closings, 0);
  reopen();
  EXPECT_EQ(Gold(), before + 620);
  EXPECT_EQ(The<ShopState>().KeysBox().Count(), 4);
  EXPECT_FALSE(Driver().Sees("Stage/Double"));

  // The button is fetched once and its handler called twice in a row, as by a double tap. The
  // battle must close a single time.
  auto& next = Driver().Get("Stage/Next").Get<UIButton>();
  next.OnClickCallback();
  next.OnClickCallback();
  EXPECT_EQ(closings, 1);
}

TEST_F(BattleScreenTest, TheEndPaysAlsoWhenItsListFails) {
  game.AllowError("The rewards of the battle cannot be listed");
  StartQuietBattle();
  State().Info()->RewardInfo().AddReward(CurrencyType::Soft, 300);
  const double before = Gold();
  // Takes away the object that lists the rewards. The step lets the removal take effect before the
  // end screen is opened, and the gold must arrive even though the list fails with one error.
  The<BattleRewardViews>().Destroy();
  Driver().Step();
  Finish(BattleResult::Win);
  EXPECT_EQ(Gold(), before + 300);
  EXPECT_EQ(Driver().Errors().size(), 1);
  Driver().Wait(0.5f);
  Driver().Tap("Stage/Next");
  game.WaitForHome();
}

TEST(LateBattleScreenTest, QuestsTellOnceOfHalfTheWayAndThenOfTheirEnd) {
  using namespace Quests;
  app::PlayedGame game({.player = TestPlayer::Late});
  game.WaitForHome();
  // Which quests are drawn is up to chance, so this draws anew until an active weekly hunt turns
  // up, and throws after 200 tries instead of going on without one. The pointer belongs to the
  // quests' state and is not used after the next reset.
  const auto drawHunt = [] {
    for (int draw = 0; draw < 200; ++draw) {
      The<QuestsManager>().ForceResetAllQuests();
      for (const Quest* quest : The<QuestsState>().QuestsByPeriod(QuestPeriodType::Weekly)) {
        if (quest->IsActiveQuest() && quest->Tasks().Id() == "hunter_kill_progress") return quest;
      }
    }
    throw std::runtime_error("No hunt is drawn");
  };
  const Quest* hunt = drawHunt();
  The<MapsDataConfig>().locations[2].waves[0].steps = {{600, {}}};
  game.StartBattle(2);  // kills on old ground count for nothing

  // What the popups of this quest say, once it has come so far. Those of others may come first.
  const auto toldAt = [&](float progress) {
    const QuestViewModel view(*hunt);
    // Kills are reported one at a time until the progress is reached, with 500 as a bound in case
    // it never is. Then the popups are read second by second, and a set is used because one popup
    // can be seen in several of them.
    for (int kill = 0; kill < 500 && view.GetProgress() < progress; ++kill)
      The<IKillEnemyEvents>().OnEvent(false);
    std::set<std::string> told;
    for (int second = 0; second < 40 && game.driver->Find("Quest/MainBody"); ++second, game.driver->Skip(1)) {
      if (!view.GetDescription().starts_with(game.driver->Text("QuestDesc"))) continue;
      told.insert(game.driver->Find("MainBody/Completed") ? "done"
                                                          : game.driver->Text("MainBody/NotCompleted"));
    }
    return told;
  };
  // The first popup comes at half the way or a little later, depending on how much one kill adds.
  // The stretch up to 0.75 must stay silent, and the end is told as done.
  EXPECT_THAT(toldAt(0.5f), ElementsAre(testing::MatchesRegex("[56][0-9]%")));
  EXPECT_THAT(toldAt(0.75f), testing::IsEmpty());
  EXPECT_THAT(toldAt(1), ElementsAre("done"));

  for (int kill = 0; kill < 9000; ++kill) The<IKillEnemyEvents>().OnEvent(true);
  // The reset puts progress back to nothing while popups of finished quests still queue. These
  // must keep the numbers they were finished with and not read 0 of something.
  The<QuestsManager>().ForceResetAllQuests();  // while others wait to be told of
  for (; game.driver->Find("Quest/MainBody"); game.driver->Skip(1)) {
    if (!game.driver->Find("MainBody/Completed")) continue;
    EXPECT_FALSE(game.driver->Text("QuestProgress").starts_with("0/")) << game.driver->Text("QuestDesc");
  }

  drawHunt();
  while (game.driver->Find("Quest/MainBody")) game.driver->Skip(1);
  // Brings quests to their end in the very moment the battle ends, when the end screen is about to
  // open. Popups must then hold back and not appear along with it.
  const auto lastKills = The<BattleManager>().OnEndBattle().Subscribe([](const BattleProgress&) {
    for (int kill = 0; kill < 9000; ++kill) The<IKillEnemyEvents>().OnEvent(true);
  });
  The<BattleController>().SetBattleResult(BattleResult::Defeat);
  The<BattleController>().ShowReward(0).Forget();
  game.driver->WaitFor("EndBattle/Stage/Panel");
  EXPECT_FALSE(game.driver->Find("Quest/MainBody")) << "under the end of the battle";
}

TEST(LateBattleScreenTest, AFallenHeroHasACountdownUntilHeIsBack) {
  app::PlayedGame game({.player = TestPlayer::Late});
  game.WaitForHome();
  game.StartBattle(0);
  game.driver->Wait(1);
  Filter<HeroTag, Health>(The<Systems::IGameController>().GetWorld()).First().Get<Health>().SetValue(0);
  game.driver->WaitFor("Hero1/Plate");
  // The remaining seconds are read from the countdown itself, so the test does not depend on how
  // long the hero's return takes.
  const float left = std::stof(game.driver->Text("Hero1"));
  game.driver->Skip(left - 1);
  EXPECT_LE(std::stof(game.driver->Text("Hero1")), 2);
  game.driver->WaitForNo("Hero1/Plate", 3);
}

// His knight shields himself as well, which is nothing to the castle.
TEST(LateBattleScreenTest, TheShieldBarRunsDownWithTheCastlesShield) {
  app::PlayedGame game({.player = TestPlayer::Late});
  game.WaitForHome();
  // Upgrades the defence until the castle's shield becomes available. The assertion ends the loop
  // when an upgrade is refused, which would otherwise go on forever.
  while (!The<MetaUpgradeManager>().IsAvailableUnitPropertyInCategory("percentShieldDamageReduction"))
    ASSERT_TRUE(The<MetaUpgradeManager>().UpgradeCategory(UnitPropertyCategoryKeys::defence, true));
  game.StartBattle(0);
  game.driver->Wait(1);
  World& world = The<Systems::IGameController>().GetWorld();
  // Half health is enough for a hero to raise a shield. The world then holds one, but the bar must
  // stay away because it belongs to the castle.
  for (Entity hero : Filter<HeroTag, Health>(world))
    hero.Get<Health>().SetValue(hero.Get<Health>().totalValue / 2);
  game.driver->Wait(1);
  EXPECT_FALSE(Filter<Shield>(world).IsEmpty());
  EXPECT_FALSE(game.driver->Find("Shield/ProgressBar"));

  const Entity castle = Filter<MainCastleTag>(world).First();
  // Reports a loss of health at the castle without a fight, which is what brings up its shield.
  castle.Get<HealthChanged>().Add(castle, -1, 2, 1);
  game.driver->WaitFor("Shield/ProgressBar/Icon");
  game.driver->Wait(1.5f);
  // A quarter has gone after 1.5 seconds, so the whole lasts about 6, and the 4.5 left fit into
  // the 4.7 allowed below.
  EXPECT_NEAR(game.driver->Get("Shield/ProgressBar").Get<engine::ui::Slider>().Value(), 0.75, 0.05);
  game.driver->WaitForNo("Shield/ProgressBar/Icon", 4.7f);
}

class ChestScreenTest : public BattleScreenTest {
 protected:
  // Opens the chest screen by its route with the rewards as arguments. The further lists are
  // opened one after the other on the same screen once the cards of the one before are through.
  void Open(std::vector<RewardChestData> rewards, std::vector<std::vector<RewardChestData>> more = {}) {
    namespace Args = RoutArgKeys::Hub::ChestRewards;
    Router().GoTo(
        RoutKeys::Hub::chestRewards, {}, false,
        {Args::chestId("unknown"), Args::rewards(std::move(rewards)), Args::rewardsPack(std::move(more))});
    Driver().WaitFor("ChestRewards/Continue/Text");
  }
  void Continue() { Driver().Tap("ChestRewards/Continue"); }
  size_t Cards() { return Driver().Get("Cards/Table").AllBelow<ChestRewardItem>().size(); }
  // Needs an animation on track 0, so it may only be asked after a tap has started one.
  std::string Playing() {
    return Driver().Get("Chest/Rig").Get<engine::SkeletonPlayer>().State().Current(0)->animation->name;
  }
  // Different amounts make the cards distinguishable by their texts.
  static RewardChestData Coins(double amount) { return {RewardType::Currency, CurrencyType::Soft, amount}; }
};

TEST_F(ChestScreenTest, EachTapRevealsOneCardOrEndsAFlight) {
  The<NewBoardManager>().Add(RewardType::Hero, "wizard");
  const double gold = Gold();
  Open({Coins(1), {RewardType::Hero, "wizard", 2}, Coins(3)}, {{Coins(4)}});
  // The first tap sends a card flying and the second lands it at once, still within the same
  // animation. In the loop a second of waiting lets the flight end by itself, so there each tap
  // goes on to the next card.
  Continue();
  EXPECT_EQ(Playing(), "open_1");
  Continue();
  EXPECT_EQ(Cards(), 1);
  for (const char* animation : {"open_2", "open_3"}) {
    Continue();
    EXPECT_EQ(Playing(), animation);
    Driver().Wait(1);
  }
  EXPECT_THAT(TextsOf("Cards/Table"), ElementsAre("1", "×2", "NEW!", "3"));
  // The first list is through, so this tap clears the table for the second one, whose single card
  // takes the next two taps.
  Continue();
  EXPECT_EQ(Cards(), 0);
  Continue();
  Continue();
  Driver().Tap("ChestRewards/Close");
  Driver().WaitForNo("ChestRewards");
  // Showing the hero's card is enough to take the mark of newness from him. The gold is unchanged
  // because the screen only displays rewards and pays none.
  EXPECT_FALSE(The<NewBoardManager>().IsNew(RewardType::Hero, "wizard"));
  EXPECT_EQ(Gold(), gold);
}

TEST_F(ChestScreenTest, CardsThatAreLeftAreCountedAlsoWhenOneHasTurnedIntoTwo) {
  RewardChestData knight(RewardType::Hero, "knight", 3);
  // One reward turns into two cards on the table. Counted by rewards, 2 of 4 are left after the
  // next tap; counted by the 3 cards then drawn it would be 1.
  knight.replacedChestData = {Coins(50), {RewardType::Hero, "knight", 1}};
  Open({knight, Coins(1), Coins(2), Coins(3)});
  Continue();
  Driver().Wait(2);
  EXPECT_EQ(Cards(), 2);
  Continue();
  EXPECT_EQ(Driver().Text("Chest/Counter"), "2");
}

TEST_F(ChestScreenTest, TheInfoRoundsChancesDownAndBearsWeightsOfNothing) {
  auto& rarities = The<ChestsConfig>().chests.at(0).rarities;
  rarities.resize(2);
  // With weights 1 and 2 the second chance is 2/3, or 66.67%, and must read 66%. With weights 0
  // and 0 the sum is nothing, and the chance must read 0% instead of the result of a division by
  // zero.
  for (const auto& [weight, shown] : {std::pair(1, "66%"), std::pair(0, "0%")}) {
    rarities[0].weight = weight;
    rarities[1].weight = 2 * weight;
    Router().GoTo(RoutKeys::Alerts::chestInfoAlert, {}, false,
                  {RoutArgKeys::Alerts::ChestInfoAlert::chestTier(ChestTier::Tier1)});
    Driver().Wait(0.5f);
    EXPECT_THAT(Driver().Texts(), testing::Contains(shown));
    Router().GoBack();
  }
}

TEST_F(ChestScreenTest, ReplacementsComeAfterASecondOrNotAtAll) {
  RewardChestData hero(RewardType::Hero, "wizard", 9);
  hero.replacedChestData = {Coins(70), {RewardType::Hero, "wizard", 2}};
  // The second list holds the same replaced hero and the third is empty. If the replacement of the
  // swept card still came after its second, its two cards would lie on a table that has to be
  // empty.
  Open({hero}, {{hero}, {}});
  Continue();
  Driver().Wait(1.5f);
  EXPECT_THAT(TextsOf("Cards/Table"), ElementsAre("70", "×2"));
  for (int tap = 0; tap < 3; ++tap) Continue();  // the second one is swept away before its time
  Driver().Wait(1.5f);
  EXPECT_EQ(Cards(), 0);
}

}  // namespace

}  // namespace Tovaru::Game
