/*
 * Two dialogs about saved progress that answer through handlers in their payloads. The restore
 * view cross-fades between two groups of buttons, with onConfirmState telling which is live, and
 * answers before it hides. The select view keeps the choice in a pointer, lets the player take it
 * back, and answers only in OnFadedOut, after Hide.
 */
#include "framework/ui/alert_views/save_alert_views.h"

#include "engine/ui/pointer.h"
#include "engine/ui/ui_tweens.h"
#include "framework/localization/localization_feature.h"

using engine::Ease;
using engine::Tween;

namespace Tovaru::GameCore::Features::Alerts {

// ---- Restore ----

void SaveRestoreAlertController::OnCreated() {
  ClosableAlertController::OnCreated();
  bag += restoreButton->OnClick().Subscribe([this] { Finish(&SaveRestoreAlert::AcceptHandler); });
  bag += startOverButton->OnClick().Subscribe([this] { Finish(&SaveRestoreAlert::CancelHandler); });
  bag += noThanksButton->OnClick().Subscribe([this] { Ask(true); });
  bag += cancelButton->OnClick().Subscribe([this] { Ask(false); });
  startGroup->SetAlpha(0);
  confirmGroup->SetAlpha(0);
  confirmGroup->SetBlocksTouches(false);
}

void SaveRestoreAlertController::ProcessShow() {
  ClosableAlertController::ProcessShow();
  GetObject().SetActive(true);
  Ask(false);
}

// Touches switch at once and not at the end of the fade, so a button of the outgoing group cannot
// be hit while it is still visible.
void SaveRestoreAlertController::Ask(bool toConfirm) {
  if (!IsShown()) return;
  onConfirmState = toConfirm;
  Fade(*startGroup, toConfirm ? 0 : 1);
  Fade(*confirmGroup, toConfirm ? 1 : 0);
  startGroup->SetBlocksTouches(!toConfirm);
  confirmGroup->SetBlocksTouches(toConfirm);
}

void SaveRestoreAlertController::OnFrame() {
  // The back key is read here because ProcessBackPress is empty. Ask drops the press when the
  // alert is not shown.
  if (engine::The<engine::ui::Pointers>().WentDown("Escape")) Ask(!onConfirmState);
}

// Takes a pointer to a member, so the payload is read only after the alert has been tested.
void SaveRestoreAlertController::Finish(Block<> SaveRestoreAlert::*handler) {
  if (alert && Answer(Payload().*handler)) Hide();
}

void SaveRestoreAlertController::ProcessHide() {
  ClosableAlertController::ProcessHide();
  // Ends a cross-fade left over from Ask, which would fight the fade below over the same alpha.
  Tween::KillAll(*startGroup);
  Tween::KillAll(*confirmGroup);
  Fade(onConfirmState ? *confirmGroup : *startGroup, 0).OnDone([this] {
    ReturnAlert();
    GetObject().Destroy();
  });
}

// ---- Select ----

void SaveSelectAlertController::OnCreated() {
  FadingAlertController::OnCreated();
  buttonsGroup->GetObject().SetActive(false);
  buttonsGroup->SetAlpha(0);
  itemsRoot->Rect().SetAnchoredPosition({itemsRoot->Rect().AnchoredPosition().x, itemsRootStartPos});
  for (Item* item : {&inDevice, &onCloud}) {
    ShowAs(*item, Look::Idle);
    bag += item->button->OnClick().Subscribe([this, item] { Choose(*item); });
  }
  bag += cancelButton->OnClick().Subscribe([this] { Reconsider(); });
  bag += continueButton->OnClick().Subscribe([this] {
    // Only hides. The answer follows in OnFadedOut, which reads the choice then.
    if (selected) Hide();
  });
}

void SaveSelectAlertController::UpdateView() {
  const auto format = [](int64_t seconds) {
    // 93784 seconds give 1 day, 26 % 24 = 2 hours and 1563 % 60 = 3 minutes; the 4 seconds left
    // over are dropped.
    const int64_t days = seconds / 86400, hours = seconds / 3600 % 24, minutes = seconds / 60 % 60;
    return days == 0 ? Localize("TQGC_HM_FORMAT", {hours, minutes})
                     : Localize("TQGC_DHM_FORMAT", {days, hours, minutes});
  };
  inDevice.time->SetText(format(Payload().LocalSaveTime));
  onCloud.time->SetText(format(Payload().CloudSaveTime));
}

void SaveSelectAlertController::Choose(Item& item) {
  // A second choice is refused until Reconsider has cleared the first.
  if (selected || !IsShown()) return;
  selected = &item;
  ShowAs(item, Look::Selected);
  ShowAs(&item == &inDevice ? onCloud : inDevice, Look::Unselected);
  Fade(*titleGroup, 0);
  MoveItems(itemsRootAfterPos, [this] {
    buttonsGroup->GetObject().SetActive(true);
    Fade(*buttonsGroup, 1);
  });
}

void SaveSelectAlertController::Reconsider() {
  // Clears the choice and goes on only if there was one, so a repeated click does not start the
  // tweens again.
  if (!IsShown() || !std::exchange(selected, nullptr)) return;
  ShowAs(inDevice, Look::Idle);
  ShowAs(onCloud, Look::Idle);
  Fade(*titleGroup, 1);
  Fade(*buttonsGroup, 0).OnDone([this] { buttonsGroup->GetObject().SetActive(false); });
  MoveItems(itemsRootStartPos);
}

void SaveSelectAlertController::MoveItems(float to, std::function<void()> done) {
  // Two moves of the same object would pull against each other, so the earlier one ends first.
  Tween::KillAll(*itemsRoot);
  Tween::MoveAnchoredY(*itemsRoot, to, kSeconds)
      .SetEase(Ease::InOutSine)
      .SetRealTime()
      .OnDone(std::move(done));
}

void SaveSelectAlertController::ShowAs(Item& item, Look look) {
  // Idle and Selected share colors and shadow; only Unselected changes them.
  const bool isUnselected = look == Look::Unselected;
  const Colors& colors = isUnselected ? unselectedColors : defaultColors;
  item.icon->SetColor(colors.icon);
  item.title->SetColor(colors.title);
  item.timeTitle->SetColor(colors.time);
  item.time->SetColor(colors.time);
  if (item.shadow) item.shadow->SetActive(!isUnselected);
  if (item.idleState) item.idleState->SetActive(look == Look::Idle);
  if (item.selectState) item.selectState->SetActive(look == Look::Selected);
  for (const auto& each : item.unselectState) {
    if (each) each->SetActive(isUnselected);
  }
}

void SaveSelectAlertController::OnFadedOut() {
  // Anything but the cloud item, even no choice, counts as the local save.
  const bool isCloud = selected == &onCloud;
  // When the answer is not taken, the base step is left out. Without an alert there is nothing to
  // answer and the base step still runs.
  if (alert && !Answer(isCloud ? Payload().CloudSelectedHandler : Payload().LocalSelectedHandler)) return;
  FadingAlertController::OnFadedOut();
}

}  // namespace Tovaru::GameCore::Features::Alerts
