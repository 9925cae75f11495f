/*
 * Places the items around the middle in the vertical pass alone, since one angle gives both
 * coordinates.
 */
#include "engine/ui/radial_layout.h"

namespace engine::ui {

void RadialLayout::Arrange(Axis axis) {
  if (axis != Axis::Vertical || Items().empty()) return;
  constexpr Vec2 kMiddle{0.5f, 0.5f};
  // Divided by the items, not the gaps between them: four items over 180 degrees stand 45 apart
  // and end at 135.
  const float step = (maxAngle - minAngle) / float(Items().size());
  float angle = startAngle;
  for (Object* item : Items()) {
    RectTransform& rect = item->Rect();
    rect.SetAnchors(kMiddle, kMiddle);
    rect.SetPivot(kMiddle);
    rect.SetAnchoredPosition(Vec2{std::cos(angle * kDegrees), std::sin(angle * kDegrees)} * distance);
    if (autoRotateChild) item->SetRotation(angle + startElementAngle);
    angle += step;
  }
}

void RadialLayout::ResetChildRotation() {
  for (const auto& child : GetObject().Children()) child->SetRotation(Vec3{});
}

}  // namespace engine::ui
