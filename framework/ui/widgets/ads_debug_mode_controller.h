#pragma once
#include "engine/platform/ads.h"
#include "engine/ui/button.h"

namespace Tovaru::GameCore::Features::DebugMode {

// The button of the debug screen that shows how advertisements are doing.
class AdsDebugModeController final : public engine::Component {
 public:
  void OnCreated() override {
    bag += openMediationDebugger->OnClick().Subscribe([] { engine::The<engine::Ads>().ShowDebugger(); });
  }

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("openMediationDebugger", self.openMediationDebugger, {.required = true});
  }

 private:
  engine::Ref<engine::ui::Button> openMediationDebugger;
};

}  // namespace Tovaru::GameCore::Features::DebugMode
