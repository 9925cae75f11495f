/*
 * Plays whole sessions against the quests feature with sample quests, a purse that adds up rewards
 * and a clock the tests move forward. Each test changes the sample module if it needs to,
 * connects, and then acts as the player would. Results are read from the purse, the active ids,
 * the game's currency and the save.
 */
#include "framework/device/core_defaults_feature.h"
#include "framework/meta/quests/quests_feature.h"
#include "framework/meta/testing/sample_quests.h"
#include "framework/testing/feature_testing.h"
#include "framework/time/chronometer_feature.h"

using engine::Json;

namespace Tovaru::GameCore::Features::Quests {
namespace {

// Creates the rewards as well as paying them, so the cast in TakeRewards can count on finding
// Crystals.
struct Purse final : Rewards::IRewardsAdapter, Rewards::IRewardsFactory {
  struct Crystals final : Rewards::IReward {
    std::string Type() const override { return "crystals"; }
    int32_t amount = 0;
  };
  std::shared_ptr<const Rewards::IReward> CreateReward(const Json& node) const override {
    auto reward = std::make_shared<Crystals>();
    reward->amount = node["amount"].AsInt();
    return reward;
  }
  void TakeRewards(const Rewards::RewardSet& set) override {
    for (const auto& each : set.Rewards) total += static_cast<const Crystals&>(*each).amount;
  }
  int32_t total = 0;
};

// Can be shut in the middle of a test, which makes building a block fail while the existing ones
// live on.
struct Gate final : IQuestsActivationVerifier {
  bool CanActivateQuest(const IQuestConfig&) const override { return true; }
  bool CanActivateBlock(const std::string&) const override { return isOpen; }
  bool isOpen = true;
};

class QuestBlocksTest : public FeatureTest {
 protected:
  QuestBlocksTest() {
    Add<Rewards::RewardsFeature>().InitializeServices(purse, purse);
    engine::The<Tovaru::Chronometer::TimeModule>().Start({});
  }
  // The order matters: the module and the save have to be in place before the connection, which
  // builds the blocks and claims their saved state.
  void Connect(const Json& saved = {}) {
    if (module) quests.InitializeServices(module);
    Start();
    quests.PrepareFromSave(saved);
    core.ConnectWithGame(&game, nullptr);
  }
  // The block has to exist, as it is not checked for null.
  std::vector<std::string> Active(const std::string& block) const {
    std::vector<std::string> ids;
    for (const QuestPtr& quest : quests.FindBlock(block)->ActiveQuests()) ids.push_back(quest->Id());
    return ids;
  }
  // Hands in the whole target at once, which completes a quest from any starting point. The quest
  // is returned because the block may drop it once its reward is taken.
  QuestPtr Finish(const std::string& block, size_t index) {
    const QuestPtr quest = quests.FindBlock(block)->ActiveQuests().at(index);
    quests.UpdateQuest(quest->Id(), int64_t(quest->MaxProgressValue()));
    return quest;
  }
  int64_t Reset(const BlockPtr& block) {  // 0, or how it failed
    return quests.ProcessResetBlock(block).Result().ErrorCodeOrDefault();
  }

  std::shared_ptr<Purse> purse = std::make_shared<Purse>();
  std::shared_ptr<SampleQuests> module = std::make_shared<SampleQuests>();
  CoreDefaults::CoreDefaultsFeature& core =
      Add<CoreDefaults::CoreDefaultsFeature>(CoreDefaults::CoreDefaultsFeatureConfig(), events);
  QuestsFeature& quests = Add<QuestsFeature>();
};

using Ids = std::vector<std::string>;

TEST_F(QuestBlocksTest, AChainPaysEachQuestOnceAndBringsTheNext) {
  Connect();
  const QuestPtr first = quests.FindBlock("main_quests")->ActiveQuests().at(0);
  quests.UpdateQuest("first", int64_t(9));
  quests.UpdateQuest("first", 5.0);  // not what it counts in
  // Refused: 9 is short of the target, and the update in doubles did not count. The 4 added below
  // make 13, which is enough.
  quests.TakeReward(first);
  EXPECT_EQ(Active("main_quests"), Ids{"first"});
  quests.UpdateQuest("first", int64_t(4));
  quests.TakeReward(first);
  // The second request finds the quest already paid, so the purse stays at 10.
  quests.TakeReward(first);
  EXPECT_EQ(purse->total, 10);
  EXPECT_EQ(Active("main_quests"), Ids{"second"});
  // The finished quest has left the data and lives on only as an id in the state.
  EXPECT_EQ(quests.GenerateSaveData()["blocks"]["main_quests"].Write(),
            R"({"data":{"second":{"progress_value":0,"reward_taken":false}},)"
            R"("state":{"quests_activated":false,"completed_quests":["first"]}})");
}

TEST_F(QuestBlocksTest, AChestOpensOnceOrFillsAgainFromWhatIsLeft) {
  Connect();
  const ChestPtr once = quests.FindBlock("event_quests")->Chest(),
                 again = quests.FindBlock("daily_pack")->Chest();
  // This quest pays 50 and brings 3 keys, one short of what the chest asks.
  quests.TakeReward(Finish("event_quests", 1));
  quests.TakeChestReward(once, "event_quests");
  EXPECT_EQ(purse->total, 50) << "3 of 4 keys";
  quests.TakeReward(Finish("event_quests", 0));
  module->allowsChests = false;
  quests.TakeChestReward(once, "event_quests");
  // The other quest paid 1 and completed the keys, but the module forbids opening, so the 400 of
  // the chest are still missing.
  EXPECT_EQ(purse->total, 51);
  module->allowsChests = true;
  // Two attempts pay 400 once: 51 becomes 451.
  for (int i = 0; i < 2; ++i) quests.TakeChestReward(once, "event_quests");
  EXPECT_EQ(purse->total, 451);

  for (size_t i = 0; i < 2; ++i) quests.TakeReward(Finish("daily_pack", i));
  quests.TakeChestReward(again, "daily_pack");
  // The two quests brought one key more than the price, and that one stays for the next round.
  EXPECT_EQ(again->StoredKeysCount(), 1);
  EXPECT_FALSE(again->RewardTaken());
}

TEST_F(QuestBlocksTest, APackIsDrawnOnceAndGivesWayWhenItsTimeIsOver) {
  // The daily pack has a few seconds left, while the week pack's time is already over. The entry
  // named gone has no configuration.
  Connect(Json::Parse(R"({"keys_state": {"daily_pack": 2}, "blocks": {
    "daily_pack": {"data": {"d4": {"progress_value": 5}, "gone": {}}, "state": {"quests_activated": true, "start_time": -86397}},
    "week_pack": {"data": {"w1": {"progress_value": 7}}, "state": {"quests_activated": true, "start_time": -604800}}}})"));
  // Only the saved quest is back: the unknown one is dropped, and a pack already marked as
  // activated draws no more.
  EXPECT_EQ(Active("daily_pack"), Ids{"d4"});
  EXPECT_EQ(quests.FindBlock("week_pack")->ActiveQuests().at(0)->ProgressValue(), 0) << "it ended while away";

