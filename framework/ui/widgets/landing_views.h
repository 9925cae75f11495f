#pragma once
#include <set>

#include "engine/tween/tween.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "foundation/net/lost_answer.h"

// Views that come and go over a panel. Each has a group on its object, and is switched off in its template.

namespace Tovaru::GameCore {

class LandingBaseController : public engine::Component {
 public:
  bool Showed() const { return showed; }
  virtual void RunShowTransition();
  virtual void RunHideTransition();

 private:
  bool showed = false;
  engine::Tween fade;
};

// "states/shared_loader". It is seen for as long as anybody wants it; requesters are told apart by address.
class LoaderController final : public LandingBaseController {
 public:
  void Show(const void* requester);
  void Hide(const void* requester);
  // For what is usually quick. Any Show or Hide meanwhile calls it off.
  void ShowAfterDelay(const void* requester, float delay);
  void ShowDelayed(const void* requester);  // only while that wait lasts

 private:
  std::set<const void*> requesters;
  engine::Tween waiting;
};

// "states/shared_error". It stays after its button was pressed: whoever tries again hides it.
class ErrorController final : public LandingBaseController {
 public:
  void Show(Block<> repeat, const AsyncResult& failure = NoAnswer());  // says what to mend
  void Hide() { RunHideTransition(); }
  void OnCloseButtonClick(Block<> onClick);  // the close button is seen once it has something to do
  void RunHideTransition() override;
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    field("errorTitle", self.errorTitle);
    field("errorDescription", self.errorDescription);
    field("repeatButton", self.repeatButton);
    field("closeButton", self.closeButton);
  }

 private:
  void SetButtonsUsable(bool on);

  engine::Ref<engine::ui::Label> errorTitle, errorDescription;
  engine::Ref<engine::ui::Button> repeatButton, closeButton;
  Block<> repeatBlock, closeBlock;
};

// Says for a moment what a switch has just done.
class HintController final : public engine::Component {
 public:
  void ShowHint(bool status, const std::string& enabledKey, const std::string& disabledKey);

  static void Fields(auto& self, auto& field) {
    field("inverseHint", self.inverseHint);
    field("hintText", self.hintText);
    field("hintRoot", self.hintRoot);
    field("easeType", self.easeType);
    field("animationTime", self.animationTime, {.min = 0});
    field("delayTime", self.delayTime, {.min = 0});
  }

 private:
  bool inverseHint = true;
  engine::Ref<engine::ui::Label> hintText;
  engine::Ref<engine::ui::Group> hintRoot;
  engine::Ease easeType = engine::Ease::InOutQuad;
  float animationTime = 0.3f, delayTime = 2;
  engine::Tween showing;
};

}  // namespace Tovaru::GameCore
