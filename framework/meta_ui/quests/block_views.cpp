/*
 * Drives the chest drawer, the chest with its key progress, and the timer of a quest block. The
 * chest controller takes new data with a cause, and the cause decides whether the drawer opens,
 * closes or waits. The drawer's movements all end in Place, which sets height and fade from one
 * share between 0 and 1, and each new movement first stops the running tween and the pending
 * close. The timer refreshes itself each frame from its block.
 */
#include "framework/meta_ui/quests/block_views.h"

#include "engine/core/format.h"
#include "framework/localization/countdown_text.h"
#include "framework/ui/alert_views/notice_controllers.h"

using engine::Tween;

namespace Tovaru::GameCore::Features::Quests {

// ---- The drawer ----

void QuestsArrowViewController::OnCreated() {
  RectComponent::OnCreated();
  bag += actionButton->OnClick().Subscribe([this] { MoveTo(!isOpen); });
  ResetAnimation();
}

void QuestsArrowViewController::StartShowAnimation(const ChestPtr& chest) {
  if (isOpen) return;
  MoveTo(true);
  // The order matters: MoveTo marks the drawer open, which the delayed close requires, and it also
  // kills any pending close, so the new one must be set afterwards.
  StartHideAnimationWithDelay(chest);
}

void QuestsArrowViewController::StartHideAnimation() {
  if (isOpen) MoveTo(false);
}

void QuestsArrowViewController::StartHideAnimationWithDelay(const ChestPtr& chest) {
  if (!isOpen || chest->RewardAchieved()) return;
  closing.Kill();
  // The delay includes the opening animation, so waitTime counts from the moment the drawer is up.
  // With the defaults it closes after 1 + 3 = 4 real seconds.
  closing = Tween::After(animationTime + waitTime, [this, chest] {
    // Asked again, since the chest may have become ready during the delay; then the drawer stays
    // open.
    if (!chest->RewardAchieved()) MoveTo(false);
  });
  closing.SetRealTime().SetTarget(*this);
}

void QuestsArrowViewController::ResetAnimation() {
  Stop();
  SetOpen(false);
  Place(0);
}

void QuestsArrowViewController::OnBeginDrag(const engine::ui::PointerEvent& event) {
  // Without this a running tween would pull the drawer away from the finger, or a pending close
  // would shut it mid-drag.
  Stop();
  dragStart = HeightOf(event);
  risenAtStart = risen;
  dragged = 0;
}

void QuestsArrowViewController::OnDrag(const engine::ui::PointerEvent& event) {
  dragged = HeightOf(event) - dragStart;
  // For a drawer 200 high that starts closed, a drag of 50 upwards gives a share of 0.25. The
  // lower bound of 1 avoids a division by zero while the rect has no height.
  Place(std::clamp(risenAtStart + dragged / std::max(1.0f, movableRect->Rect().Size().y), 0.0f, 1.0f));
}

float QuestsArrowViewController::HeightOf(const engine::ui::PointerEvent& event) const {
  // Measured in the space of the parent, which does not move along with the drawer during the
  // drag.
  return movableRect->Parent()->ToWorld().Inverse().Apply(event.point).y;
}

void QuestsArrowViewController::MoveTo(bool open) {
  Stop();
  SetOpen(open);
  // Starts from the current share, so a drawer stopped halfway goes on from there without a jump.
  move = Tween::Value(risen, open ? 1.0f : 0.0f, animationTime, [this](float share) { Place(share); });
  move.SetEase(animationEase).SetRealTime().SetTarget(*this);
}

void QuestsArrowViewController::Stop() {
  move.Kill();
  closing.Kill();
}

void QuestsArrowViewController::SetOpen(bool open) {
  isOpen = open;
  upArrowContainer->SetActive(!open);
  downArrowContainer->SetActive(open);
}

void QuestsArrowViewController::Place(float share) {
  risen = share;
  // Truncated so that the drawer rests on a whole unit.
  movableRect->Rect().SetAnchoredPosition({0, std::trunc(movableRect->Rect().Size().y * share)});
  for (const auto& graphic : graphicsFade) graphic->SetAlpha(share);
  contentFade->SetAlpha(share);
}

// ---- The chest ----

void QuestBlockChestController::OnCreated() {
  bag += takeButton->OnClick().Subscribe([this] { quests->TakeChestReward(chest, blockId); });
}

void QuestBlockChestController::SetData(QuestsFeature& feature, ChestPtr shown, std::string block,
                                        Cause cause) {
  quests = &feature;
  chest = std::move(shown);
  blockId = std::move(block);
  // The chest object and the key icon are made on the first call and reused for later data.
  if (!chestController) {
    const QuestsFeatureViewConfig& look = feature.ViewConfig();
    chestController =
        &engine::Instantiate(look.blockChestTemplate, chestRoot.Get()).Get<BaseQuestChestController>();
    keyIconView->SetSprite(look.keyImage).Forget();
  }
  // Needs the new chest in place, because it asks that chest whether its reward is achieved.
  MoveDrawer(cause);
  chestController->SetData(chest->Config().Type, chest->RewardTaken());
  // The lambda holds its own copy of the pointer, so it keeps asking about this chest even after
  // SetData has replaced the member.
  rewardsController->SetData(chest->Rewards(), chest->RewardTaken(),
                             [chest = chest] { return chest->RewardAchieved(); });
  UpdateView();
}

void QuestBlockChestController::StartShowAnimation() {
  if (chest) arrowViewController->StartShowAnimation(chest);
}

void QuestBlockChestController::MoveDrawer(Cause cause) {
  if (cause == Cause::ChestTaken) arrowViewController->StartHideAnimationWithDelay(chest);
  // QuestTaken moves nothing here; the drawer is then left to StartShowAnimation.
  if (cause != Cause::Shown) return;
  chest->RewardAchieved() ? StartShowAnimation() : arrowViewController->StartHideAnimation();
}

void QuestBlockChestController::UpdateView() {
  const int32_t stored = chest->StoredKeysCount(), needed = chest->KeysAmountToComplete();
  // A chest that needs no keys counts as full. With 3 of 5 keys the share is 0.6; with 7 of 5 it
  // is 1.4, where the slider stops at 1 but the label still reads 7/5.
  const float share = needed > 0 ? float(stored) / float(needed) : 1;
  const bool taken = chest->RewardTaken();
  // Exactly one of these three objects is active: taken, in progress, or ready to take.
  lockedButtonObject->SetActive(taken);
  progressContainer->SetActive(share < 1 && !taken);
  takeContainer->SetActive(share >= 1 && !taken);
  counterLabel->SetText(std::to_string(chest->Rewards().Rewards.size()));
  sliderFillObject->SetActive(share > 0);
  progressSlider->SetShare(std::min(share, 1.0f));
  progressLabel->SetText(engine::Format("{0}/{1}", stored, needed));
}

// ---- The timer ----

void QuestBlockTimerController::SetData(QuestsFeature& feature, BlockPtr timed) {
  quests = &feature;
  block = std::move(timed);
  UpdateView();
}

void QuestBlockTimerController::UpdateView() {
  // For a block without a time limit, or before SetData, the cast gives null and nothing is
  // changed.
  const auto* timed = dynamic_cast<const IQuestTimeBlock*>(block.get());
  if (!timed) return;
  const bool offersReset = Extended() && block->CanUserReset();
  allCompletedContainer->SetActive(offersReset);
  defaultContainer->SetActive(!offersReset);

  const int64_t seconds = quests->GetQuestBlockExpireTime(*timed);
  // Runs each frame, so the labels are rewritten only when the seconds differ. The optional starts
  // empty and equals no number, which lets the first text through.
  if (std::exchange(shownSeconds, seconds) == seconds) return;
  const std::string text = CountdownText(double(seconds));
  for (const auto& label : timeHeaders) label->SetText(text);
}

}  // namespace Tovaru::GameCore::Features::Quests
