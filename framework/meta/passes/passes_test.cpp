/*
 * Runs the plain pass, the season pass and the feature that loads them against a clock set by
 * hand, and compares levels, rewards, charges, reports and saves with exact values. A test
 * triggers a pass, moves it on by points, skips or a purchase, takes rewards, then often sets the
 * clock forward or reads a save back. Fakes of the game and of the analytics record what the
 * passes ask of them. Both passes look at one shared set of services, so a test can change an
 * answer halfway. A pass triggered at 1000 ends at 1100, and a season closes for good at 1150.
 */
#include "engine/core/format.h"
#include "engine/core/text.h"
#include "engine/data/content.h"
#include "foundation/testing/fake_analytics.h"
#include "framework/meta/passes/battle_pass_feature.h"
#include "framework/meta/passes/season_pass.h"
#include "framework/testing/feature_testing.h"
#include "framework/time/time_module.h"

namespace Tovaru::GameCore::Features::BattlePass {
namespace {

using engine::Json;
using testing::ElementsAre;

// The stages cost 10, 20 and 30 points, so 35 points reach level 3 with 5 left over. Three rewards
// exist in all: free and paid on stage 1 and free on stage 2. Stage 3 has none, which several
// tests rely on.
constexpr const char* kThreeStages = R"("stages": [
    {"Id": 1, "skip_price": 7, "completion_points": 10, "free": {"base_reward": {"type": 4, "additional_info": {"a": [1]}}},
     "paid": {"base_reward": {"type": 5}, "alternate_reward": {"type": 6}}},
    {"Id": 2, "skip_price": 8, "completion_points": 20, "free": {"base_reward": {}}},
    {"Id": 3, "skip_price": 9, "completion_points": 30}])";

// Its player first has to buy the money: the test says when he has.
struct PassGame final : Adapters::FakeGameAdapter {
  // Keeps the callback instead of running it, so a test can change the pass between the request
  // and the payment.
  void PrepareForSpendHardCurrency(int64_t, Block<> done, FailBlock) override { waiting.push_back(done); }
  void TakeBattlePassReward(int32_t, const BattlePassRewardInfo& reward) override { given.push_back(reward); }

  std::vector<Block<>> waiting;
  std::vector<BattlePassRewardInfo> given;
};

// Joins name and data into one line, so a test compares a whole report as text; the additional
// properties are dropped.
struct PassReports final : Adapters::FakeAnalytics {
  void PostEvent(const std::string& name, Json data, std::optional<Adapters::AdditionalProps>) override {
    lines.push_back(name + " " + data.Write());
  }
  std::vector<std::string> lines;
};

class PassesTest : public FeatureTest {
 protected:
  // The passes are built before this body runs, which does no harm because their constructors do
  // not read the clock.
  PassesTest() { SetTime(1000); }

  static void SetTime(int64_t seconds) {
    engine::The<Tovaru::Chronometer::TimeModule>().FromJson(Json::Object({{"tt", seconds}}));
  }
  static BattlePassDataConfig ConfigOfType(int32_t type) {
    // Format needs the doubled braces of this text to print single ones. The stages go in as an
    // argument, so their own braces stay single.
    return engine::Read<BattlePassDataConfig>(Json::Parse(engine::Format(
        R"({{"id": 5, "type": {0}, "time": 100, "end_time": 50, "hard_currency_complete_price": 40,
             "attack_timer": 30, {1} }})",
        type, kThreeStages)));
  }
  BattlePassFeature& AddFeatureWith(const std::string& file) {
    engine::The<engine::Content>().Add(std::make_shared<std::map<std::string, std::string>>(
        std::map<std::string, std::string>{{"config/remote/own.json", file}}));
    return Add<BattlePassFeature>(BattlePassFeatureConfig{.paramsFileName = "own.json"});
  }

  // The order of these members matters: the services take the addresses of the two fakes, and both
  // passes keep a reference to the services, so each has to be built after what it points to.
  PassGame player;
  PassReports reports;
  int celebrations = 0, saves = 0;
  PassServices services{&player, &reports, [this](auto&) { ++celebrations; }, [this] { ++saves; }};
  BattlePassInstance pass{ConfigOfType(1), services};
  SeasonBattlePassInstance season{ConfigOfType(2), services};
};

