#pragma once
#include "engine/ui/button.h"
#include "engine/ui/label.h"

namespace app {

// Lies above the whole game until its button, the back key or the program's cross closes it.
class LocalWindow : public engine::Component {
 public:
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    field("close", self.close);
    field("status", self.status);
  }

 protected:
  engine::Ref<engine::ui::Button> close;
  engine::Ref<engine::ui::Label> status;
};

}  // namespace app
