#pragma once
#include "game/ui/hub/common/pop_up.h"

namespace Tovaru::Game {

// Explains hard mode, and switches the story between it and the normal one.
class HardModeInfoCanvas final : public PopUpCanvas {
 public:
  static void Fields(auto& self, auto& field) {
    PopUpCanvas::Fields(self, field);
    field("enable", self.enable);
    field("disable", self.disable);
    field("hardModeItems", self.hardModeItems);
    field("normalModeItems", self.normalModeItems);
  }

 private:
  void OnOpen() override;
  void SetHardModeState(bool isActive) const;

  engine::Ref<UIButton> enable, disable;
  std::vector<engine::Ref<engine::Object>> hardModeItems, normalModeItems;
};

}  // namespace Tovaru::Game
