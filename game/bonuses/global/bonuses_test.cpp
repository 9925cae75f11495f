/*
 * Runs whole bonuses from JSON through the real systems and checks the percents, the times and the
 * money that come out. A test defines its content, changes the world by an ad, a payment, a pass
 * or the passing of time, and lets some frames run before it looks. Restarts in between show what
 * the save has to carry. The last tests check content: that of the game must be without faults,
 * and each broken example must give the faults named.
 */
#include "framework/time/time_module.h"
#include "game/bonuses/content_rules.h"
#include "game/bonuses/global/bonus_values.h"
#include "game/bonuses/testing/bonuses_testing.h"
#include "game/meta/gold_bonus/gold_bonus_manager.h"

namespace Tovaru::Game {
namespace {

using namespace Components;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Doubled braces come out as single ones. No currencyType is given, so the percent is for Soft.
std::string MoreGold(int percent) {
  return engine::Format(R"({{ "type": "AllCurrency", "percentApply": {0} }})", percent);
}
// The strings are the insides of JSON lists: an empty one means no conditions or rewards, and
// several entries are joined by commas.
std::string BonusOf(const std::string& id, const std::string& opens, const std::string& applies,
                    const std::string& rewards, const std::string& lasts = "") {
  return engine::Format(R"({{ "id": "{0}", "components": [{{ "type": "PayTimerView" }}], "conditions": [{1}],
      "cancelConditions": [{4}], "levelsUpgrades": [{{ "conditions": [{2}], "components": [{3}] }}] }})",
                        id, opens, applies, rewards, lasts);
}

// The fraction is there to be dropped: the tests count on exactly 600 seconds, so that 450 left
// make 0.75.
const std::string kTenMinutes = R"({ "type": "Timer", "id": "timer", "time": 600.9 })";
const std::string kAdBonus =
    BonusOf("a", R"({ "type": "AdsView", "id": "ad" })", "", MoreGold(50), kTenMinutes);
const std::string kWhileGoldBonus = R"({ "type": "GoldBonus" })";

// Pass 2 is the one of gold madness in all these tests. The ad bonus is only a start, which most
// of them replace.
struct GlobalBonusesTest : BonusesTest {
  GlobalBonusesTest() {
    Config<MainConfig>().battlePassTypes = {{2, TypeOfBattlePass::GoldMadness}};
    DefineBonuses(kAdBonus);
  }
  // Looked up at each call, so that no test holds an entity over a restart. The id has to exist.
  Entity Bonus(std::string_view id = "a") { return Bonuses().Bonuses().Find(id)->entity; }
  const IBonusValuesViewModel& Values() { return *Bonus().Get<BonusViewValuesModel>().viewModel; }
  float GoldFactor() {  // once things have settled
    // One frame is not enough: a timer that has run out is marked in one frame and its percent
    // taken back in the next.
    Tick(4);
    return Bonuses().GetCurrencyUpgradePercent(CurrencyType::Soft);
  }
  void WatchAd() { NewEntity().Add<AdsEventSuccessTag>(); }
  // Moves the total time on and leaves the wall clock alone; timers must follow only the first.
  void Pass(int64_t seconds) { SetTotalTime(The<Tovaru::Chronometer::TimeModule>().TotalTime() + seconds); }
};

