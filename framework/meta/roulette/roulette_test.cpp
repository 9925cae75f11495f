/*
 * Tests the roulette on a season of six slots that lasts 100 seconds. The fixture plays the game's
 * part and accepts every main reward. Its Begin adds the files and the feature, starts them,
 * triggers a season and builds the wheel, in that order, because each step uses what the one
 * before has set up. The draw function is also tested alone, with fixed draws in place of random
 * ones.
 */
#include "framework/core/remote_files.h"
#include "framework/meta/roulette/roulette_feature.h"
#include "framework/testing/feature_testing.h"

namespace Tovaru::GameCore::Features::Roulette {
namespace {

// Six slots, of which the fourth has a rarity without a weight.
constexpr const char* kSixSlots = R"({
  "ticket_roll_price": [{"before_spin": 3, "price": 10}, {"before_spin": 10, "price": 20}],
  "probabilities": [{"rarity": 0, "probability": 1}], "recovery_ads_time": 0, "amount_spin_for_ads": 0,
  "roulette_list": [{"id": 1, "duration": 100, "slot_range": 3, "rewards": [
    {"id": 1, "taken_count": 1, "main_reward": {"additional_info": {"amount": 5}}},
    {"id": 2, "taken_count": 2, "main_reward": {}}, {"id": 3, "taken_count": 1, "main_reward": {}},
    {"id": 4, "taken_count": 1, "main_reward": {"rarity": 7}}, {"id": 5, "taken_count": 1, "main_reward": {}},
    {"id": 6, "taken_count": 1, "main_reward": {}}]}]})";

struct RouletteFiles final : Feature, IRemoteFiles {
  RouletteFiles(std::string newest, std::string included)
      : Feature(FeatureDependencyType::PELXFiles, "Files"), newest(newest), included(included) {}
  // The name is ignored, so the two texts answer for whichever file is asked for.
  std::string TextByName(const std::string&) const override { return newest; }
  std::string IncludedText(const std::string&) const override { return included; }
  engine::Task<AsyncResult> InitProcess(FeaturesInitOptions, IFeatureStorage&) override { co_return {}; }
  std::string newest, included;
};

class RouletteTest : public FeatureTest, public IRouletteAdapter {
 protected:
  void TakeReward(const RouletteReward&) override {}
  bool CanTakeMainReward(const RouletteReward&) const override { return true; }

  RouletteFeature& Begin(std::string newest = kSixSlots) {
    Add<RouletteFiles>(newest, kSixSlots);
    auto& roulette = Add<RouletteFeature>();
    EXPECT_TRUE(Start());
    // Season 5 is not in the file, so the default one starts, and -1 asks for its configured
    // duration of 100.
    roulette.TriggerRoulette(5, -1, -1);
    roulette.Initialize(*this);
    return roulette;
  }

  static std::set<size_t> Winners(const RouletteFeature& roulette, size_t from) {
    std::set<size_t> winners;
    // Enough draws that a slot with a fair share of the weight is practically sure to appear.
    // value() throws when no slot has takes, so at least one has to be left.
    for (int i = 0; i < 200; ++i) winners.insert(roulette.GetSlotIndex(from).value());
    return winners;
  }
};

TEST_F(RouletteTest, EachPaidSpinRaisesThePrice) {
  RouletteFeature& roulette = Begin();
  // The count can only go up, so the cases stand in rising order. At 10 spins no tier is left,
  // hence 1 + 5 * 10 = 51.
  for (const auto& [spins, price] : {std::pair{0, 10}, {1, 15}, {2, 20}, {3, 35}, {9, 65}, {10, 51}}) {
    while (roulette.SpinCount() < spins) roulette.IncreaseSpinCount();
    EXPECT_EQ(roulette.GetSpinPrice(), price) << spins;
  }
}

