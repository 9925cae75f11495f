/*
 * Describes the daily login calendars as the config files hold them: the remote list with its days
 * and rewards, and the look of the reward items on the screen. Each struct names its keys and
 * limits in its own Fields.
 */
#pragma once
#include "foundation/assets/addressable_sprite.h"
#include "framework/core/track_reward.h"
#include "framework/meta/rewards/track_reward_look.h"

namespace Tovaru::GameCore::Features::DailyLogin {

using DailyLoginReward = TrackReward;

struct DailyLoginRewardsConfig {
  int32_t day = 0;  // from 1
  std::optional<DailyLoginReward> mainReward, alternativeReward;

  // The result may be empty: one reward does not stand in for the other.
  const std::optional<DailyLoginReward>& Choose(bool isMain) const {
    return isMain ? mainReward : alternativeReward;
  }

  static void Fields(auto& self, auto& field) {
    field("day", self.day, {.min = 1});
    field("main_reward", self.mainReward);
    field("alternative_reward", self.alternativeReward);
  }
};

// One calendar.
struct DailyLoginElementConfig {
  // The save refers to its calendar by this number, so giving it to another calendar hands that
  // one the player's progress.
  int32_t id = 0;
  // With 7, a calendar begun on day 100 runs through day 107 and ends as day 108 begins.
  int32_t dayTimeDuration = 0;   // it runs a day longer than this
  bool enableSpareTime = false;  // who was away past its end goes on where he was
  // Found by their day and not by their place, so gaps are allowed and the first of two equal days
  // wins.
  std::vector<DailyLoginRewardsConfig> rewards;

  static void Fields(auto& self, auto& field) {
    field("id", self.id);
    field("day_time_duration", self.dayTimeDuration, {.min = 1});
    field("enable_spare_time", self.enableSpareTime);
    field("rewards", self.rewards);
  }
};

// The remote file.
struct DailyLoginConfig {
  std::vector<DailyLoginElementConfig> calendars;

  static void Fields(auto& self, auto& field) { field("dl_list", self.calendars, {.required = true}); }
};

struct RewardViewConfig : TrackRewardLook {
  engine::Color rewardTakeColor = engine::kWhite;

  static void Fields(auto& self, auto& field) {
    // The base reads its fields from the same object, so they stand beside rewardTakeColor and not
    // in a section of their own.
    TrackRewardLook::Fields(self, field);
    field("rewardTakeColor", self.rewardTakeColor);
  }
};
using RewardItemView = RewardViewConfig;

struct DailyLoginViewConfig {
  AddressableSprites::AddressableSprite background;
  std::vector<RewardViewConfig> rewardItems;

  static void Fields(auto& self, auto& field) {
    field("background", self.background);
    field("rewardItems", self.rewardItems);
  }
};

// content/config/features/daily_login.json
struct DailyLoginFeatureConfig {
  std::string paramsFileName = "daily_login_defaults.json";
  DailyLoginViewConfig viewConfig;

  static void Fields(auto& self, auto& field) {
    field("paramsFileName", self.paramsFileName);
    field("viewConfig", self.viewConfig);
  }
};

}  // namespace Tovaru::GameCore::Features::DailyLogin
