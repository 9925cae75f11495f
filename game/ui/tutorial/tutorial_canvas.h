#pragma once
#include "foundation/base/di.h"
#include "game/meta/tutorial/tutorial_manager.h"
#include "game/ui/kit/basics/ui_button.h"
#include "game/ui/kit/basics/ui_text.h"

namespace Tovaru::Game {

struct TutorialStepInfo;

// The overlay of one step. It says something, waits for the player, and tells the TutorialManager.
class TutorialCanvas : public engine::Component {
 public:
  void SetTarget(UIButton* button) { target = button; }
  void Init(const TutorialStepInfo& step);
  virtual void Dispose() { disp.Clear(); }
  const UIText* DescText() const { return descText.Get(); }

  static void Fields(auto& self, auto& field) {
    field("descText", self.descText, {.optional = true});
    field("popUp", self.popUp, {.optional = true});
  }
  void OnActivated() override;

 protected:
  virtual void Begin() = 0;

  const TutorialStepInfo* stepInfo = nullptr;
  engine::Ref<UIButton> target;  // what the step is about; may be none
  LazyInject<TutorialManager> manager;
  engine::Bag disp;

 private:
  engine::Ref<UIText> descText;
  engine::Ref<engine::Object> popUp;  // grows into place when the overlay is shown
};

// Without a button it is the empty overlay of a step that completes itself.
class TutorialAlertCanvas final : public TutorialCanvas {
 public:
  static void Fields(auto& self, auto& field) {
    TutorialCanvas::Fields(self, field);
    field("continueButton", self.continueButton, {.optional = true});
  }

 private:
  void Begin() override;
  engine::Ref<UIButton> continueButton;
};

// Its second button ends the whole tutorial.
class TutorialChooseAlertCanvas final : public TutorialCanvas {
 public:
  static void Fields(auto& self, auto& field) {
    TutorialCanvas::Fields(self, field);
    field("applyButton", self.applyButton);
    field("cancelButton", self.cancelButton);
  }

 private:
  void Begin() override;
  engine::Ref<UIButton> applyButton, cancelButton;
};

}  // namespace Tovaru::Game