  std::vector<Ids> told;
  const auto hearing = quests.OnCheckTimerUpdated().Subscribe([&](const Ids& ids) { told.push_back(ids); });
  // Holding the pointer keeps the quest alive after its block has gone, like a row still on the
  // screen.
  const QuestPtr stale = quests.FindBlock("daily_pack")->ActiveQuests()[0];
  Wait(6);
  EXPECT_EQ(told, std::vector<Ids>{{"daily_pack"}});
  const Ids drawn = Active("daily_pack");
  EXPECT_EQ(std::set(drawn.begin(), drawn.end()).size(), 3u);
  // The keys belong to the block's id, so the 2 from the save outlive the replacement.
  EXPECT_EQ(quests.FindBlock("daily_pack")->Chest()->StoredKeysCount(), 2);
  // Quests are compared by pointer, so the old one earns nothing even if the new pack has drawn
  // its namesake.
  quests.TakeReward(stale);
  EXPECT_EQ(purse->total, 0);
}

TEST_F(QuestBlocksTest, AResetThatFailsCostsNothingAndKeepsTheBlock) {
  const auto gate = std::make_shared<Gate>();
  module->services.ActivationVerifier = gate;
  Connect();
  const BlockPtr daily = quests.FindBlock("daily_pack"), week = quests.FindBlock("week_pack");
  game.hardCurrency = 20;
  // Removed after connecting: the block is there, but nothing describes its successor, which gives
  // the code -2 instead of -1.
  module->blocks.Remove("week_pack");
  EXPECT_EQ(Reset(week), -2);
  EXPECT_EQ(Reset(nullptr), -1);
  gate->isOpen = false;
  // The player could pay, but the shut gate lets no fresh block be built, and that is found out
  // before the money is spent.
  EXPECT_EQ(Reset(daily), -1);
  EXPECT_EQ(quests.FindBlock("daily_pack"), daily);
  EXPECT_EQ(game.hardCurrency, 20);

  gate->isOpen = true;
  // The price is 15, so 20 become 5, too little for the second attempt below. The old pointer
  // still serves, as only its id is used.
  EXPECT_EQ(Reset(daily), 0);
  EXPECT_EQ(game.hardCurrency, 5);
  EXPECT_NE(Reset(daily), 0);
  EXPECT_EQ(game.hardCurrency, 5);
}

TEST_F(QuestBlocksTest, WithoutAModuleTheSaveStaysAsItIs) {
  const Json saved =
      Json::Parse(R"({"blocks":{"main_quests":{"data":{"a":{}}}},"keys_state":{"daily_pack":3}})");
  module = nullptr;
  Connect(saved);
  // Without blocks to claim it, the saved entry stays parked and is written back unchanged, next
  // to the restored keys.
  EXPECT_EQ(quests.GenerateSaveData(), saved);
}

TEST_F(QuestBlocksTest, BadEntriesCostOnlyThemselves) {
  module->blocks.At("week_pack").Remove("time_duration");
  module->blocks.At("unknown_block").Set("order", 9);
  module->blocks.At("event_quests").At("quests").Add("text").Add(SampleQuests::Quest("small", 9, 9));
  module->blocks.At("event_quests").At("quests").Add(SampleQuests::Quest("odd", 1, 1).Set("type", "gems"));
  Connect();
  // The week pack has lost its duration and the unknown block is not built, which leaves three.
  EXPECT_EQ(quests.QuestsBlocks().size(), 3u);
  // The text, the second small and the quest of an unknown type are left out, while their
  // neighbours stay in order.
  EXPECT_EQ(Active("event_quests"), (Ids{"small", "big", "long"}));
  EXPECT_TRUE(HasLogged("time_duration"));
  EXPECT_TRUE(HasLogged("a second quest"));
}

}  // namespace
}  // namespace Tovaru::GameCore::Features::Quests
