/*
 * Supplies a small, fixed set of quests for tests. The blocks start as parsed JSON, the
 * constructor adds their quests, and QuestBlockConfigs turns the result into configs when it is
 * called, so a test can alter the blocks before that.
 */
#pragma once
#include "engine/core/format.h"
#include "framework/meta/quests/default_quests.h"

namespace Tovaru::GameCore::Features::Quests {

// A game with all four kinds of blocks. Each quest pays as many crystals as its target is high.
struct SampleQuests final : IGameQuestsModule {
  // The keys also pick the chest: Quest("second", 20, 2, "first") follows "first", pays 20 and has
  // a silver chest, while one key gives wood.
  static engine::Json Quest(std::string id, int32_t target, int32_t keys, std::string after = {}) {
    using engine::Json;
    const Json reward = Json::Object({{"reward_type", 0}, {"currency", 1}, {"amount", target}});
    return Json::Object({{"id", id},
                         {"previous_id", after},
                         {"type", "wave"},
                         {"chest_type", keys > 1 ? "silver" : "wood"},
                         {"keys_amount", keys},
                         {"probability", 1},
                         {"max_progress_value", target},
                         {"rewards", Json::List({reward})}});
  }

  SampleQuests() {
    using engine::Json;
    // Though declared further down, blocks is already parsed here, because member initialisers run
    // before the constructor's body.
    blocks.At("main_quests")
        .Set("quests", Json::List({Quest("first", 10, 1), Quest("second", 20, 2, "first")}));
    blocks.At("event_quests")
        .Set("quests", Json::List({Quest("small", 1, 1), Quest("big", 50, 3), Quest("long", 2500, 2)}));
    // Five quests for a block that draws three. Two of them bring 6 keys, enough for the 5 that
    // its chest asks.
    for (const char* id : {"d1", "d2", "d3", "d4", "d5"})
      blocks.At("daily_pack").At("quests").Add(Quest(id, 5, 3));
    // One quest, though the block draws two: the case of a pool that is too small.
    blocks.At("week_pack").Set("quests", Json::List({Quest("w1", 100, 1)}));
  }

  IQuestsFeatureParams FeatureParams() const override { return {.ResetPrice = 15}; }
  IQuestsServiceCollection ServiceCollection() const override { return services; }
  std::vector<BlockConfigPtr> QuestBlockConfigs() const override {
    return DefaultQuestsConfigsFactory().CreateBlockConfigs(blocks);
  }
  bool CanTakeChestReward(const IQuestBlockChest&) const override { return allowsChests; }
  std::string GetQuestLocalization(const IQuest& quest) const override {
    return engine::Format("Beat {0} waves", quest.ProgressCount());
  }
  // Only remembers the quest's id, so a test can see where the player was sent.
  void GoToRequest(const IQuest& quest) override { wentTo = quest.Id(); }

  engine::Json blocks = engine::Json::Parse(R"({
    "main_quests": {"order": 2},
    "event_quests": {"order": 3, "chest": {"type": "gold", "reset_after_complete": false, "keys_amount_to_complete": 4,
                                           "rewards": [{"reward_type": 0, "currency": 1, "amount": 400}]}},
    "daily_pack": {"order": 1, "can_user_reset": true, "random_quests_count": 3, "time_duration": 86400,
                   "chest": {"type": "gold", "keys_amount_to_complete": 5,
                             "rewards": [{"reward_type": 0, "currency": 1, "amount": 500}]}},
    "week_pack": {"order": 4, "random_quests_count": 2, "time_duration": 604800}
  })");
  IQuestsServiceCollection services;
  bool allowsChests = true;
  std::string wentTo;
};

}  // namespace Tovaru::GameCore::Features::Quests
