#pragma once
#include "engine/data/fields.h"

namespace Tovaru::GameCore {

// How the rewards of one type look on the track of a battle pass or of the daily login.
struct TrackRewardLook {
  int32_t type = 0;
  std::string customRewardViewTemplate;  // with a RewardViewController
  std::string localizationKey;
  bool shine = false;
  engine::Color backgroundColor = engine::kWhite;
  engine::Color rewardCountTextColor = engine::kWhite, rewardNameTextColor = engine::kWhite;

  static void Fields(auto& self, auto& field) {
    field("type", self.type, {.required = true});
    field("customRewardViewTemplate", self.customRewardViewTemplate, {.required = true});
    field("localizationKey", self.localizationKey);
    field("shine", self.shine);
    field("backgroundColor", self.backgroundColor);
    field("rewardCountTextColor", self.rewardCountTextColor);
    field("rewardNameTextColor", self.rewardNameTextColor);
  }
};

}  // namespace Tovaru::GameCore