TEST_F(PassesTest, PointsCompleteStagesAndAreSaved) {
  pass.TriggerBattlePass();
  // Stage 1 takes 10 of the 35 and stage 2 takes 20, which leaves level 3 with 5 points and one
  // report for each completed stage.
  pass.AddPoints(35);
  EXPECT_TRUE(pass.TakeReward({false, 1}));
  EXPECT_THAT(reports.lines,
              ElementsAre(R"(core_battle_pass_triggered {"battle_pass_id":5,"days_to_end":0})",
                          R"(battle_pass {"id":5,"type":"Default","up_level":{"1":{"xp":true}}})",
                          R"(battle_pass {"id":5,"type":"Default","up_level":{"2":{"xp":true}}})"));
  const Json saved = pass.ToJson();
  EXPECT_EQ(saved.Write(),
            R"({"taken_free_rewards":[1],"taken_paid_rewards":[],"time_to_end":"1100","current_level":3,)"
            R"("current_points":5,"start_viewed":false,"pass_purchased":false})");

  struct Case {
    int64_t time;
    int32_t added, level, points;
  };
  // From level 3 with 5 points, 30 more make 35: stage 3 takes 30 and 5 remain at level 4. At 1099
  // the pass still has a second to run, so points count; at 1100 it has none, and level and points
  // stay as saved. INT32_MAX on top of the 5 would not fit in 32 bits.
  for (const Case& each :
       {Case{1000, 30, 4, 5}, {1099, 100, 4, 0}, {1000, INT32_MAX, 4, 0}, {1100, 100, 3, 5}}) {
    SetTime(each.time);
    pass.FromJson(saved);
    pass.AddPoints(each.added);
    EXPECT_EQ(std::pair(pass.Level(), pass.Points()), std::pair(each.level, each.points)) << each.added;
  }
}

TEST_F(PassesTest, ASaveCountsInThePointsThatAreStillToCome) {
  for (BattlePassInstance* each : {&pass, static_cast<BattlePassInstance*>(&season)}) {
    SetTime(1000);
    each->TriggerBattlePass();
    each->AddPoints(7);
    // The save holds 7 + 28 = 35 points, hence level 3 with 5, while the pass itself stays at 7.
    // They have to be counted on saving, because after the end the pass takes no more points.
    services.comingPoints = [](int32_t) { return 28; };
    const Json saved = each->ToJson();
    services.comingPoints = {};
    EXPECT_EQ(each->Points(), 7);
    SetTime(1100);  // it is over by now
    each->FromJson(saved);
    EXPECT_EQ(std::pair(each->Level(), each->Points()), std::pair(3, 5));
  }
}

TEST_F(PassesTest, ItStartsAfreshOnlyWhenItIsOver) {
  pass.TriggerBattlePass();
  pass.AddLevel();
  pass.SetPurchaseBattlePass();
  // The pass is still running, so this trigger changes nothing and level 2 stays. At 1100 no
  // second is left, and the same call starts a new run that ends at 1200.
  pass.TriggerBattlePass();
  EXPECT_EQ(pass.Level(), 2);
  SetTime(1100);
  pass.TriggerBattlePass();
  EXPECT_EQ(std::tuple(pass.Level(), pass.Purchased(), pass.GetSecondsToEnd()), std::tuple(1, false, 100));
  pass.Finish();
  EXPECT_FALSE(pass.IsBattlePassStarted());
}

TEST_F(PassesTest, WhatWasEarnedOutlivesIt) {
  for (BattlePassInstance* each : {&pass, static_cast<BattlePassInstance*>(&season)}) {
    SetTime(1000);
    player.given.clear();
    celebrations = 0;
    std::vector<int32_t> told;
    const auto listening =
        each->OnPaidLate().Subscribe([&](const auto& given) { told.push_back(given.Type); });
    each->TriggerBattlePass();
    each->AddPoints(35);
    each->TakeReward({false, 1});
    EXPECT_FALSE(each->IsOver());

    // The plain pass ended at 1100, and 1150 is exactly the final end of the season, so both count
    // as over here.
    SetTime(1150);
    EXPECT_TRUE(each->IsOver());
    each->SetPurchaseBattlePass();  // the store has answered late
    EXPECT_EQ(celebrations, 0);
    each->TriggerBattlePass();
    // Type 4 was taken in time, so the paid reward of stage 1, type 5, and the free one of stage
    // 2, whose empty description reads as type 0, are still owed. The three given are these two
    // and the one taken before.
    EXPECT_THAT(told, ElementsAre(5, 0)) << "its next beginning gives what the last one owed";
    EXPECT_EQ(player.given.size(), 3u);
    EXPECT_EQ(std::pair(each->Level(), each->Purchased()), std::pair(1, false));
    each->PayLateRewards();
    EXPECT_EQ(told.size(), 2u);
  }
}

