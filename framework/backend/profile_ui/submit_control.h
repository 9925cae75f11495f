#pragma once
#include "engine/tween/tween.h"
#include "engine/ui/button.h"

namespace Tovaru::GameServer {

// A bar with a button that slides in over the lower edge of a page. It begins shown.
class SubmitControl final : public engine::Component {
 public:
  engine::ui::Button& SubmitButton() const { return *submitButton; }
  void Show();
  void Hide(bool force = false);  // forced: at once

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("submitButton", self.submitButton, {.required = true});
  }

 private:
  engine::Ref<engine::ui::Button> submitButton;
  engine::Tween slide;
  bool showed = true;
};

}  // namespace Tovaru::GameServer
