/*
 * Builds the stages of a pass and keeps their cards, markers and skip buttons in step with it.
 * StagesSpawnController::Inject adds one item per level, and each item hands its two cards their
 * level and track. A card's reward graphics are made once in SetData, while UpdateViews runs down
 * through the items to refresh the states. Clicks go the other way: a card asks the pass to take
 * its reward and reports a refused paid one through the event of the list.
 */
#include "framework/meta_ui/passes/pass_stages.h"

#include "framework/core/start_services.h"
#include "framework/meta/passes/battle_pass_feature.h"
#include "framework/meta_ui/passes/pass_alerts.h"
#include "framework/ui/panels/core_screens.h"

namespace Tovaru::GameCore::Features::BattlePass {

// ---- Cards ----

void StageElementController::SetData(StagesSpawnController& list, BattlePassLevelInfo level) {
  stages = &list;
  info = level;
  bag += takeButton->OnClick().Subscribe([this] { OnTakeButtonClicked(); });
  bag += fullButton->OnClick().Subscribe([this] { ShowDetails(this).Forget(); });
  // This comes last because it reads both stages and info.
  UpdateGraphics();
}

const TrackReward* StageElementController::ShownReward() const {
  const IBattlePassInstance& pass = stages->Pass();
  // Levels count from 1 and the list from 0, so level 3 is read from index 2.
  const auto& rewards = pass.GetStagesList()[size_t(info.Level - 1)].Track(info.IsPaid);
  const auto* game = The<IGameConnection>().GameAdapter();
  // Without a game adapter no reward can be chosen, so UpdateView hides the card as if the stage
  // had none.
  if (!rewards || !game) return nullptr;
  const auto& reward = rewards->Choose(game->CanTakeBattlePassReward(pass.Id(), info));
  return reward ? &*reward : nullptr;
}

void StageElementController::UpdateGraphics() {
  const TrackReward* reward = ShownReward();
  const auto* look = reward ? The<BattlePassFeature>().GetRewardViewByType(reward->type) : nullptr;
  if (!look) return;
  rewardImage->SetColor(look->rewardCountTextColor);
  engine::Object& made = info.IsPaid
                             ? ShowReward(*look, look->paidBackgroundColor, look->paidRewardNameTextColor)
                             : ShowReward(*look, look->backgroundColor, look->rewardNameTextColor);
  made.Get<RewardViewController>().Inject(
      stages->Pass().Id(), {info.Level, reward->type, reward->additionalInfo, info.IsPaid}, *look);
}

void StageElementController::UpdateView() {
  const bool hasReward = ShownReward();
  ShowPresence(hasReward);
  if (!hasReward) return;
  const IBattlePassInstance& pass = stages->Pass();
  // A stage counts as reached only once the pass is beyond it: the card of level 3 can be taken
  // from pass level 4 on.
  const bool isTaken = pass.CheckRewardTaken(info), isReached = info.Level < pass.Level();
  const bool isLocked = info.IsPaid && !pass.Purchased();
  rewardNameText->GetObject().SetActive(!isTaken);
  // This ignores isLocked, so a reached paid card keeps its take button before the pass is bought.
  // A click that TakeReward turns down then raises paidRewardRefused.
  takeButtonContainer->SetActive(!isTaken && isReached);
  lockContainer->SetActive(isLocked);
  lockShadowObject->SetActive(isLocked);
  shadowObject->SetActive(!isLocked);
  ShowState(isTaken, isReached);
}

void StageElementController::ShowFlight() const { LetIconsFly({&stages->dropItemReceiver, 1}, false); }

void StageElementController::OnTakeButtonClicked() {
  if (stages->Pass().TakeReward(info)) return ShowFlight();
  if (info.IsPaid) stages->paidRewardRefused.Raise();
}

// It is static and holds a Ref, so that after the wait it can tell whether the card still exists.
engine::Task<> StageElementController::ShowDetails(engine::Ref<StageElementController> self) {
  auto* reward = self->FindView();
  if (!reward) co_return;
  engine::Subscription hidden = Screens::CoreScreens()->HideFragments();
  // The button stays off during the wait, so a second click cannot open the details twice.
  self->fullButton->SetInteractable(false);
  const bool hadScreen = co_await reward->OnItemClick();
  // Ended before the check of self, so the hiding of the fragments stops even if the card is gone.
  hidden.End();
  if (!self) co_return;
  self->fullButton->SetInteractable(true);
  if (!hadScreen && self->info.IsPaid) self->stages->paidRewardRefused.Raise();
}

// ---- Stages ----

void StageLevelController::UpdateView(int32_t level, int32_t levelOfPass) {
  // At pass level 4, markers 1 to 3 are marked and hide their number, 4 is unlocked with its
  // number, and 5 is still locked. Only marker 3, the latest one completed, pops.
  const bool isComplete = levelOfPass > level;
  Show({.number = level,
        .isUnlocked = levelOfPass >= level,
        .isMarked = isComplete,
        .showsNumber = !isComplete});
  if (levelOfPass == level + 1) PopOnce({.scale = 2, .shineAt = 0.9f, .backAt = 1.1f});
}

void StageItemController::SetData(StagesSpawnController& list, int32_t ownLevel) {
  pass = &list.Pass();
  level = ownLevel;
  for (const bool isPaid : {false, true}) Card(isPaid).SetData(list, {isPaid, level});
  bag += skipButton->OnClick().Subscribe([this] { QueueAlert<StageSkipAlert>(*pass); });
}

void StageItemController::UpdateView() const {
  for (const bool isPaid : {false, true}) Card(isPaid).UpdateView();
  levelView->UpdateView(level, pass->Level());
  // Only the stage being earned can be skipped, and a missing price counts like a price of zero:
  // no button.
  skipButton->GetObject().SetActive(level == pass->Level() && pass->IsBattlePassStarted() &&
                                    pass->GetSkipPrice().value_or(0) != 0);
}

void StagesSpawnController::Inject(IBattlePassInstance& shown) {
  // Set before the loop, since the SetData of each item calls Pass() on this list.
  pass = &shown;
  for (int32_t level = 1; level <= shown.StageCount(); ++level)
    stages.emplace_back(&List().AddItem().Get<StageItemController>())->SetData(*this, level);

  const ReceiverPlace& place = shown.AsSeason() ? seasonPlace : defaultPlace;
  engine::RectTransform& rect = dropItemReceiver->GetObject().Rect();
  // Both anchors get the same point, so the position below is an offset from that point.
  rect.SetAnchors(place.anchor, place.anchor);
  rect.SetAnchoredPosition(place.position);
}

void StagesSpawnController::UpdateViews() const {
  for (const auto& stage : stages) stage->UpdateView();
}

}  // namespace Tovaru::GameCore::Features::BattlePass