TEST_F(PassesTest, EachRewardThatIsEarnedIsGivenOnce) {
  pass.TriggerBattlePass();
  EXPECT_FALSE(pass.TakeReward({false, 1}));
  pass.AddPoints(100);
  // In turn: a paid reward of a pass not yet bought, a level below the first stage, a stage
  // without rewards, and the level after the last stage.
  for (const BattlePassLevelInfo info : {BattlePassLevelInfo{true, 1}, {false, 0}, {false, 3}, {false, 4}})
    EXPECT_FALSE(pass.TakeReward(info)) << info.Level;
  EXPECT_TRUE(pass.TakeReward({false, 1}));
  EXPECT_FALSE(pass.TakeReward({false, 1}));

  pass.SetPurchaseBattlePass();
  // Stage 1 has a paid alternate, type 6, and it is given. The free side of stage 2 has no
  // alternate, so taking it fails, and it must not be marked as taken, or the player would lose
  // it.
  player.agrees = false;  // it wants the alternate rewards
  EXPECT_TRUE(pass.TakeReward({true, 1}));
  EXPECT_FALSE(pass.TakeReward({false, 2}));
  EXPECT_FALSE(pass.CheckRewardTaken({false, 2}));
  ASSERT_EQ(player.given.size(), 2u);
  EXPECT_EQ(player.given[0].AdditionalInfo, R"({"a":[1]})");
  EXPECT_EQ(player.given[1].Type, 6);
}

TEST_F(PassesTest, APurchaseIsCelebratedAndReportedOnce) {
  pass.TriggerBattlePass();
  // Drops the report of the trigger, so that the list below holds purchases alone.
  reports.lines.clear();
  player.agrees = false;
  EXPECT_FALSE(pass.TryPurchaseBattlePass().Result().Success());
  player.agrees = true;
  EXPECT_TRUE(pass.TryPurchaseBattlePass().Result().Success());
  pass.SetPurchaseBattlePass();
  EXPECT_FALSE(pass.TryPurchaseBattlePass().Result().Success());
  EXPECT_EQ(celebrations, 1);
  EXPECT_THAT(
      reports.lines,
      ElementsAre(
          R"(core_battle_pass_purchase {"battle_pass_id":5,"days_to_end":0,"is_last_chance":false})"));
}

TEST_F(PassesTest, ASkipChargesOnlyForTheStageThatWasAskedFor) {
  pass.TriggerBattlePass();
  const auto late = pass.TryPurchaseSkipStage();
  // The skip was asked for on stage 1, but 15 points have moved the pass to stage 2 before the
  // player can pay, so the request fails and costs nothing.
  pass.AddPoints(15);
  player.waiting.at(0)();
  EXPECT_FALSE(late.Result().Success());
  EXPECT_EQ(player.hardCurrency, 0);

  const auto skip = pass.TryPurchaseSkipStage();
  player.waiting.at(1)();
  EXPECT_TRUE(skip.Result().Success());
  // Stage 2 costs 8, and the 5 points already collected on it are not carried over to level 3.
  EXPECT_EQ(std::tuple(pass.Level(), pass.Points(), player.hardCurrency, saves), std::tuple(3, 0, -8, 1));
  EXPECT_EQ(reports.lines.back(), R"(battle_pass {"id":5,"type":"Default","up_level":{"2":{"hard":true}}})");

  pass.AddLevel();
  EXPECT_FALSE(pass.TryPurchaseSkipStage().Result().Success());
}

TEST_F(PassesTest, ASeasonClosesAndIsCompletedByALatePurchase) {
  season.TriggerBattlePass();
  season.ReplaceFullPointsCountAndCalculateLevel(15);
  SetTime(1100);
  // The closing period has begun, so the 100 points are refused and the season stays at level 2
  // with 5.
  season.AddPoints(100);
  EXPECT_EQ(std::pair(season.Level(), season.Points()), std::pair(2, 5));
  EXPECT_TRUE(season.IsEndTimeActivated() && season.IsBattlePassStarted());
  SetTime(1150);
  EXPECT_FALSE(season.IsBattlePassStarted());

  // Back inside the closing period, where a purchase completes all three stages. It comes 20
  // seconds after the end, so it does not count as prime time.
  SetTime(1120);
  season.TryPurchaseBattlePass().Forget();
  EXPECT_EQ(std::tuple(season.Level(), season.Points(), season.PurchasedInPrimeTime()),
            std::tuple(4, 30, false));
  EXPECT_THAT(reports.lines.back(), testing::HasSubstr(R"("is_last_chance":true)"));
  // These are the three rewards that exist. The season stays open before each is taken and shuts
  // once the last is gone, though 30 seconds remain.
  for (const BattlePassLevelInfo info : {BattlePassLevelInfo{false, 1}, {true, 1}, {false, 2}}) {
    EXPECT_TRUE(season.IsBattlePassStarted());
    season.TakeReward(info);
  }
  EXPECT_FALSE(season.IsBattlePassStarted()) << "nothing is left to take";
}

