/*
 * Decides when the home page may ask for a rating and for consent to tracking. RateModel gathers
 * flags from the battle flow: a start clears them, an end records a win, a close opens the chance,
 * and TryOpenRate spends it. AppTrackingModel reads the status, asks for consent if it is not yet
 * given, and preloads an ad where that is allowed.
 */
#include "game/ui/hub/home/prompts.h"

#include "framework/analytics/consent/app_tracking_feature.h"
#include "framework/core/start_services.h"
#include "framework/core/tqgc.h"
#include "framework/ui/rate/rate_feature.h"
#include "game/api/battle_flow.h"
#include "game/meta/story/storyline_state.h"

namespace Tovaru::Game {

RateModel::RateModel() {
  const IBattleFlow& flow = The<IBattleFlow>();
  const auto forget = [this](auto...) { isWon = isAfterBattle = isTryOpen = false; };
  disp += flow.OnStartBattle().Subscribe(forget);
  disp += flow.OnStartCustomBattle().Subscribe(forget);
  disp += flow.OnEndBattle().Subscribe([this, &flow](const BattleProgress& battle) {
    isWon = battle.result == BattleResult::Win && flow.CurrentBattleType() == BattleType::None;
  });
  disp += flow.OnCloseBattle().Subscribe([this](int32_t) {
    isAfterBattle = true;
    isTryOpen = false;
  });
}

bool RateModel::IsAvailableOpenRate() const {
  return isAfterBattle && isWon && !isTryOpen && The<ActivitiesState>().Storyline().LastPassedLocation() >= 0;
}

bool RateModel::TryOpenRate() {
  using namespace GameCore::Features::Rate;
  if (!IsAvailableOpenRate()) return false;
  // Set before the feature answers, so a refusal uses up the chance as well. Another comes only
  // after a further battle has closed.
  isTryOpen = true;
  auto* rate = FindThe<RateFeature>();
  return rate && rate->TryToOpenRate() == RateRequestStatus::ShowingAlert;
}

engine::Task<> AppTrackingModel::TryToStartInitRequest() {
  using GameCore::Adapters::AppTracking::AppTrackingStatus;
  using GameCore::Features::AppTracking::AppTrackingFeature;
  const engine::Ref<AppTrackingFeature> tracking = FindThe<AppTrackingFeature>();
  if (isComplete || !tracking) co_return;
  // The model may go during either wait, so the Ref is tested before members are used again.
  const engine::Ref<AppTrackingModel> self = this;
  const AppTrackingStatus status = co_await tracking->GetStatusAsync();
  bool isAuthorized = status == AppTrackingStatus::Authorized;
  if (self && tracking && !isAuthorized)
    isAuthorized = IsTrackingAuthorized(co_await tracking->TryToRequestAppTrackingAuthorization());
  if (!self) co_return;
  // Without consent this stays false, and the next call goes through the request again.
  isComplete = isAuthorized;
  if (CanLoadAds(status)) PreloadAds();
}

void AppTrackingModel::PreloadAds() {
  // The exchange returns the old value and sets the flag in one step, so only the first call gets
  // past it.
  if (std::exchange(hasPreloaded, true)) return;
  auto* preload = FindThe<GameCore::IAdsPreload>();
  if (preload && !preload->IsRewardedAdsAvailable()) preload->TryToLoadRewardedAdsAsync().Forget();
}

}  // namespace Tovaru::Game
