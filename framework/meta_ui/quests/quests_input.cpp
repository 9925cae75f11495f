/*
 * Turns touches into three events: locked when something opens, unlocked at the next press, and
 * released when that touch ends. Scroll views call LockInput on every step of a drag, which keeps
 * the lock through that frame.
 */
#include "framework/meta_ui/quests/quests_input.h"

using engine::ui::PointerEvent;
using engine::ui::TouchPhase;

namespace Tovaru::GameCore::Features::Quests {

void QuestsInputController::LockInput() {
  inputLocked = true;
  // Only the first of several locks raises the event; UnlockInput arms it again.
  if (!std::exchange(wasInputLocked, true)) locked.Raise();
}

void QuestsInputController::UnlockInput() {
  wasInputLocked = inputLocked = false;
  unlocked.Raise();
}

void QuestsInputController::UnlockInputPost() {
  waitingPostUnlocking = false;
  released.Raise();
}

void QuestsInputController::OnCreated() {
  bag += engine::The<engine::ui::Pointers>().OnPress().Subscribe([this](auto&) { wasPressed = true; });
}

void QuestsInputController::OnLateFrame() {
  const auto& touches = engine::The<engine::ui::Pointers>().Touches();
  // Tested before the press below, so a release comes a frame after its unlock at the earliest,
  // even for a quick click.
  if (waitingPostUnlocking && (touches.empty() || touches[0].phase == TouchPhase::Ended)) UnlockInputPost();
  // A press unlocks only if the lock is older than this frame and was not renewed in it.
  if (std::exchange(wasPressed, false) && wasInputLocked && !inputLocked) {
    waitingPostUnlocking = true;
    UnlockInput();
  }
  inputLocked = false;
}

void QuestsNestedScrollController::OnInitializePotentialDrag(const PointerEvent& event) {
  NestedScrollController::OnInitializePotentialDrag(event);
  Lock();
}

void QuestsNestedScrollController::OnBeginDrag(const PointerEvent& event) {
  NestedScrollController::OnBeginDrag(event);
  Lock();
}

void QuestsNestedScrollController::OnDrag(const PointerEvent& event) {
  NestedScrollController::OnDrag(event);
  Lock();
}

void QuestsNestedScrollController::OnEndDrag(const PointerEvent& event) {
  NestedScrollController::OnEndDrag(event);
  Lock();
}

void QuestsNestedScrollController::Lock() const {
  // Outside such a screen there is nothing to lock.
  if (auto* input = GetObject().FindAbove<QuestsInputController>()) input->LockInput();
}

}  // namespace Tovaru::GameCore::Features::Quests
