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

  static void Fields(auto& self, auto& field) { field("openMediationDebugger", self.openMediationDebugger); }

 private:
  engine::Ref<engine::ui::Button> openMediationDebugger;
};

}  // namespace Tovaru::GameCore::Features::DebugMode
