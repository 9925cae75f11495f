/*
 * Runs the rewards feature with a game that knows rewards only as texts. One ledger object is both
 * factory and adapter, so a reward made from JSON comes back to it when taken, and its string
 * shows which ones arrived and in what order. The second test needs no game, since views are found
 * from the config alone.
 */
#include "framework/meta/rewards/rewards_feature.h"
#include "framework/testing/feature_testing.h"

namespace Tovaru::GameCore::Features::Rewards {
namespace {

using engine::Json;

struct NamedReward final : IReward {
  explicit NamedReward(std::string type) : type(std::move(type)) {}
  std::string Type() const override { return type; }
  std::string type;
};

// Its rewards are texts, and each that is taken is written down.
struct RewardLedger final : IRewardsAdapter, IRewardsFactory {
  std::shared_ptr<const IReward> CreateReward(const Json& node) const override {
    // Anything but a text gives null, which the feature has to leave out of the set.
    return node.IsText() ? std::make_shared<NamedReward>(node.Text()) : nullptr;
  }
  void TakeRewards(const RewardSet& set) override {
    for (const auto& each : set.Rewards) taken += each->Type();
  }
  std::string taken;
};

using RewardsFeatureTest = FeatureTest;

TEST_F(RewardsFeatureTest, SetsHoldWhatTheGameCanReadOnceItIsThere) {
  RewardsFeature rewards;
  // The 5 is no text, so "b" and "a" are what should be left.
  const Json list = Json::Parse(R"(["b", 5, "a"])");
  const RewardSet early = rewards.GenerateRewardsFromJson(list, QuestContext);
  rewards.TakeRewards(early);
  EXPECT_TRUE(early.Rewards.empty());
  EXPECT_TRUE(HasLogged("No rewards can be read") && HasLogged("No rewards can be given"));

  const auto ledger = std::make_shared<RewardLedger>();
  rewards.InitializeServices(ledger, ledger);
  // The same rewards as a list, as that list in a text, and as an object, whose members are
  // expected in written order and not sorted by name.
  for (const Json& node : {list, Json(list.Write()), Json::Parse(R"({"z": "b", "y": "a"})")}) {
    rewards.TakeRewards(rewards.GenerateRewardsFromJson(node, QuestContext));
    // The exchange empties the ledger, or the next round would see "baba".
    EXPECT_EQ(std::exchange(ledger->taken, {}), "ba") << node.Write();
  }
}

TEST_F(RewardsFeatureTest, OnlyTheFirstCollectionOfATypeGivesViews) {
  const RewardsFeature rewards(engine::Read<RewardsFeatureConfig>(Json::Parse(R"({"rewardCollections": [
      {"rewardType": "gold", "defaultRewardConfig": {"template": "plain"},
       "viewConfigs": [{"template": "nameless"}, {"viewType": "small", "template": "tiny"}]},
      {"rewardType": "gold", "viewConfigs": [{"viewType": "big", "template": "huge"}]}]})")));
  // "big" stands only in the second gold collection and "Gold" differs in case, so neither is
  // found. The empty view type gives the default, not the nameless view.
  const std::tuple<const char*, const char*, const char*> cases[]{
      {"gold", "", "plain"}, {"gold", "small", "tiny"}, {"gold", "big", "none"}, {"Gold", "", "none"}};
  for (const auto& [type, viewType, wanted] : cases) {
    const RewardViewConfig* view = rewards.GetRewardViewConfig(NamedReward(type), viewType);
    EXPECT_EQ(view ? view->view : "none", wanted) << type << " " << viewType;
  }
}

}  // namespace
}  // namespace Tovaru::GameCore::Features::Rewards
