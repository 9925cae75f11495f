/*
 * Draws one quest as a row: its texts, keys, chest, rewards, progress and button. SetData stores
 * the quest and ends in UpdateView, which reads the quest's status once and passes it to
 * ShowStatus and ShowProgress, so both draw the same state. Rows are reused for other quests, so
 * each update sets things both on and off instead of relying on how the row was left. A press on
 * the button either takes the reward or leads to the quest's task.
 */
#include "framework/meta_ui/quests/quest_row.h"

#include "foundation/base/amounts.h"
#include "framework/ui/panels/core_screens.h"

namespace Tovaru::GameCore::Features::Quests {

namespace {
engine::Material LockedIf(bool locked) {
  return {.tone = locked ? engine::Tone::Grey : engine::Tone::Normal};
}
}  // namespace

void BaseQuestChestController::SetData(const std::string& chestType, bool locked) {
  // Hidden pictures get the material too, so none is left grey from an earlier quest.
  for (const ChestElement& element : chestElements) {
    element.chestImage->GetObject().SetActive(element.chestType == chestType);
    element.chestImage->SetMaterial(LockedIf(locked));
  }
}

void QuestsGraphicsColorController::SetState(QuestRewardStatus status, bool mostValuable) const {
  // The status is the index, so this order has to follow the values of QuestRewardStatus. The
  // colour of the most valuable wins over all three, if it is set.
  const engine::Color byStatus[] = {defaultHeaderColor, canTakeHeaderColor, takenHeaderColor};
  graphic->SetColor(mostValuable && mostValuableColor ? *mostValuableColor : byStatus[size_t(status)]);
}

void ActiveQuestController::OnCreated() {
  // Subscribed once for the row's whole life; Act looks up the quest at the time of the press.
  bag += actionButton->OnClick().Subscribe([this] { Act(); });
}

void ActiveQuestController::OnDeactivated() {
  if (quest && rewardsController) rewardsController->StopAnimations();  // its next quest begins closed
}

void ActiveQuestController::SetData(QuestsFeature& feature, QuestPtr shown, bool isMostValuable,
                                    int32_t place) {
  quests = &feature;
  quest = std::move(shown);
  mostValuable = isMostValuable;
  index = place;
  // The callback holds its own pointer to the quest and asks for the status when it is called, so
  // it stays with this quest even after the row has gone on to another.
  rewardsController->SetData(quest->Rewards(), quest->RewardTaken(),
                             [quest = quest] { return !quest->RewardNotAchieved(); });
  // The chest and the key picture come from the feature's view config, which is first at hand
  // here. They are made once and kept when the row is reused. UpdateView needs the chest, so it
  // runs after this.
  if (!chestController) {
    const QuestsFeatureViewConfig& look = feature.ViewConfig();
    chestController =
        &engine::Instantiate(look.questChestTemplate, chestRoot.Get()).Get<BaseQuestChestController>();
    keyImage->SetSprite(look.keyImage).Forget();
  }
  UpdateView();
}

void ActiveQuestController::Act() {
  // Without a reward to take, the press goes to the quest's task and closes the page that would
  // cover it.
  if (quest->CanTakeReward()) return quests->TakeReward(quest);
  quests->GoToRequest(*quest);
  if (auto* screens = Screens::CoreScreens()) screens->CloseCurrentFragment();
}

void ActiveQuestController::StartShowAnimation() {
  quest->RewardNotAchieved() ? rewardsController->StartShowAnimation() : rewardsController->StopAnimations();
}

void ActiveQuestController::UpdateView() {
  const QuestRewardStatus status = quest->RewardStatus();
  // The mark can only be lost here, once the quest is finished; a new SetData is needed to gain
  // it.
  mostValuable = mostValuable && quest->RewardNotAchieved();
  ShowStatus(status);
  ShowProgress(status);
  headerLabel->SetText(quests->GetQuestLocalization(*quest));
  keysCounter->SetText(std::to_string(quest->KeysAmount()));
  rewardsCounter->SetText(std::to_string(quest->Rewards().Rewards.size()));
}

void ActiveQuestController::ShowStatus(QuestRewardStatus status) {
  auto show = [](const Objects& objects, bool on) {
    for (const auto& object : objects) object->SetActive(on);
  };
  const bool unfinished = status == QuestRewardStatus::NotEnoughProgress;
  const bool taken = status == QuestRewardStatus::Taken;
  // The lists are applied in this order, so an object that stands in two of them follows the later
  // one.
  show(whileUnfinished, unfinished);
  show(whenReady, status == QuestRewardStatus::CanTake);
  show(untilTaken, !taken);
  show(whenTaken, taken);
  valuableObject->SetActive(mostValuable);
  // Only an unfinished quest whose config turns the button off hides it. A taken one still shows
  // the button, but it cannot be pressed.
  actionButton->GetObject().SetActive(!unfinished || !quest->Config().DisableGotoButton);
  actionButton->SetInteractable(!taken);
  chestController->SetData(quest->Config().ChestType, taken);
  for (auto* graphic : keys->AllBelow<engine::ui::Graphic>(true)) graphic->SetMaterial(LockedIf(taken));
  for (const auto& color : colors) color.SetState(status, mostValuable);
}

void ActiveQuestController::ShowProgress(QuestRewardStatus status) {
  // Progress beyond the target is cut off: 12 of 10 fills the bar to 1 and reads as 10/10.
  const auto share = float(std::min(quest->Ratio(), 1.0));
  const bool unfinished = status == QuestRewardStatus::NotEnoughProgress;
  progressSlider->GetObject().SetActive(status != QuestRewardStatus::CanTake && quest->CanShowProgress());
  progressSlider->SetShare(share);
  defaultSliderFill->GetObject().SetActive(share > 0 && unfinished);
  canTakeSliderFill->GetObject().SetActive(share > 0 && !unfinished);
  const double target = quest->MaxProgressValue();
  progressLabel->SetText(Utils::AmountUtils::ToPrettyString(std::min(quest->ProgressValue(), target)) + "/" +
                         Utils::AmountUtils::ToPrettyString(target));
}

}  // namespace Tovaru::GameCore::Features::Quests
