/*
 * Sets the opacity of each edge image from the scroll position, once at Init and then on every
 * move.
 */
#include "game/ui/kit/widgets/scroll_gradients.h"

namespace Tovaru::Game {

void ScrollGradientChanger::Init() {
  moves = scrollRect->OnMoved().Subscribe([this](engine::Vec2 position) { UpdateViewGradient(position); });
  UpdateViewGradient(scrollRect->NormalizedPosition());
}

void ScrollGradientChanger::UpdateViewGradient(engine::Vec2 position) const {
  const engine::Object* content = scrollRect->Content();
  // With content 1000 high in a parent of 600, 400 are hidden. At position.y 0.25 the top edge
  // gets 0.75 and the bottom 0.25. When nothing is hidden, both get 0.
  const engine::Vec2 hidden =
      content ? content->Rect().Size() - content->Parent()->Rect().Size() : engine::Vec2{};
  const auto show = [](const engine::Ref<engine::ui::Image>& edge, float hiddenLength, float share) {
    if (edge) edge->SetAlpha(hiddenLength > 0 ? engine::Clamp01(share) : 0);
  };
  if (scrollRect->Scrolls(engine::ui::Axis::Horizontal)) {
    show(left, hidden.x, position.x);
    show(right, hidden.x, 1 - position.x);
  }
  if (scrollRect->Scrolls(engine::ui::Axis::Vertical)) {
    show(top, hidden.y, 1 - position.y);
    show(bottom, hidden.y, position.y);
  }
}

}  // namespace Tovaru::Game
