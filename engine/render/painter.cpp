#include "engine/render/painter.h"

#include "engine/core/workers.h"
#include "engine/render/spans.h"

namespace engine {

namespace {

constexpr int kBandHeight = 32;  // rows that one processor draws at a time

// A value that changes evenly over a triangle.
struct Slope {
  double start = 0, x = 0, y = 0;
  Slope() = default;
  Slope(const Vertex& a, const Vertex& b, const Vertex& c, double va, double vb, double vc, double area) {
    const Vec2 ab = b.position - a.position, ac = c.position - a.position;
    x = ((vb - va) * ac.y - (vc - va) * ab.y) / area;
    y = ((vc - va) * ab.x - (vb - va) * ac.x) / area;
    start = va - x * a.position.x - y * a.position.y;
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

struct Triangle {
  const DrawList::Batch* batch;
  const Vertex *a, *b, *c;  // from the top down
  double area;
  int left, top, right, bottom;  // the pixels that it may touch
};

std::optional<Triangle> SetUp(const DrawList::Batch& batch, std::array<const Vertex*, 3> corners,
                              const Pixels& target) {
  auto [a, b, c] = corners;
  const double area = Cross(b->position - a->position, c->position - a->position);
  if (area == 0 || !std::isfinite(area)) return std::nullopt;
  if (b->position.y < a->position.y) std::swap(a, b);
  if (c->position.y < b->position.y) std::swap(b, c);
  if (b->position.y < a->position.y) std::swap(a, b);
  const auto [low, high] = std::minmax({a->position.x, b->position.x, c->position.x});
  Triangle made{&batch,
                a,
                b,
                c,
                Cross(b->position - a->position, c->position - a->position),
                std::max(0, FirstPixel(low)),
                std::max(0, FirstPixel(a->position.y)),
                std::min(target.width, FirstPixel(high)),
                std::min(target.height, FirstPixel(c->position.y))};
  if (const auto& clip = batch.clip) {
    made.left = std::max(made.left, int(std::floor(clip->x)));
    made.top = std::max(made.top, int(std::floor(clip->y)));
    made.right = std::min(made.right, int(std::ceil(clip->x + clip->width)));
    made.bottom = std::min(made.bottom, int(std::ceil(clip->y + clip->height)));
  }
  if (made.area == 0 || made.left >= made.right || made.top >= made.bottom) return std::nullopt;
  return made;
}

// Corners of different colours: each pixel has a tint of its own.
void PaintShaded(spans::Brush& brush, spans::Span span, const Triangle& shape, const Pixels* texture, int x,
                 double row) {
  std::array<Slope, 4> channels;
  for (size_t i = 0; i < 4; ++i) {
    auto of = [&](const Vertex* corner) { return corner->color >> (8 * i) & 255; };
    channels[i] = Slope(*shape.a, *shape.b, *shape.c, of(shape.a), of(shape.b), of(shape.c), shape.area);
  }
  for (const int end = x + std::exchange(span.count, 1); x < end; ++x) {
    uint32_t color = 0;
    for (size_t i = 0; i < 4; ++i)
      color |= uint32_t(std::clamp(channels[i].At(x + 0.5, row) + 0.5, 0.0, 255.0)) << (8 * i);
    brush.Paint(span, texture, color, shape.batch->material);
    ++span.pixels;
    span.u += span.stepU;
    span.v += span.stepV;
  }
}

void PaintRows(spans::Brush& brush, const Triangle& shape, int top, int bottom, Pixels& target) {
  const Vertex &a = *shape.a, &b = *shape.b, &c = *shape.c;
  const Pixels* texture = shape.batch->texture ? &shape.batch->texture->GetPixels() : nullptr;
  const double width = texture ? texture->width : 0, height = texture ? texture->height : 0;
  const Slope u(a, b, c, a.uv.x * width, b.uv.x * width, c.uv.x * width, shape.area);
  const Slope v(a, b, c, a.uv.y * height, b.uv.y * height, c.uv.y * height, shape.area);
  const int stepU = Fixed(std::clamp(u.x, -1024.0, 1024.0)), stepV = Fixed(std::clamp(v.x, -1024.0, 1024.0));
  const Edge whole(a.position, c.position), upper(a.position, b.position), lower(b.position, c.position);
  for (int y = std::max(top, shape.top); y < std::min(bottom, shape.bottom); ++y) {
    const double row = y + 0.5, one = whole.At(row), other = (row < b.position.y ? upper : lower).At(row);
    const int first = std::max(shape.left, FirstPixel(std::min(one, other)));
    const int end = std::min(shape.right, FirstPixel(std::max(one, other)));
    if (first >= end) continue;
    // The 128 rounds to the nearest of the 256 steps between two texels: pictures at their own size stay
    // exact.
    const spans::Span span{&target.At(first, y),
                           end - first,
                           Fixed(u.At(first + 0.5, row) - 0.5) + 128,
                           Fixed(v.At(first + 0.5, row) - 0.5) + 128,
                           stepU,
                           stepV};
    if (a.color == b.color && a.color == c.color) {
      brush.Paint(span, texture, a.color, shape.batch->material);
    } else {
      PaintShaded(brush, span, shape, texture, first, row);
    }
  }
}

// The triangles of a frame, sorted into the bands that they touch. Its memory serves the next frame too.
struct Bands {
  void Sort(const DrawList& list, const Pixels& target) {
    triangles.clear();
    byBand.resize(size_t((target.height + kBandHeight - 1) / kBandHeight));
    for (auto& band : byBand) band.clear();
    for (const auto& batch : list.Batches()) {
      const Vertex* vertices = list.Vertices().data() + batch.firstVertex;
      const int* indices = list.Indices().data() + batch.firstIndex;
      for (size_t i = 0; i + 2 < batch.indexCount; i += 3) {
        const auto made = SetUp(
            batch, {vertices + indices[i], vertices + indices[i + 1], vertices + indices[i + 2]}, target);
        if (made) Add(*made);
      }
    }
  }
  void Add(const Triangle& triangle) {
    for (int band = triangle.top / kBandHeight; band * kBandHeight < triangle.bottom; ++band) {
      byBand[size_t(band)].push_back(uint32_t(triangles.size()));
    }
    triangles.push_back(triangle);
  }
  std::vector<Triangle> triangles;
  std::vector<std::vector<uint32_t>> byBand;
};

}  // namespace

void Paint(const DrawList& list, Pixels& target) {
  Bands& bands = The<Bands>();
  bands.Sort(list, target);
  The<Workers>().ForEach(bands.byBand.size(), [&](size_t band) {
    const int top = int(band) * kBandHeight, bottom = std::min(target.height, top + kBandHeight);
    std::fill_n(&target.At(0, top), (bottom - top) * target.width, 0xFF000000);
    spans::Brush brush;
    for (uint32_t index : bands.byBand[band]) PaintRows(brush, bands.triangles[index], top, bottom, target);
  });
}

}  // namespace engine
