#pragma once
#include "framework/ui/safe_area/safe_area.h"
#include "game/battle/flow/cameras/cameras_controller.h"

namespace Tovaru::Game {

// Marks the place of a screen at which the castle is seen, and which camera shows it.
class CameraPositionContainer final : public engine::Component {
 public:
  void Init();  // takes effect in the next frame in which the screen is seen, and follows the window
  void OnLateFrame() override;

  static void Fields(auto& self, auto& field) {
    field("kind", self.type, {.required = true});
    field("uiTarget", self.uiTarget, {.optional = true});
    field("safeAreaPos", self.safeAreaPos, {.optional = true});
  }

 private:
  VirtualType type = VirtualType::Hub;
  engine::Ref<engine::Object> uiTarget;  // its own object when none is named
  engine::Ref<SafeArea::SafeAreaElement> safeAreaPos;
  LazyInject<CamerasController> cameras;
  std::optional<int64_t> askedInFrame;
  std::optional<engine::Vec2> framedWindow;
};

}  // namespace Tovaru::Game
