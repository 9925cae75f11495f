/*
 * Draws a picture in one of three ways: as a plain area without a sprite, as tiles, or as one
 * sprite fitted to the rectangle. The rectangle is worked out in the object's own space, and its
 * corners go through one transform to pixels. Colour and material take in what the groups above
 * hand down.
 */
#include "engine/ui/image.h"

#include "engine/render/rasteriser.h"

namespace engine::ui {

void Image::SetSprite(Asset<Sprite> next) {
  // No sprite counts as size zero. Pictures of equal size can be exchanged without a new layout.
  const bool resized = (next ? next->size : Vec2{}) != (sprite ? sprite->size : Vec2{});
  sprite = std::move(next);
  if (resized) MarkLayout(GetObject());
}

void Image::SetSprite(const std::string& name) {
  SetSprite(name.empty() ? nullptr : The<Assets<Sprite>>().LoadNow(name));
}

LayoutSize Image::WantedSize(Axis axis) const {
  if (!sprite) return {};
  const Borders& borders = sprite->borders;
  // With borders of 10 at the left and 12 at the right, 22 is wanted horizontally, whatever the
  // size of the picture.
  const Vec2 least{borders.left + borders.right, borders.bottom + borders.top};
  return {-1, Along(axis, borders == Borders{} ? sprite->size : least)};
}

void Image::UseNativeSize() {
  if (sprite) Rect().SetSize(sprite->size);
}

void Image::DrawTiles(const DrawState& state, const Affine& toTarget) const {
  const engine::Rect area = Rect().Local();
  const Vec2 size = sprite->size;
  // The loops below advance by this size, and with zero they would not end.
  if (size.x < 1 || size.y < 1 || !HasPixels(*sprite)) return;
  // Half a texel inside the picture, or its soft edge shows as a seam.
  const Texture& texture = *sprite->region.texture;
  // The second coordinate of a texture runs downwards, so the low corner has the larger one and
  // moves inwards by a negative step.
  const Vec2 inset{0.5f / float(texture.Width()), -0.5f / float(texture.Height())};
  const Vec2 low = sprite->UvLow() + inset, high = sprite->UvHigh() - inset;
  const uint32_t color = PackColor(ShownColor(state));
  for (float top = area.High().y; top > area.y; top -= size.y) {
    for (float left = area.x; left < area.High().x; left += size.x) {
      // The last tile is cut, not squeezed. In an area 250 wide, tiles of 100 start at 0, 100 and
      // 200, and the last shows the left half of the picture.
      const float right = std::min(left + size.x, area.High().x), bottom = std::max(top - size.y, area.y);
      auto corner = [&](float x, float y) {
        return Vertex{toTarget.Apply({x, y}),
                      color,
                      {Lerp(low.x, high.x, (x - left) / size.x), Lerp(high.y, low.y, (top - y) / size.y)}};
      };
      state.list.AddQuad(
          sprite->region.texture, ShownMaterial(state),
          {corner(left, bottom), corner(left, top), corner(right, top), corner(right, bottom)});
    }
  }
}

void Image::Draw(const DrawState& state) {
  engine::Rect area = Rect().Local();
  const Affine toTarget = state.toTarget * GetObject().ToWorld();
  const Color shown = ShownColor(state);
  if (!sprite) {
    const uint32_t packed = PackColor(shown);
    // Moves the start while the width is still the full one. A fill of 0.25 from the right of 200
    // starts at 150 and is 50 wide.
    if (fillSide == FillSide::FromRight) area.x += area.width * (1 - fill);
    if (fillSide == FillSide::FromTop) area.y += area.height * (1 - fill);
    if (fillSide == FillSide::FromLeft || fillSide == FillSide::FromRight) area.width *= fill;
    if (fillSide == FillSide::FromBottom || fillSide == FillSide::FromTop) area.height *= fill;
    auto corner = [&](float x, float y) { return Vertex{toTarget.Apply({x, y}), packed, {}}; };
    const Vec2 high = area.High();
    return state.list.AddQuad(
        nullptr, ShownMaterial(state),
        {corner(area.x, area.y), corner(area.x, high.y), corner(high.x, high.y), corner(high.x, area.y)});
  }
  // Tiles take no notice of the fill or of keepShape.
  if (tiled) return DrawTiles(state, toTarget);
  if (keepShape && !area.IsEmpty()) {
    // The smaller factor fits both ways: a sprite of 50 by 50 in 200 by 100 is doubled to 100 by
    // 100 and centred.
    const float factor = std::min(area.width / sprite->size.x, area.height / sprite->size.y);
    const Vec2 size = sprite->size * factor, low = area.Center() - size / 2;
    area = {low.x, low.y, size.x, size.y};
  }
  DrawSprite(state.list, *sprite, area, toTarget, {shown, ShownMaterial(state), !keepShape, fillSide, fill});
}

}  // namespace engine::ui