TEST_F(GlobalBonusesTest, AnAdRaisesGoldForItsTimeAlsoOverARestart) {
  EXPECT_EQ(GoldFactor(), 0);
  // The bonus is still closed here, but level 0 is already on show.
  EXPECT_EQ(Values().CurrentValue(), "50%");
  int announced = 0;
  const auto listening = Bonuses().OnUpgrade().Subscribe([&](const BonusPropertyKey&) { ++announced; });
  WatchAd();
  EXPECT_EQ(GoldFactor(), 0.5f);
  EXPECT_TRUE(Values().IsCurrentActive());
  // Of 600 seconds 450 are left, which is 07:30 and 0.75 of the whole. The hour on the wall clock
  // must not count, nor must the second ad start the time again.
  Pass(150);
  The<engine::WallClock>().Advance(3600);  // somebody has put it right
  WatchAd();                               // adds nothing, now or later
  EXPECT_EQ(GoldFactor(), 0.5f);
  EXPECT_EQ(Values().TimeRemainder(), "07:30");
  EXPECT_EQ(Values().ProgressPercent(), 0.75f);
  EXPECT_EQ(announced, 1);

  // The 400 seconds away count too: 150 and 400 make 550, so 50 are left.
  Restart(400);
  EXPECT_EQ(GoldFactor(), 0.5f);
  EXPECT_EQ(Values().TimeRemainder(), "00:50");
  // After 49 seconds one is left and the percent still holds; the next second ends it.
  Pass(49);
  EXPECT_EQ(GoldFactor(), 0.5f);
  Pass(1);
  EXPECT_EQ(GoldFactor(), 0);
  EXPECT_FALSE(Bonuses().HasOpenAnyBonus());

  // After its end the bonus can be had again, with the full time and not with the rest of the old
  // one.
  WatchAd();
  EXPECT_EQ(GoldFactor(), 0.5f);
  EXPECT_EQ(Values().TimeRemainder(), "10:00");
}

// 7200 seconds are two hours. The hours appear as a third part, which a shorter time such as 07:30
// does not have.
TEST_F(GlobalBonusesTest, ItsCountdownShowsAlsoHours) {
  DefineBonuses(BonusOf("a", R"({ "type": "AdsView", "id": "ad" })", "", MoreGold(50),
                        R"({ "type": "Timer", "id": "timer", "time": 7200 })"));
  WatchAd();
  EXPECT_EQ(GoldFactor(), 0.5f);
  EXPECT_EQ(Values().TimeRemainder(), "02:00:00");
}

// Saves at three moments after the time is up: before any frame, after the frame that marks the
// bonus, and after the one that cancels it. None of these saves may bring the percent back. Each
// round begins with a new ad, so it also shows that the bonus can still be started.
TEST_F(GlobalBonusesTest, ItNeverRunsAgainWheneverItsEndIsSaved) {
  for (int frames = 0; frames < 3; ++frames) {
    WatchAd();
    ASSERT_EQ(GoldFactor(), 0.5f);
    Pass(600);
    Tick(frames);
    Restart();
    EXPECT_EQ(GoldFactor(), 0) << frames;
  }
}

TEST_F(GlobalBonusesTest, APriceIsTakenOnceAndOnlyWhenItCanBePaid) {
  Hold(0, 30);
  DefineBonuses(BonusOf("a", R"({ "type": "PayCurrency", "id": "pay", "value": 20, "currencyType": "Hard" },
                                { "type": "Benefit", "isActive": true })",
                        "", R"({ "type": "ShopCurrency", "percentApply": 20 })", kTenMinutes));
  // The call of GoldFactor does two things: it lets four frames pass, so that the payment takes
  // effect, and it shows that a shop percent does not reach the gold from battles. The shop
  // percent must therefore be read after it.
  const auto press = [&] {
    Tick(2);
    EXPECT_EQ(Bonuses().CheckPay(Bonus()).price.value, 20);
    Bonuses().Pay(Bonus());
    EXPECT_EQ(GoldFactor(), 0);
    return Bonuses().GetShopCurrencyUpgradePercent(CurrencyType::Soft);
  };
  EXPECT_FLOAT_EQ(press(), 0.2f);
  EXPECT_FALSE(Bonus().Has<BonusPay>());
  // Ends the first purchase. The second press finds 10 crystals for a price of 20, so nothing is
  // sold and the 10 remain.
  Pass(600);
  EXPECT_EQ(press(), 0);
  EXPECT_EQ(Crystals(), 10);
}

