/*
 * Carries the texts and rewards of an update to the alert that shows them. Everything is moved in,
 * so the alert owns its data. With an empty reward set CanTakeReward is false, and the news can be
 * closed at once.
 */
#pragma once
#include "framework/alerts/alerts.h"
#include "framework/meta/rewards/rewards_feature.h"

namespace Tovaru::GameCore::Features::Alerts {

// What a new version brings.
struct AppUpdateNewsAlert : Alert {
  std::string HeaderKey;
  std::string DescriptionKey;
  std::vector<std::string> ChangeKeysList;
  Rewards::RewardSet RewardSet;

  AppUpdateNewsAlert(std::string headerKey, std::string descriptionKey,
                     std::vector<std::string> changeKeysList, Rewards::RewardSet rewardSet)
      : HeaderKey(std::move(headerKey)),
        DescriptionKey(std::move(descriptionKey)),
        ChangeKeysList(std::move(changeKeysList)),
        RewardSet(std::move(rewardSet)) {}
  bool CanTakeReward() const { return !RewardSet.Rewards.empty(); }
};

void DeclareAppUpdateNews();

}  // namespace Tovaru::GameCore::Features::Alerts
