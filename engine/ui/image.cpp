#include "engine/ui/image.h"

namespace engine::ui {

void Image::SetSprite(Asset<Sprite> next) {
  const bool resized = (next ? next->size : Vec2{}) != (sprite ? sprite->size : Vec2{});
  sprite = std::move(next);
  if (resized) MarkLayout(GetObject());
}

void Image::SetSprite(const std::string& name) {
  The<Sprites>();
  SetSprite(name.empty() ? nullptr : The<Assets<Sprite>>().LoadNow(name));
}

LayoutSize Image::WantedSize(Axis axis) const {
  if (!sprite) return {};
  const Borders& borders = sprite->borders;
  const Vec2 least{borders.left + borders.right, borders.bottom + borders.top};
  return {-1, Along(axis, borders == Borders{} ? sprite->size : least)};
}

void Image::UseNativeSize() {
  if (sprite) Rect().SetSize(sprite->size);
}

void Image::Draw(const DrawState& state) {
  engine::Rect area = Rect().Local();
  const Affine toTarget = state.toTarget * GetObject().ToWorld();
  const Color shown = ShownColor(state);
  if (!sprite) {
    const uint32_t packed = PackColor(shown);
    if (fillSide == FillSide::FromLeft) area.width *= fill;
    auto corner = [&](float x, float y) { return Vertex{toTarget.Apply({x, y}), packed, {}}; };
    const Vec2 high = area.High();
    return state.list.AddQuad(nullptr, ShownMaterial(state), {corner(area.x, area.y), corner(area.x, high.y),
                                                  corner(high.x, high.y), corner(high.x, area.y)});
  }
  if (keepShape && !area.IsEmpty()) {
    const float factor = std::min(area.width / sprite->size.x, area.height / sprite->size.y);
    const Vec2 size = sprite->size * factor, low = area.Center() - size / 2;
    area = {low.x, low.y, size.x, size.y};
  }
  DrawSprite(state.list, *sprite, area, toTarget, {shown, ShownMaterial(state), !keepShape, fillSide, fill});
}

}  // namespace engine::ui
