/*
 * Describes the remote list of passes and the local settings for showing them. Each Fields
 * function ties JSON keys to members, so a key renamed there no longer matches existing files.
 * Reading accepts more than can be played, so the feature asks Fault() before it makes a pass.
 */
#pragma once
#include "framework/backend/shop/shop_item.h"
#include "framework/core/battle_passes.h"
#include "framework/meta/rewards/track_reward_look.h"

namespace Tovaru::GameCore::Features::BattlePass {

// The numbers are the ones the JSON holds, so they must not change.
enum class BattlePassType : int32_t { Default = 1, Season = 2 };

struct BattlePassDataConfig {
  // Also the key of the pass in the save: a new id loses the player's progress.
  int32_t id = 0;
  // Starts as 0, which is neither type, so Fault() refuses a pass that never got one.
  BattlePassType type{};
  int64_t timeToEnd = 0;  // seconds in which it takes points
  std::string eventNameKey = "BATTLE_PASS_MAIN_TITLE", eventDescKey = "BATTLE_PASS_DESCRIPTION";
  // Stage n must stand at index n - 1, as rewards are looked up by level.
  std::vector<StageConfig> stages;

  // Of a season only.
  int64_t endTime = 0;  // seconds of its closing period
  int32_t winCountToComplete = 0;
  int32_t hardCurrencyCompletePrice = 0;
  int64_t attackTimer = 0;  // seconds from a won battle to the next

  std::string Fault() const;  // why it cannot be played, or ""

  static void Fields(auto& self, auto& field) {
    field("id", self.id);
    field("type", self.type);
    field("time", self.timeToEnd, {.min = 0});
    field("end_time", self.endTime, {.min = 0});
    field("win_count_to_complete", self.winCountToComplete);
    // Needs the type read above it: type 2 makes the price required, type 1 leaves it optional.
    // Moved before "type", it would test the 0 of a fresh object.
    field("hard_currency_complete_price", self.hardCurrencyCompletePrice,
          {.required = self.type == BattlePassType::Season, .min = 0});
    field("attack_timer", self.attackTimer, {.min = 0});
    field("name", self.eventNameKey);
    field("desc", self.eventDescKey);
    field("stages", self.stages);
  }
};

// The remote file.
struct BattlePassConfig {
  std::vector<PELX::ProductRecord> shopItems;
  std::vector<BattlePassDataConfig> passes;

  static void Fields(auto& self, auto& field) {
    field("pass_shop_items", self.shopItems);
    field("battle_pass_list", self.passes, {.required = true});
  }
};

struct RewardViewConfig : TrackRewardLook {
  engine::Color paidBackgroundColor = engine::kWhite, paidRewardNameTextColor = engine::kWhite;

  static void Fields(auto& self, auto& field) {
    // The shared look comes first, then the two colours that paid rewards add.
    TrackRewardLook::Fields(self, field);
    field("paidBackgroundColor", self.paidBackgroundColor);
    field("paidRewardNameTextColor", self.paidRewardNameTextColor);
  }
};
using RewardItemView = RewardViewConfig;

// Which template shows which reward on a battle pass.
struct BattlePassViewConfig {
  std::vector<RewardViewConfig> rewardItems;

  static void Fields(auto& self, auto& field) { field("rewardItems", self.rewardItems); }
};

// content/config/features/battle_pass.json
struct BattlePassFeatureConfig {
  // The name under which InitProcess asks for the remote file.
  std::string paramsFileName = "battle_pass_defaults.json";
  BattlePassViewConfig viewConfig;

  static void Fields(auto& self, auto& field) {
    field("paramsFileName", self.paramsFileName);
    field("viewConfig", self.viewConfig);
  }
};

}  // namespace Tovaru::GameCore::Features::BattlePass