TEST_F(RouletteTest, TheWinnerIsAmongTheNextSlotsThatHaveTakesAndAWeight) {
  RouletteFeature& roulette = Begin();
  // The range covers the indexes 1, 2 and 3, but the last has rarity 7, which weighs 0.
  EXPECT_EQ(Winners(roulette, 1), (std::set<size_t>{1, 2}));
  roulette.SetRouletteItem(5, 0, true);
  // Index 4 is used up, so the three candidates go round the end to 5, 0 and 1.
  EXPECT_EQ(Winners(roulette, 4), (std::set<size_t>{5, 0, 1}));
  for (const int32_t id : {1, 2, 3, 6}) roulette.SetRouletteItem(id, 0, true);
  // Only this slot still has takes, and it wins although its weight is 0.
  EXPECT_EQ(Winners(roulette, 0), std::set<size_t>{3});
  roulette.SetRouletteItem(4, 0, true);
  EXPECT_FALSE(roulette.GetSlotIndex(0));
}

TEST(RouletteDraw, WeighsInOrderAndBothEndsCanOccur) {
  // The sum is 4, so a draw of 0.24 leaves 0.96 and the weight of 1 wins, while 0.25 leaves
  // exactly 1 and passes on to the 3. At 1.0 nothing falls below 0, and the first place is given.
  const float weights[] = {0, 1, 3};
  for (const auto& [draw, index] : {std::pair{0.0f, 1u}, {0.24f, 1}, {0.25f, 2}, {0.99f, 2}, {1.0f, 0}})
    EXPECT_EQ(GetRandomIndexFromProbabilityArray(weights, draw), index) << draw;
}

TEST_F(RouletteTest, ARunningSeasonKeepsWhatWasSavedAndAnEndedOneStartsAfresh) {
  RouletteFeature& roulette = Begin();
  EXPECT_TRUE(roulette.IsDefaultSeason());
  EXPECT_EQ(roulette.SecondsToEnd(), 100);
  EXPECT_EQ(roulette.Items()[0].MainReward->AdditionalInfo, R"({"amount":5})");

  // Slot 2 has one of its two takes left. There is no "rwt", so RewardWasTaken should keep its
  // default of true.
  engine::Json saved = engine::Json::Parse(
      R"({"reward_info":[{"id":2,"slot":{"tkcnt":1,"mnrw":true}}],"reward_set_info":1,"spin":4})");
  // The end time of the season now running is borrowed, so that the loaded one counts as running
  // too.
  saved.Set("end_time", roulette.GenerateSaveData()["end_time"]);
  roulette.PrepareFromSave(saved);
  roulette.TriggerRoulette(1, -1, -1);
  roulette.Initialize(*this);
  EXPECT_TRUE(roulette.RewardWasTaken());
  EXPECT_EQ(roulette.Items()[1].TakeCount, 1);
  // Building the wheel must leave the saved slots as they were.
  EXPECT_EQ(roulette.GenerateSaveData()["reward_info"], saved["reward_info"]);

  saved.Set("end_time", -1);
  roulette.PrepareFromSave(saved);
  EXPECT_FALSE(roulette.IsActive());
  roulette.TriggerRoulette(1, -1, -1);
  EXPECT_EQ(roulette.SpinCount(), 0);
  // No Initialize is needed in between: TriggerRoulette refills the slots that are already built.
  EXPECT_EQ(roulette.Items()[1].TakeCount, 2);
}

TEST_F(RouletteTest, AFileWithoutTheFirstSeasonGivesWayToTheIncludedOne) {
  // The newest text has no seasons, so six slots can only come from the included one.
  EXPECT_EQ(Begin(R"({"roulette_list": []})").Items().size(), 6u);
}

TEST_F(RouletteTest, WithoutAnyUsableFileTheStartFails) {
  // The newest text is a list that is never closed, so it does not parse, and the included one
  // offers nothing to fall back on.
  Add<RouletteFiles>("[", "");
  Add<RouletteFeature>();
  EXPECT_FALSE(Start());
}

}  // namespace
}  // namespace Tovaru::GameCore::Features::Roulette
