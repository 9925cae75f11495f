/*
 * Declares a component that listens to a scroll view from Init until Dispose and fades up to four
 * edge images.
 */
#pragma once
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"

namespace Tovaru::Game {

// Fades those edges of a scroll view beyond which there is more.
class ScrollGradientChanger final : public engine::Component {
 public:
  void Init();
  void Dispose() { moves.End(); }
  void UpdateViewGradient(engine::Vec2 position) const;

  static void Fields(auto& self, auto& field) {
    field("scrollRect", self.scrollRect);
    field("topGradient", self.top, {.optional = true});
    field("bottomGradient", self.bottom, {.optional = true});
    field("leftGradient", self.left, {.optional = true});
    field("rightGradient", self.right, {.optional = true});
  }

 private:
  engine::Ref<engine::ui::ScrollView> scrollRect;
  // Each edge may be left out. An image whose axis the view does not scroll keeps the opacity it
  // has.
  engine::Ref<engine::ui::Image> top, bottom, left, right;
  engine::Subscription moves;
};

}  // namespace Tovaru::Game
