#pragma once
#include "engine/scene/templates.h"
#include "game/ui/tutorial/tutorial_canvas.h"

namespace Tovaru::Game {

// Points at a button. That lies below the blocker, so it is hidden, and a copy in its place takes the tap.
// Light, hand and copy follow the button, which may still be moving in, and the window may change.
class TutorialPointerCanvas : public TutorialCanvas {
 public:
  void Dispose() override;
  void OnComplete();  // applies the step, then clicks the real button

  void OnCreated() override;
  void OnLateFrame() override;

  static void Fields(auto& self, auto& field) {
    TutorialCanvas::Fields(self, field);
    field("content", self.content);
    field("spotlight", self.spotlight);
    field("targetRoot", self.targetRoot);
    field("pointer", self.pointer);
    field("hand", self.hand);
    field("speech", self.speech);
    field("targetPivot", self.targetPivot);
    field("delta", self.delta);
    field("margin", self.margin);
    field("speechGap", self.speechGap);
  }

 protected:
  void Begin() override;
  virtual void Cover();  // puts what takes the tap below targetRoot

 private:
  void Skip();
  void Follow();
  void PlaceSpeech(const engine::Rect& light) const;
  engine::Rect OnWholePixels(const engine::Rect& area) const;
  engine::Rect TargetBounds() const;  // in the terms of the content, from its middle

  engine::Ref<engine::ui::Group> content;  // unseen until everything is in its place
  engine::Ref<engine::Object> spotlight, targetRoot, pointer, hand, speech;
  engine::Vec2 targetPivot{0.5f, 1}, delta;  // the pointer's place: a share of the target's size, and units
  engine::Vec2 margin{14, 14};               // of the light around the target
  float speechGap = 130;                     // from the light: room for the hand, or for what is spoken of

  enum class Phase { Idle, Arriving, Pointing } phase = Phase::Idle;
  engine::Instance fakeTarget;
  engine::Ref<engine::ui::Group> canvasGroup;  // hides the real button
};

// Has a button of its own, larger than the bubble, which waits for as long as it takes.
class TutorialTapCurrencyCanvas final : public TutorialPointerCanvas {
 public:
  static void Fields(auto& self, auto& field) {
    TutorialPointerCanvas::Fields(self, field);
    field("button", self.button);
  }

 private:
  void Begin() override;
  engine::Ref<UIButton> button;
};

// The dog is part of the field and cannot be copied: a button of its own lies over it.
class TutorialTapDogMopsCanvas final : public TutorialPointerCanvas {
 public:
  static void Fields(auto& self, auto& field) {
    TutorialPointerCanvas::Fields(self, field);
    field("button", self.button);
  }

 private:
  void Cover() override;
  engine::Ref<UIButton> button;
};

}  // namespace Tovaru::Game
