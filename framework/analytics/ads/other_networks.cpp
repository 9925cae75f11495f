/*
 * Holds what some of the ad networks do when the game is paused or resumed, and how one of them
 * answers Show.
 */
#include "framework/analytics/ads/other_networks.h"

#include "engine/core/clock.h"
#include "foundation/base/logger.h"

namespace Tovaru::Ads {

using DelegateUtils::SafeInvoke;

void BravoAdsNetModule::OnAppPaused() {
  if (isShowing) SafeInvoke(onClick);
}

void DeltaOfferWallProcessor::StartTimer() { dueAt = engine::The<engine::Clock>().UnscaledTime() + Delay; }

void DeltaAdsNetModule::OnAppPaused() { Logger::Log("DeltaAdsNetModule", "App paused"); }
void DeltaAdsNetModule::OnAppResumed() { Logger::Log("DeltaAdsNetModule", "App resumed"); }

void EchoAdsNetModule::OnAppResumed() {
  // Outcome and handlers are cleared before a handler is called, so a second resume tells nothing
  // twice.
  const State outcome = std::exchange(currentState, State::None);
  if (outcome == State::None) return;
  const ShowHandlers handlers = std::exchange(shown, {});
  if (outcome == State::Fail) return SafeInvoke(handlers.onFail);
  SafeInvoke(outcome == State::Showed ? handlers.onSuccess : handlers.onSkip);
}

void FoxtrotAdsNetModule::Show(AdType type, ShowHandlers handlers) {
  // An offer wall fails; the other types succeed with no ad shown.
  type == AdType::OfferWall ? SafeInvoke(handlers.onFail) : SafeInvoke(handlers.onSuccess);
}

}  // namespace Tovaru::Ads
