/*
 * Runs a reward button as a small state machine. A tap in the Grant state reports it, raises the
 * success event and turns the button busy; a timer of one real second brings Grant back, and a tap
 * before that only shows a tip. Each change of state goes through SwitchState, which ends the
 * running timer and sets what is visible. Taps count only after Init, since an unbound button
 * ignores them.
 */
#include "game/ui/kit/purchases/ads_button.h"

#include "engine/core/format.h"
#include "foundation/base/logger.h"
#include "framework/localization/localization_feature.h"
#include "game/api/quest_events.h"
#include "game/meta/player/analytics_manager.h"
#include "game/ui/kit/basics/state_objects.h"

namespace Tovaru::Game {

void AdsViewLoadingController::ShowTips() {
  if (tipsContainer) tipsContainer->ShowUITips(GameCore::Localize("TIPS_NOT_LOAD_ADS"), *root, true, 1.33f);
}

void AdsViewLoadingController::StartProgressAnimation() {
  spin.Kill();
  spin = SpinClockwise(*root).SetRealTime();
}

void AdsViewLoadingController::Disable() {
  spin.Kill();
  if (tipsContainer) tipsContainer->ForceHideTips();
}

void AdsButton::Init(std::string place, engine::Ref<TipsAnimationContainer> tips, AdsStatesType statesType) {
  viewController->InjectActivation(std::move(tips));
  // No path leads back to Unbound, so later calls skip this and keep the first source and kind.
  if (state == State::Unbound) {
    source = place.empty() ? GetObject().Path() : std::move(place);
    type = statesType;
  }
  disp += button->OnClick().Subscribe([this] { OnAdsClicked(); });
  SwitchState(State::Grant);
  if (!shine) return;
  shine->Init();
  disp += engine::Subscription::Do([glare = shine] {
    if (glare) glare->Dispose();
  });
}

void AdsButton::Disable() {
  // A BattleSpeed button keeps its state and its running timer when it is hidden.
  if (state != State::Unbound && type == AdsStatesType::Standard) SwitchState(State::Disabled);
}

void AdsButton::OnAdsClicked() {
  switch (state) {
    case State::Unbound:
      return;
    case State::Grant:
      return Grant();
    case State::Busy:
      LazyInject<AnalyticsManager>()->ReportAdsNotReady(source);
      return viewController->ShowTips();
    case State::Disabled:
      // The tap that wakes the button gives no reward; that takes a second tap.
      return SwitchState(State::Grant);
  }
}

void AdsButton::Grant() {
  const engine::Ref<AdsButton> self = this;  // the reward may end its screen
  LazyInject<AnalyticsManager>()->ReportAdsFree(source);
  succeeded.Raise();
  ViewAdsEventModule::OnEvent();
  if (self) SwitchState(State::Busy);
}

std::string AdsButton::NameOf(State which) const {
  const bool isOfSpeed = type == AdsStatesType::BattleSpeed;
  switch (which) {
    case State::Unbound:
      return "";
    case State::Grant:
      return isOfSpeed ? "SpeedRewardGrantState" : "GrantRewardState";
    case State::Busy:
      return isOfSpeed ? "SpeedRewardPostAdsState" : "PostAdsState";
    case State::Disabled:
      return "DisableAdsState";
  }
  return "";
}

void AdsButton::SwitchState(State next) {
  constexpr float kBusySeconds = 1;
  DebugUtils::Log("AdsButton", engine::Format("SwitchState {0} TO {1}", NameOf(state), NameOf(next)));
  // Must come first: a timer left from Busy would otherwise turn a disabled button back to Grant.
  busy.Kill();
  if (viewController && (state == State::Busy || next == State::Disabled)) viewController->Disable();
  state = next;
  const bool hasOwnLook = state == State::Grant && grantState;
  SetShown(grantState, hasOwnLook);
  // The ready look also serves for Disabled, and for Grant when there is no grantState.
  SetShown(readyState, state != State::Busy && !hasOwnLook);
  SetShown(loadingState, state == State::Busy);
  if (state != State::Busy) return;
  viewController->StartProgressAnimation();
  busy = engine::Tween::After(kBusySeconds, [this] { SwitchState(State::Grant); })
             .SetRealTime()
             .SetTarget(*this);
}

}  // namespace Tovaru::Game