// The payment is refused for the missing gold bonus and not for want of money: 30 crystals are
// enough for 20. While the gold bonus runs the same bonus can be paid for.
TEST_F(GlobalBonusesTest, NothingIsSoldWhileAnotherConditionIsInTheWay) {
  Hold(0, 30);
  DefineBonuses(BonusOf("a", kWhileGoldBonus + R"(, { "type": "PayCurrency", "id": "pay", "value": 20,
                                                     "currencyType": "Hard" })",
                        "", MoreGold(50)));
  GoldBonus().AddGoldBonusTime(10);
  Tick(2);
  EXPECT_TRUE(Bonuses().CheckPay(Bonus()));
  GoldBonus().State().Tick(10);
  Tick(2);
  EXPECT_FALSE(Bonuses().Pay(Bonus()));
  EXPECT_EQ(Crystals(), 30);
}

// Three bonuses of 25, 50 and 100 percent, each with its own condition, show which of them each
// question counts.
TEST_F(GlobalBonusesTest, FactorsAddUpWhereAndWhileTheyApply) {
  DefineBonuses(BonusOf("a", "", R"({ "type": "Location", "locationIndex": 0 })", MoreGold(25)) + "," +
                BonusOf("b", kWhileGoldBonus, kWhileGoldBonus, MoreGold(50), kWhileGoldBonus) + "," +
                BonusOf("c", "", R"({ "type": "GoldMadness" })", MoreGold(100)));
  Tick(2);
  EXPECT_EQ(Bonuses().GetGoldBonusPercentFactor(), 0);
  EXPECT_EQ(Bonuses().GetTotalGoldBonusPercentFactor(), 0.5f);
  GoldBonus().AddGoldBonusTime(10);
  // All three are in the table: 25, 50 and 100 make 175 percent. The factors below are for one
  // location and leave out gold madness until its pass runs.
  EXPECT_EQ(GoldFactor(), 1.75f);
  // Location 0 gets 25 and 50. Location 1 gets only the 50, and 150 once the pass has started.
  EXPECT_EQ(Bonuses().GetFinalAllCurrencyGBonusFactor(0), 0.75f);
  EXPECT_EQ(Bonuses().GetFinalAllCurrencyGBonusFactor(1), 0.5f);
  liveOps.passes[1].Set(true);
  EXPECT_EQ(Bonuses().GetFinalAllCurrencyGBonusFactor(1), 1.5f);

  // Passing location 0 ends the 25 and the gold bonus ends the 50, so 100 are left.
  Storyline().SetPassedLocation(0, true);
  GoldBonus().State().Tick(10);
  EXPECT_EQ(GoldFactor(), 1);
  // Making the entities again must not add the 100 a second time.
  Bonuses().CreateEntitiesCache();
  EXPECT_EQ(GoldFactor(), 1);
}

// The percent for keys is in force from the start and must not show up in the gold. After the
// third battle both questions have to give the same 0.25.
TEST_F(GlobalBonusesTest, TheGoldThatABattleIsSaidToPayIsWhatItPays) {
  const std::string moreKeys = R"({ "type": "AllCurrency", "currencyType": "Keys", "percentApply": 50 })";
  DefineBonuses(BonusOf("keys", "", "", moreKeys) + "," +
                BonusOf("veteran", "", R"({ "type": "BattleCount", "battleCount": 3 })", MoreGold(25)));
  EXPECT_EQ(GoldFactor(), 0);
  EXPECT_EQ(Bonuses().GetBattleFactor(0), 0);
  Storyline().GetLocation(0)->SetBattleCount(3);
  EXPECT_EQ(GoldFactor(), 0.25f);
  EXPECT_EQ(Bonuses().GetBattleFactor(0), 0.25f);
}

// The two bonuses differ only in currentAndNext. Nine battles at location 0 count for neither, and
// at location 1 the third battle brings both, 25 and 50. Once location 1 is passed, only the one
// that also holds for later locations is left.
TEST_F(GlobalBonusesTest, BattlesAreCountedAtTheirLocation) {
  const auto after = [](const char* id, const char* andNext, int percent) {
    const std::string condition = engine::Format(
        R"({{ "type": "BattleCount", "locationIndex": 1, "battleCount": 3, "currentAndNext": {0} }})",
        andNext);
    return BonusOf(id, "", condition, MoreGold(percent));
  };
  DefineBonuses(after("here", "false", 25) + "," + after("onward", "true", 50));
  Storyline().GetLocation(0)->SetBattleCount(9);
  EXPECT_EQ(GoldFactor(), 0);
  Storyline().SetPassedLocation(0, true);
  Storyline().GetLocation(1)->SetBattleCount(2);
  EXPECT_EQ(GoldFactor(), 0);
  Storyline().GetLocation(1)->BattleComplete();
  EXPECT_EQ(GoldFactor(), 0.75f);
  Storyline().SetPassedLocation(1, true);
  EXPECT_EQ(GoldFactor(), 0.5f);
}

