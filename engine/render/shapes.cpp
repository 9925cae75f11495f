#include "engine/render/shapes.h"

namespace engine {

namespace {

// A value that changes evenly over a triangle.
struct Slope {
  double start = 0, x = 0, y = 0;
  Slope() = default;
  template <class Value>
  Slope(const Shape& shape, Value valueAt) {
    const double va = valueAt(*shape.a), vb = valueAt(*shape.b), vc = valueAt(*shape.c);
    const Vec2 a = shape.a->position, ab = shape.b->position - a, ac = shape.c->position - a;
    x = ((vb - va) * ac.y - (vc - va) * ab.y) / shape.size;
    y = ((vc - va) * ab.x - (vb - va) * ac.x) / shape.size;
    start = va - x * a.x - y * a.y;
  }
  double At(double px, double py) const { return start + x * px + y * py; }
};

// From its upper end. Both triangles that share an edge get the same answers, so neither a gap nor an overlap
// shows between them.
struct Edge {
  Edge(Vec2 upper, Vec2 lower)
      : from(upper),
        lean(lower.y > upper.y ? (double(lower.x) - upper.x) / (double(lower.y) - upper.y) : 0) {}
  double At(double row) const { return from.x + (row - from.y) * lean; }
  Vec2 from;
  double lean;
};

int FirstPixel(double edge) {
  const double middle = std::clamp(edge, -1e6, 1e6) - 0.5;
  return int(middle) + (int(middle) < middle ? 1 : 0);
}

int Fixed(double texels) {
  const double limited = std::clamp(texels, -4096.0, 8192.0) * spans::kOne;  // no walk leaves 32 bits
  return int(limited + (limited < 0 ? -0.5 : 0.5));
}

// Where a shape reads its texture. Its walk along a row always begins at the first pixel of the whole shape,
// so the picture does not depend on the part that is painted.
struct TexelWalk {
  explicit TexelWalk(const Shape& shape) {
    const Texture* texture = shape.batch->texture.get();
    if (!texture) return;
    u = Slope(shape, [&](const Vertex& corner) { return double(corner.uv.x) * texture->Width(); });
    v = Slope(shape, [&](const Vertex& corner) { return double(corner.uv.y) * texture->Height(); });
    stepU = Fixed(std::clamp(u.x, -1024.0, 1024.0));
    stepV = Fixed(std::clamp(v.x, -1024.0, 1024.0));
  }
  // The 128 rounds to the nearest of the 256 steps between two texels: pictures at their own size stay exact.
  static int At(const Slope& side, int x, int y) { return Fixed(side.At(x + 0.5, y + 0.5) - 0.5) + 128; }
  Slope u, v;
  int stepU = 0, stepV = 0;
};

// Corners of different colours: each pixel has a tint of its own.
struct Shades {
  explicit Shades(const Shape& shape) {
    for (size_t i = 0; i < 4; ++i)
      channels[i] = Slope(shape, [&](const Vertex& corner) { return corner.color >> (8 * i) & 255; });
  }
  void Paint(spans::Brush& brush, spans::Span span, const Pixels* texture, const Material& material, int x,
             int y) const {
    for (const int end = x + std::exchange(span.count, 1); x < end; ++x) {
      uint32_t color = 0;
      for (size_t i = 0; i < 4; ++i)
        color |= uint32_t(std::clamp(channels[i].At(x + 0.5, y + 0.5) + 0.5, 0.0, 255.0)) << (8 * i);
      brush.Paint(span, texture, color, material);
      ++span.pixels;
      span.u += span.stepU;
      span.v += span.stepV;
    }
  }
  std::array<Slope, 4> channels;
};

// Most of what a screen shows.
bool AreRectangle(const Vertex* corners, std::span<const int> indices) {
  constexpr int kQuad[] = {0, 1, 2, 0, 2, 3};
  if (indices.size() < 6) return false;
  for (size_t i = 0; i < 6; ++i) {
    if (indices[i] != indices[0] + kQuad[i]) return false;
  }
  const Vertex &a = corners[indices[0]], &b = corners[indices[1]], &c = corners[indices[2]],
               &d = corners[indices[5]];
  auto areUpright = [](Vec2 a, Vec2 b, Vec2 c, Vec2 d) {
    return a.x == b.x && b.y == c.y && c.x == d.x && d.y == a.y;
  };
  return areUpright(a.position, b.position, c.position, d.position) && areUpright(a.uv, b.uv, c.uv, d.uv) &&
         a.color == b.color && a.color == c.color && a.color == d.color;
}

}  // namespace

Shape::Shape(const DrawList::Batch& batch, const Vertex* corners, std::span<const int> indices,
             const PixelArea& target)
    : batch(&batch),
      a(corners + indices[0]),
      b(corners + indices[1]),
      c(corners + indices[2]),
      isRectangle(AreRectangle(corners, indices)) {
  if (b->position.y < a->position.y) std::swap(a, b);
  if (c->position.y < b->position.y) std::swap(b, c);
  if (b->position.y < a->position.y) std::swap(a, b);
  size = Cross(b->position - a->position, c->position - a->position);
  if (size == 0 || !std::isfinite(size)) return;
  const auto [left, right] = std::minmax({a->position.x, b->position.x, c->position.x});
  area = Intersection(
      target, {FirstPixel(left), FirstPixel(a->position.y), FirstPixel(right), FirstPixel(c->position.y)});
  if (batch.clip) area = Intersection(area, PixelArea::Around(*batch.clip));
}

void Shape::Paint(spans::Brush& brush, const PixelArea& part, Pixels& target) const {
  const Pixels* texture = batch->texture ? &batch->texture->GetPixels() : nullptr;
  const TexelWalk walk(*this);
  std::optional<Shades> shades;
  if (a->color != b->color || a->color != c->color) shades.emplace(*this);
  const Edge whole(a->position, c->position), upper(a->position, b->position),
      lower(b->position, c->position);

  for (int y = std::max(area.top, part.top); y < std::min(area.bottom, part.bottom); ++y) {
    int first = area.left, end = area.right;
    if (!isRectangle) {
      const double row = y + 0.5, one = whole.At(row), other = (row < b->position.y ? upper : lower).At(row);
      first = std::max(first, FirstPixel(std::min(one, other)));
      end = std::min(end, FirstPixel(std::max(one, other)));
    }
    const int from = std::max(first, part.left), count = std::min(end, part.right) - from;
    if (count <= 0) continue;
    const spans::Span span{&target.At(from, y),
                           count,
                           TexelWalk::At(walk.u, first, y) + (from - first) * walk.stepU,
                           TexelWalk::At(walk.v, first, y) + (from - first) * walk.stepV,
                           walk.stepU,
                           walk.stepV};
    if (shades) {
      shades->Paint(brush, span, texture, batch->material, from, y);
    } else {
      brush.Paint(span, texture, a->color, batch->material);
    }
  }
}

bool Shape::HidesAll() const {
  if (!isRectangle || a->color >> 24 != 255 || batch->material.blend != Blend::Normal) return false;
  if (!batch->texture) return true;
  const TexelWalk walk(*this);
  // All its rows, also those out of sight, so that a list that scrolls asks for the same texels again.
  const int top = FirstPixel(a->position.y), last = FirstPixel(c->position.y) - 1;
  const int u = TexelWalk::At(walk.u, area.left, 0), v = TexelWalk::At(walk.v, 0, top);
  const auto [left, right] =
      spans::TexelsBetween(u, u + (area.right - area.left - 1) * walk.stepU, batch->texture->Width());
  const auto [above, below] =
      spans::TexelsBetween(v, TexelWalk::At(walk.v, 0, last), batch->texture->Height());
  return batch->texture->IsOpaque({left, above, right, below});
}

}  // namespace engine
