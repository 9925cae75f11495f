#pragma once
#include "engine/ui/button.h"
#include "engine/ui/label.h"

namespace app {

// Lies above the whole game until its button or the back key closes it.
class LocalWindow : public engine::Component {
 public:
  void OnCreated() override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("close", self.close, {.required = true});
    field("status", self.status, {.required = true});
  }

 protected:
  engine::Ref<engine::ui::Button> close;
  engine::Ref<engine::ui::Label> status;
};

}  // namespace app