TEST_F(GlobalBonusesTest, GoldMadnessStartsItsPassOnceAndComesBackOnlyWhileThatRuns) {
  DefineBonuses(BonusOf("a", R"({ "type": "Instant", "id": "start", "isGoldMadness": true })",
                        R"({ "type": "GoldMadness" })",
                        R"({ "type": "BattlePass", "battlePassId": 2 },)" + MoreGold(100)));
  FakeBattlePass& pass = liveOps.passes[1];
  EXPECT_EQ(GoldFactor(), 1);
  EXPECT_TRUE(pass.isStarted);
  // Rewards are not saved and run again after a restart. The flag in GoldBonusState keeps the pass
  // from being triggered a second time.
  Restart();
  EXPECT_EQ(GoldFactor(), 1);
  pass.Set(false);
  Tick(4);
  EXPECT_EQ(Bonuses().GetGoldMadnessPercentFactor(), 0);
  // The condition has no pause, so a pass that is over is not followed by another.
  Restart();
  EXPECT_EQ(GoldFactor(), 0);
  EXPECT_FALSE(pass.isStarted);
  EXPECT_FALSE(GoldBonus().State().isStartGoldMadness);
}

// The pause is counted from the end of the pass: 4999 seconds are too few and 5000 are enough.
TEST_F(GlobalBonusesTest, GoldMadnessReturnsAfterItsPauseAlsoWhileThePlayerIsAway) {
  DefineBonuses(BonusOf("a", R"({ "type": "Instant", "id": "start", "isGoldMadness": true, "pause": 5000 })",
                        R"({ "type": "GoldMadness" })",
                        R"({ "type": "BattlePass", "battlePassId": 2 },)" + MoreGold(100), kTenMinutes));
  FakeBattlePass& pass = liveOps.passes[1];
  EXPECT_EQ(GoldFactor(), 1);
  const auto endPass = [&](int64_t secondsAgo) {
    pass.Set(false);
    pass.secondsLeft = -secondsAgo;
  };
  // One second more than the timer needs, so that the first run is over before the pause is tried.
  Pass(601);
  endPass(4999);
  EXPECT_EQ(GoldFactor(), 0);
  EXPECT_FALSE(pass.isStarted);
  endPass(5000);
  EXPECT_EQ(GoldFactor(), 1);
  EXPECT_TRUE(pass.isStarted);

  GoldBonus().State().isNeedOpenInfo = false;  // he has seen what it is
  // Here the pause passes while the game is closed. The pass that starts after the restart is a
  // new one, so the flag that was just cleared must be set again.
  endPass(6000);
  Restart(7000);
  EXPECT_EQ(GoldFactor(), 1);
  EXPECT_TRUE(pass.isStarted);
  EXPECT_TRUE(GoldBonus().State().isNeedOpenInfo) << "The new one is not explained";
}

// Keeps its rows in the order in which they came and takes the same bonus twice if asked to, so
// that a doubled row shows up in the test.
struct FakeBonusScreen final : IGBonusCanvas, engine::Referable {
  bool HasItem(Entity bonus) const override { return std::count(rows.begin(), rows.end(), bonus); }
  void CreateItem(std::shared_ptr<const IBonusValuesViewModel>, Entity bonus) override {
    rows.push_back(bonus);
  }
  void ReleaseItem(Entity bonus) override { std::erase(rows, bonus); }
  void MainUpdate() override { ++updates; }
  std::vector<Entity> rows;
  int updates = 0;
};

