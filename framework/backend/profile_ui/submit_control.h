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

  static void Fields(auto& self, auto& field) { field("submitButton", self.submitButton); }

 private:
  engine::Ref<engine::ui::Button> submitButton;
  engine::Tween slide;
  bool showed = true;
};

}  // namespace Tovaru::GameServer
