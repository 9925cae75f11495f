#pragma once
#include "engine/ui/nested_drag.h"

namespace Tovaru::GameCore::Features::Quests {

// Tells what is open "until the next touch" when that touch comes, and when it ends. It stands on the topmost
// object of the screen.
class QuestsInputController final : public engine::Component {
 public:
  void LockInput();  // a touch that begins in this frame does not count
  void UnlockInput();
  void UnlockInputPost();

  const engine::Event<>& OnInputLocked() const { return locked; }
  const engine::Event<>& OnInputUnlocked() const { return unlocked; }
  const engine::Event<>& OnInputUnlockedPost() const { return released; }
  void OnCreated() override;
  void OnLateFrame() override;

 private:
  bool waitingPostUnlocking = false, wasInputLocked = false, inputLocked = false;
  bool wasPressed = false;  // in this frame; a quick click has ended again by its end
  engine::EventSource<> locked, unlocked, released;
};

// A touch that scrolls its view leaves open what is open.
class QuestsNestedScrollController final : public engine::ui::NestedScrollController {
 public:
  void OnInitializePotentialDrag(const engine::ui::PointerEvent& event) override;
  void OnBeginDrag(const engine::ui::PointerEvent& event) override;
  void OnDrag(const engine::ui::PointerEvent& event) override;
  void OnEndDrag(const engine::ui::PointerEvent& event) override;

 private:
  void Lock() const;
};

}  // namespace Tovaru::GameCore::Features::Quests