// The first screen goes through upcoming, open and closed again and must still have one row for
// the ad bonus. Six frames give six updates. The hidden bonus has no row while it is closed.
TEST_F(GlobalBonusesTest, EveryScreenGetsOneRowForEachBonusThatIsNotHidden) {
  DefineBonuses(kAdBonus + "," + BonusOf("hidden", R"({ "type": "GoldBonus", "isHidden": true })", "", ""));
  auto screen = std::make_unique<FakeBonusScreen>();
  NewEntity().Replace(CanvasGBonusReference{screen.get()});
  WatchAd();
  Tick(3);
  Pass(600);
  Tick(3);
  EXPECT_THAT(screen->rows, ElementsAre(Bonus()));
  EXPECT_EQ(screen->updates, 6);

  GoldBonus().AddGoldBonusTime(10);
  Tick();
  // The old screen is destroyed here, but its entity stays with an empty reference, and the
  // bonuses keep the tags it caused. The new screen must get its rows all the same: first the
  // upcoming bonus, then the hidden one, which is now open.
  screen = std::make_unique<FakeBonusScreen>();
  NewEntity().Replace(CanvasGBonusReference{screen.get()});
  Tick();
  EXPECT_THAT(screen->rows, ElementsAre(Bonus(), Bonus("hidden")));
}

// ---- Content ----

TEST_F(BonusesTest, TheGamesOwnContentFitsTogether) {
  const auto labs = ReadAsset<LabPropertiesConfig>("config/meta/labs.json");
  const auto bonuses = ReadAsset<BonusPropertiesConfig>("config/meta/bonuses.json");
  EXPECT_THAT(FindFaults(*labs, *properties), IsEmpty());
  EXPECT_THAT(FindFaults(*bonuses, *properties, Config<MainConfig>()), IsEmpty());
  // Equal counts show that no asset file was left out of the config, where its faults would go
  // unnoticed.
  EXPECT_EQ(labs->labProperties.all.size(), The<engine::Content>().List("assets/labs", ".json").size());
  EXPECT_EQ(bonuses->bonusProperties.all.size(),
            The<engine::Content>().List("assets/bonuses", ".json").size());
}

// Each broken example must give exactly one fault, so a rule that also complains about something
// else fails the test. In the first case the ad and the timer share the id "timer" and would meet
// under one key in the save.
TEST_F(GlobalBonusesTest, WhatDoesNotFitTogetherIsSaid) {
  const std::pair<std::string, const char*> cases[]{
      {BonusOf("a", R"({ "type": "AdsView", "id": "timer" })", "", "", kTenMinutes),
       "\"timer\" is a key in the save"},
      {BonusOf("a", R"({ "type": "AdsView" })", "", ""), "\"\" is a key in the save"},
      {kAdBonus + "," + kAdBonus, "an id of its own"},
      {BonusOf("a", R"({ "type": "Instant", "id": "i" },)" + kWhileGoldBonus, "", ""), "Instant goes last"},
      {BonusOf("a", "", "", R"({ "type": "BattlePass", "battlePassId": 77 })"), "no pass 77"},
      {BonusOf("a", "", "", R"({ "type": "UnitUpgrade", "key": "wit" })"), "no property wit"},
      {R"({ "id": "a", "levelsUpgrades": [[], []] })", "only one level"}};
  for (const auto& [bonuses, fault] : cases) {
    DefineBonuses(bonuses);
    EXPECT_THAT(FindFaults(bonusConfigs.back(), *properties, Config<MainConfig>()),
                ElementsAre(HasSubstr(fault)));
  }

  // The property exists but has no upgrades, so this is another fault than the unknown "wit"
  // above. The lab has two faults, and they must come in this order.
  UnitPropertiesConfig bare;
  bare.properties.emplace_back().id = "wit";
  DefineLabs(R"({ "id": "a", "levelsUpgrades": [
      [{ "type": "UnitUpgrade", "key": "wit", "percent": 5 }], [{ "type": "PropertyRandomUpgrade" }]] })");
  EXPECT_THAT(FindFaults(labConfigs.back(), bare),
              ElementsAre(HasSubstr("wit has no upgrades"), HasSubstr("every second frame")));
}

}  // namespace
}  // namespace Tovaru::Game
