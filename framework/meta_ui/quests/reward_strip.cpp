/*
 * Swaps a row of reward views in for the right container by cross-fading the two groups, and
 * shades the row once it is scrolled away from its start. SetData fills the row, reusing views
 * from an earlier set. The row then shows either on a timer from StartShowAnimation or through
 * Peek, which lasts until the input controller reports a touch. Both ways share the tween `fade`,
 * so each change kills the one before it.
 */
#include "framework/meta_ui/quests/reward_strip.h"

#include "engine/ui/ui_tweens.h"
#include "framework/core/tqgc.h"
#include "framework/meta_ui/quests/quests_input.h"

namespace Tovaru::GameCore::Features::Quests {

void QuestsRewardsShadowController::OnCreated() {
  bag += rewardsScroll->OnMoved().Subscribe([this](engine::Vec2) {
    // The content moves to negative x as it is scrolled. The margin keeps tiny offsets from
    // counting: -0.05 is still at the start, -3 is away.
    const bool isAway = rewardsScroll->Content()->Rect().AnchoredPosition().x < -0.1f;
    // Movement is reported again and again, so the new state is stored and a fade starts only when
    // it differs from the old one.
    if (std::exchange(isShaded, isAway) == isAway) return;
    fade.Kill();
    fade = engine::ui::Fade(*scrollShadow, isAway ? 1 : 0, 0.2f).SetRealTime();
  });
}

void QuestsRewardsShadowController::ResetView() {
  fade.Kill();
  // The flag goes back together with the alpha. Left at true, the next scroll away would count as
  // no change and the shadow would stay hidden.
  isShaded = false;
  scrollShadow->SetAlpha(0);
  rewardsScroll->SetNormalizedPosition({0, 0});
}

void QuestsRewardsController::OnCreated() {
  bag += showRewardsButton->OnClick().Subscribe([this] { Peek(); });
  ShowAtOnce(false);
}

// `reached` is kept as a function and asked at the moment of a tap, so a row filled earlier still
// answers with the present progress.
void QuestsRewardsController::SetData(const Rewards::RewardSet& rewards, bool taken,
                                      std::function<bool()> reached) {
  isTaken = taken;
  isReached = std::move(reached);
  showRewardsButton->SetInteractable(!isTaken);
  ShowRewards(rewards);
}

void QuestsRewardsController::ShowRewards(const Rewards::RewardSet& rewards) {
  // Old views are sorted by the reward they still hold, so this must come before SetReward. The
  // exchange also empties `shown`, whose size gives the places below.
  for (const View& view : std::exchange(shown, {})) {
    view->GetObject().SetActive(false);
    spare[view->Reward()->Type()].push_back(view);
  }
  const auto* feature = FindThe<Rewards::RewardsFeature>();
  for (const auto& reward : rewards.Rewards) {
    const Rewards::RewardViewConfig* look = feature->GetRewardViewConfig(*reward, "small");
    if (!look) continue;
    Rewards::BaseRewardController& view = TakeView(reward->Type(), look->view);
    // A reused view still has its old place among the children. The third view shown gets index 2,
    // and a reward skipped for want of a look leaves no gap.
    view.GetObject().SetSiblingIndex(shown.size());
    view.SetReward(reward, *look);
    shown.emplace_back(&view);
  }
}

Rewards::BaseRewardController& QuestsRewardsController::TakeView(const std::string& type,
                                                                 const std::string& address) {
  std::vector<View>& free = spare[type];
  if (free.empty())
    return engine::Instantiate(address, rewardsRoot.Get()).Get<Rewards::BaseRewardController>();
  // Copied before pop_back, which destroys the element that back() refers to.
  const View view = free.back();
  free.pop_back();
  view->GetObject().SetActive(true);
  return *view;
}

void QuestsRewardsController::StartShowAnimation() {
  // Has to come first, as it ends a peek and an earlier timer but also hides the row. With the
  // default times the row stands for 1.3 seconds and is gone after 1.5.
  StopAnimations();
  ShowAtOnce(true);
  showing = engine::Tween::After(startTime, [this] { FadeTo(false); }).SetRealTime().SetTarget(*this);
}

void QuestsRewardsController::StopAnimations() {
  showing.Kill();
  ResetView();
  // Comes after ResetView, because ending a peek there starts a fade that has to be cut off here.
  ShowAtOnce(false);
}

void QuestsRewardsController::ResetView() {
  if (isPeeking) {
    EndPeek();
    touchEnd.End();
    showRewardsButton->SetInteractable(!isTaken);
  }
  shadowController->ResetView();
}

void QuestsRewardsController::Peek() {
  auto* input = GetObject().FindAbove<QuestsInputController>();
  // An empty `isReached` is ruled out before the call, since calling an empty std::function
  // throws. Taps during a fade are ignored.
  if (!input || isPeeking || fade.IsActive() || !isReached || isReached()) return;
  // Otherwise the timer of the show animation could fade the row out in the middle of the peek.
  showing.Kill();
  ResetView();
  isPeeking = true;
  showRewardsButton->SetInteractable(false);  // the touch that closes it must not open it again
  FadeTo(true);
  input->LockInput();
  // The touch may have chosen another tab, whose quests take the place of this row.
  nextTouch = input->OnInputUnlocked().Subscribe([this, input] {
    if (HasEnded()) return;
    EndPeek();
    // The row starts to go at the first event, but the button waits for this second one.
    touchEnd = input->OnInputUnlockedPost().Subscribe([this] {
      if (HasEnded()) return;
      showRewardsButton->SetInteractable(!isTaken);
      touchEnd.End();
    });
  });
}

void QuestsRewardsController::EndPeek() {
  isPeeking = false;
  nextTouch.End();
  FadeTo(false);
}

void QuestsRewardsController::ShowAtOnce(bool on) {
  fade.Kill();
  rewardsFade->SetAlpha(on ? 1 : 0);
  rightContainerFade->SetAlpha(on ? 0 : 1);
  rewardsFade->GetObject().SetActive(on);
}

void QuestsRewardsController::FadeTo(bool on) {
  fade.Kill();
  // Fading in needs the object active from the start, while fading out keeps it active until the
  // tween is done.
  if (on) rewardsFade->GetObject().SetActive(true);
  fade = engine::Sequence()
             .Append(engine::ui::Fade(*rewardsFade, on ? 1 : 0, time).SetEase(ease))
             .Join(engine::ui::Fade(*rightContainerFade, on ? 0 : 1, time).SetEase(ease))
             .SetRealTime()
             .SetTarget(*this)
             .OnDone([this, on] { rewardsFade->GetObject().SetActive(on); });
}

}  // namespace Tovaru::GameCore::Features::Quests
