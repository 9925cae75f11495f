#include "engine/ui/seen_rows.h"

namespace engine::ui {

engine::Rect SeenRows::Area() const {
  const Object* parent = GetObject().Parent();
  const engine::Rect view = (parent && parent->HasRect() ? parent->Rect() : Rect()).WorldBounds();
  const Affine toContent = GetObject().ToWorld().Inverse();
  const Vec2 around{margin, margin};
  return engine::Rect::Between(toContent.Apply(view.Low()) - around, toContent.Apply(view.High()) + around);
}

// Without the row's place in the world, which would have to be worked out anew after each move of the list.
bool SeenRows::Reaches(const Object& row, const engine::Rect& area) {
  if (!row.HasRect()) return true;
  const engine::Rect own = row.Rect().Local();
  const Vec2 low = row.LocalPosition().Flat() + own.Low(), high = low + own.Size();
  return high.x >= area.x && high.y >= area.y && low.x <= area.High().x && low.y <= area.High().y;
}

}  // namespace engine::ui
