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

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("scrollRect", self.scrollRect, {.required = true});
    field("topGradient", self.top);
    field("bottomGradient", self.bottom);
    field("leftGradient", self.left);
    field("rightGradient", self.right);
  }

 private:
  engine::Ref<engine::ui::ScrollView> scrollRect;
  engine::Ref<engine::ui::Image> top, bottom, left, right;
  engine::Subscription moves;
};

}  // namespace Tovaru::Game
