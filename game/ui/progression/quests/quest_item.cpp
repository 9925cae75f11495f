/*
 * Draws a quest's card and handles its button. QuestItemContainer passes the quest and its view to
 * its items and redraws them all on phase, reset and reward events, while each QuestItem follows
 * progress by itself. Init only stores and subscribes in an item, so UpdateView must come after
 * it, and not after Disable, which lets go of the view.
 */
#include "game/ui/progression/quests/quest_item.h"

#include "engine/audio/play.h"
#include "foundation/base/amounts.h"
#include "game/meta/view_config/reward_display.h"
#include "game/ui/kit/currencies/shown_money.h"

namespace Tovaru::Game::Quests {

// Switches the button on in either state, so a caller who wants it hidden has to do that
// afterwards.
void QuestTakeButton::SetState(State state) {
  looks.Show(state);
  GetObject().SetActive(true);
  using enum engine::ui::TapEffect;
  // Who takes one reward after the other would lose his place here.
  button->SetMeaning({engine::NameOf(state), state == State::Take ? LeadsOn : Costs});
}

namespace {

// Every task ends its line, but an empty one below the last would push the text off its middle.
std::string WithoutLastBreak(std::string lines) {
  // Takes off one break at most: "a\nb\n" becomes "a\nb", and an empty text stays empty.
  if (lines.ends_with('\n')) lines.pop_back();
  return lines;
}

}  // namespace

void QuestItem::Init(Quest& shown, IQuestView& model) {
  // Only the addresses are kept, so both objects must live until Disable or the next Init.
  quest = &shown;
  view = &model;
  SetShown(additionalRewardImage, quest->Reward().WithAdditionalReward());
  disp.Clear();
  disp += view->OnUpdateProgress().Subscribe([this](Quest&) { UpdateView(); });
  // Decided at the tap and not when drawn: an available source action goes first, otherwise the
  // reward is tried, which does nothing when there is none to take.
  disp += takeButton->OnClick().Subscribe(
      [this] { CanGo() ? quest->GetSourceAction()->ExecuteAction() : TakeReward(); });
}

void QuestItem::Disable() {
  disp.Clear();
  // Emptying view first lets Disable run twice, or before any Init, without releasing the rewards
  // again.
  if (view) std::exchange(view, nullptr)->ReleaseRewards();
}

void QuestItem::UpdateView() {
  descText->SetText(WithoutLastBreak(view->GetDescription()));
  progressContainer->SetProgress(view->GetProgress());
  progressContainer->SetText(WithoutLastBreak(view->GetProgressText()));
  UpdateRewards();
  UpdateButton();
}

void QuestItem::UpdateRewards() const {
  const std::vector<RewardPtr> rewards = view->GetRewards();
  const BaseReward* reward = ShownOf(rewards);
  // A task that has failed begins anew with phases that have paid already, and pay no more.
  const bool isPaid = quest->Reward().IsTaken(quest->Tasks().Triggers().front()->Level());
  for (const RewardData& place : rewardsItems) {
    IRewardItem* item = place.go->Find<IRewardItem>();
    // Only places meant for currency are filled, all from the one shown reward; the others, and
    // those without a reward item, are switched off.
    const bool isShown = item && reward && place.rewardType == RewardsConfig::RewardType::Currency;
    place.go->SetActive(isShown);
    if (!isShown) continue;
    item->Init(BaseRewardExtension::GetSpriteRewardIcon(reward),
               BaseRewardExtension::GetAmountFormat(reward));
    item->SetState(isPaid ? RewardItemParamState::NotAvailable : RewardItemParamState::Available);
  }
}

void QuestItem::UpdateButton() const {
  const bool isReady = view->IsAvailableTakeRewards();
  takeButton->SetState(isReady ? QuestTakeButton::State::Take : QuestTakeButton::State::NotTake);
  // Must follow SetState, which has just switched the button on. It stays for a reward to take or
  // a place to go to.
  SetShown(takeButton, isReady || quest->GetSourceAction());  // some tasks are done nowhere in particular
}

bool QuestItem::CanGo() const {
  return quest->GetSourceAction() && quest->GetSourceAction()->IsAvailableAction();
}

void QuestItem::TakeReward() {
  // A refusal ends here, with no sound and nothing flying.
  if (!quest->TryTakeRewards()) return;
  engine::The<ShownMoney>().origin = root->Position().Flat();
  engine::audio::PlaySound("reward");
  if (quest->Reward().WithAdditionalReward()) DropAdditionalReward();
}

// Only for the eye: the reward has been taken already, so without a drop system nothing is lost
// but the flight.
void QuestItem::DropAdditionalReward() const {
  Drops::DropItemSystem* system = Drops::FindDropSystem();
  if (!system) return;
  system->DropItem(IconDropItem(DropFamily::Hub, DropSystemTags::BattlePassExpReceiver,
                                additionalRewardImage->GetSprite(),
                                additionalRewardImage->GetObject().Position().Flat(), {3, 5}));
}

void QuestItemContainer::Init(Quest& quest, IQuestView& view) {
  // The items come first, because UpdateView below reaches into the quest and view they store
  // here.
  for (const auto& item : questItems) item->Init(quest, view);
  const auto update = [this, &view](auto&&...) { UpdateView(view); };
  disp.Clear();
  disp += view.OnCompletePhase().SubscribeToChanges(update);
  disp += view.OnResetQuest().Subscribe(update);
  disp += view.OnFailPhase().Subscribe(update);
  disp += view.OnTakeReward().Subscribe(update);
  UpdateView(view);
}

void QuestItemContainer::Disable() {
  disp.Clear();
  for (const auto& item : questItems) {
    // A reference may be empty by the time the card closes.
    if (item) item->Disable();
  }
}

void QuestItemContainer::UpdateView(const IQuestView& view) {
  looks.Show(view.IsAvailableTakeRewards() ? State::AvailableReward : State::NotReward);
  for (const auto& item : questItems) item->UpdateView();
  const bool isActive = view.IsActiveQuest();
  // An inactive quest is made invisible without switching its object off. Transparency alone would
  // still let it catch touches, so the three settings change together.
  canvasGroup->SetAlpha(isActive ? 1 : 0);
  canvasGroup->SetInteractable(isActive);
  canvasGroup->SetBlocksTouches(isActive);
}

}  // namespace Tovaru::Game::Quests
