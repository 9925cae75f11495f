/*
 * Defines the alerts of the rating dialogue as plain data: the handlers to run for the possible
 * answers and, for the reward, its size.
 */
#pragma once
#include "framework/alerts/alerts.h"

namespace Tovaru::GameCore::Features::Alerts {

// Does the player like the game?
struct RateAlert : Alert {
  Block<> BadRatedHandler;
  Block<> RateContinuedHandler;
  Block<> RatePostponedHandler;

  // The three blocks share one type, so swapping two of them compiles and silently mixes up the
  // answers.
  RateAlert(Block<> badRatedHandler, Block<> rateContinuedHandler, Block<> ratePostponedHandler)
      : BadRatedHandler(std::move(badRatedHandler)),
        RateContinuedHandler(std::move(rateContinuedHandler)),
        RatePostponedHandler(std::move(ratePostponedHandler)) {}
};

struct RewardRateAlert : Alert {
  Block<> RewardTaken;
  // Only for display; the payment uses the rate feature's own parameter.
  double RewardCount;

  RewardRateAlert(Block<> rewardTaken, double rewardCount)
      : RewardTaken(std::move(rewardTaken)), RewardCount(rewardCount) {}
};

struct ReviewRateAlert : Alert {
  Block<> AppRatedHandler;
  Block<> RatePostponedHandler;

  // Here too the order matters, with rating first and postponing second.
  ReviewRateAlert(Block<> appRatedHandler, Block<> ratePostponedHandler)
      : AppRatedHandler(std::move(appRatedHandler)), RatePostponedHandler(std::move(ratePostponedHandler)) {}
};

// Offers to write to the support.
struct BadRateAlert final : Alert {};

void DeclareRateAlerts();

}  // namespace Tovaru::GameCore::Features::Alerts