TEST_F(PassesTest, AFullSkipChargesOnce) {
  season.TriggerBattlePass();
  // Both requests are made before either is paid. The first completes the pass, so the second
  // finds another stage and is not charged.
  const auto first = season.TryPurchaseFullSkip(), second = season.TryPurchaseFullSkip();
  for (const Block<>& canPay : player.waiting) canPay();
  EXPECT_TRUE(first.Result().Success());
  EXPECT_FALSE(second.Result().Success());
  EXPECT_FALSE(season.TryPurchaseFullSkip().Result().Success());
  // The extra parentheses keep the macro from splitting its arguments at the comma between the
  // template types.
  EXPECT_EQ(std::pair(season.Level(), player.hardCurrency), (std::pair<int32_t, int64_t>(4, -40)));
}

TEST_F(PassesTest, ASeasonRestsAfterABattleAlsoOverARestart) {
  season.TriggerBattlePassWithCustomTimeToEnd(200);
  season.SetPurchaseBattlePass();
  season.AddWinBattle();
  const std::string saved =
      R"({"taken_free_rewards":[],"taken_paid_rewards":[],"time_to_end":1200,"end_time":1250,"attack_timer":1030,)"
      R"("current_level":1,"current_points":0,"start_viewed":false,"pass_purchased":true,)"
      R"("pass_purchased_in_prime_time":true,"win_count":1})";
  EXPECT_EQ(season.ToJson().Write(), saved);

  SeasonBattlePassInstance later(ConfigOfType(2), services);
  later.FromJson(Json::Parse(saved));
  EXPECT_EQ(later.ToJson().Write(), saved);
  SetTime(1029);
  EXPECT_FALSE(later.IsCanStartBattle());
  SetTime(1030);
  EXPECT_TRUE(later.IsCanStartBattle());
}

TEST_F(PassesTest, TheFeatureLeavesOutWhatCannotBePlayed) {
  // Passes 7 and 5 stay. The second 5 repeats an id, 1 has no stages, 2 has an unknown type, and
  // the stages of 3 do not begin at 1.
  const char* file =
      R"({"pass_shop_items": [{"id": 7, "equivalent": 5, "default_price": "$5"}], "battle_pass_list": [
      {"id": 7, "type": 2, "hard_currency_complete_price": 9, "stages": [{"Id": 1, COSTS}]},
      {"id": 5, "type": 1, "stages": [{"Id": 1, COSTS}]},
      {"id": 5, "type": 2, "hard_currency_complete_price": 9, "stages": [{"Id": 1, COSTS}]},
      {"id": 1, "type": 1}, {"id": 2, "type": 3, "stages": [{"Id": 1, COSTS}]},
      {"id": 3, "type": 1, "stages": [{"Id": 2, COSTS}]}]})";
  auto& feature =
      AddFeatureWith(engine::Replace(file, "COSTS", R"("skip_price": 7, "completion_points": 10)"));
  ASSERT_TRUE(Start());
  ASSERT_EQ(feature.Instances().size(), 2u);
  EXPECT_TRUE(feature.GetBattlePassInstance(7)->AsSeason());
  EXPECT_FALSE(feature.GetBattlePassInstance(5)->AsSeason());
  EXPECT_TRUE(HasLogged("The pass 3 is left out"));

  // The save also holds an id the file does not know, a key that is no number and a pass that was
  // left out. Pass 5 is still read, with its end as a number and its level as text, the reverse of
  // how it writes them.
  feature.PrepareFromSave(Json::Parse(
      R"({"9": {}, "five": {}, "3": {"pass_purchased": true}, "5": {"time_to_end": 1010, "current_level": "2"}})"));
  EXPECT_EQ(feature.GetBattlePassInstance(5)->GetSecondsToEnd(), 10);
  EXPECT_EQ(feature.GenerateSaveData()["5"]["current_level"].AsInt(), 2);
  EXPECT_TRUE(feature.GenerateSaveData()["3"]["pass_purchased"].AsBool()) << "the next file may mend it";
  EXPECT_TRUE(feature.GenerateSaveData().Has("9")) << "an older copy of the file counts for now";
}

TEST_F(PassesTest, WithoutAUsableFileTheStartFails) {
  // The text is broken JSON.
  AddFeatureWith("[");
  EXPECT_FALSE(Start());
}

}  // namespace
}  // namespace Tovaru::GameCore::Features::BattlePass
