#include "engine/render/painter.h"

#include "engine/core/workers.h"

namespace engine {

namespace {

constexpr int kBandHeight = 32;  // rows that one processor draws at a time
constexpr int kOne = 1 << 16;    // a texel, in the whole numbers that walk over textures

uint32_t Channel(uint32_t color, int index) { return color >> (8 * index) & 255; }
uint32_t Scale255(uint32_t a, uint32_t b) { return (a * b + 127) / 255; }

uint32_t Modulate(uint32_t a, uint32_t b) {
  if (b == ~0u) return a;
  uint32_t result = 0;
  for (int i = 0; i < 4; ++i) result |= Scale255(Channel(a, i), Channel(b, i)) << (8 * i);
  return result;
}

uint32_t InTone(uint32_t color, Tone tone) {
  if (tone == Tone::White) return color | 0x00FFFFFF;
  if (tone == Tone::Grey) {
    const uint32_t grey = (Channel(color, 0) * 77 + Channel(color, 1) * 150 + Channel(color, 2) * 29) >> 8;
    return (color & 0xFF000000) | grey * 0x010101;
  }
  return color;
}

void Mix(uint32_t& under, uint32_t color, Blend blend) {
  const uint32_t alpha = color >> 24;
  if (alpha == 0) return;
  if (blend == Blend::Normal && alpha == 255) {
    under = color;
    return;
  }
  uint32_t result = 0xFF000000;
  for (int i = 0; i < 3; ++i) {
    const uint32_t below = Channel(under, i), above = Channel(color, i);
    const uint32_t value = blend == Blend::Additive ? std::min(255u, below + Scale255(above, alpha))
                                                    : (above * alpha + below * (255 - alpha) + 127) / 255;
    result |= value << (8 * i);
  }
  under = result;
}

// The texture between its texels, smoothly. Clear ones count for nothing, or their colour would show at the
// edges.
uint32_t Sample(const Pixels& texture, int u, int v) {
  int x = u >> 16, y = v >> 16;
  uint32_t fx = uint32_t(u >> 8) & 255, fy = uint32_t(v >> 8) & 255;
  if (x < 0) x = 0, fx = 0;
  if (y < 0) y = 0, fy = 0;
  if (x >= texture.width - 1) x = texture.width - 1, fx = 0;
  if (y >= texture.height - 1) y = texture.height - 1, fy = 0;
  const uint32_t* at = &texture.data[size_t(y) * size_t(texture.width) + size_t(x)];
  if ((fx | fy) == 0) return *at;
  const size_t right = fx ? 1 : 0, down = fy ? size_t(texture.width) : 0;
  const uint32_t texels[4] = {at[0], at[right], at[down], at[down + right]};
  if (texels[0] == texels[1] && texels[0] == texels[2] && texels[0] == texels[3]) return texels[0];
  const uint32_t weights[4] = {(256 - fx) * (256 - fy), fx * (256 - fy), (256 - fx) * fy, fx * fy};
  uint32_t alpha = 0, colors[3] = {};
  for (int i = 0; i < 4; ++i) {
    const uint32_t share = (texels[i] >> 24) * (weights[i] >> 4) >> 4;
    alpha += share;
    for (int c = 0; c < 3; ++c) colors[c] += Channel(texels[i], c) * share;
  }
  if (alpha == 0) return 0;
  uint32_t result = std::min(255u, (alpha + 128) >> 8) << 24;
  for (int c = 0; c < 3; ++c) result |= std::min(255u, (colors[c] + alpha / 2) / alpha) << (8 * c);
  return result;
}

struct Span {
  uint32_t* pixels;
  int count;
  int u, v, stepU, stepV;
};

void PaintSpan(const Span& span, const Pixels& texture, uint32_t color, const Material& material) {
  int u = span.u, v = span.v;
  for (int i = 0; i < span.count; ++i, u += span.stepU, v += span.stepV) {
    const uint32_t texel = Sample(texture, u, v);
    if (texel >> 24) Mix(span.pixels[i], Modulate(InTone(texel, material.tone), color), material.blend);
  }
}

// A value that changes evenly over a triangle.
struct Slope {
  double start = 0, x = 0, y = 0;
  Slope(const Vertex& a, const Vertex& b, const Vertex& c, double va, double vb, double vc, double area) {
    const Vec2 ab = b.position - a.position, ac = c.position - a.position;
    x = ((vb - va) * ac.y - (vc - va) * ab.y) / area;
    y = ((vc - va) * ab.x - (vb - va) * ac.x) / area;
    start = va - x * a.position.x - y * a.position.y;
  }
  double At(double px, double py) const { return start + x * px + y * py; }
};

// Where an edge crosses the middle of a row. Both triangles that share the edge get the same answer, so
// neither a gap nor an overlap shows between them.
double Cross(Vec2 a, Vec2 b, double row) {
  if (a.y > b.y || (a.y == b.y && a.x > b.x)) std::swap(a, b);
  return a.x + (row - a.y) * (double(b.x) - a.x) / (double(b.y) - a.y);
}

int FirstPixel(double edge) { return int(std::ceil(edge - 0.5)); }

struct Band {
  Pixels& target;
  int top, bottom;
};

void PaintTriangle(const Band& band, const DrawList::Batch& batch, const Vertex& a, const Vertex& b,
                   const Vertex& c) {
  const Vec2 corners[3] = {a.position, b.position, c.position};
  const float low = std::min({corners[0].y, corners[1].y, corners[2].y});
  const float high = std::max({corners[0].y, corners[1].y, corners[2].y});
  int left = 0, right = band.target.width, top = band.top, bottom = band.bottom;
  if (batch.clip) {
    left = std::max(left, int(std::floor(batch.clip->x)));
    top = std::max(top, int(std::floor(batch.clip->y)));
    right = std::min(right, int(std::ceil(batch.clip->x + batch.clip->width)));
    bottom = std::min(bottom, int(std::ceil(batch.clip->y + batch.clip->height)));
  }
  if (!(high > float(top) && low < float(bottom))) return;
  top = std::max(top, FirstPixel(low));
  bottom = std::min(bottom, FirstPixel(high));
  const double area = Cross(corners[1] - corners[0], corners[2] - corners[0]);
  if (area == 0 || top >= bottom) return;

  static const Pixels plain = [] {
    Pixels pixels(1, 1);
    pixels.data[0] = ~0u;
    return pixels;
  }();
  const Pixels& texture = batch.texture ? batch.texture->GetPixels() : plain;
  const Slope u(a, b, c, a.uv.x * double(texture.width), b.uv.x * double(texture.width),
                c.uv.x * double(texture.width), area);
  const Slope v(a, b, c, a.uv.y * double(texture.height), b.uv.y * double(texture.height),
                c.uv.y * double(texture.height), area);
  const bool even = a.color == b.color && a.color == c.color;
  std::vector<Slope> channels;
  for (int i = 0; !even && i < 4; ++i) {
    channels.emplace_back(a, b, c, Channel(a.color, i), Channel(b.color, i), Channel(c.color, i), area);
  }

  for (int y = top; y < bottom; ++y) {
    const double row = y + 0.5;
    double from = std::numeric_limits<double>::max(), to = -from;
    for (int i = 0; i < 3; ++i) {
      const Vec2 p = corners[i], q = corners[(i + 1) % 3];
      if ((p.y <= row) == (q.y <= row)) continue;
      const double x = Cross(p, q, row);
      from = std::min(from, x);
      to = std::max(to, x);
    }
    if (!(from < to)) continue;
    const int first = std::max(left, FirstPixel(std::max(from, -1e6))),
              end = std::min(right, FirstPixel(std::min(to, 1e6)));
    if (first >= end) continue;
    // The 128 rounds to the nearest of the 256 steps between two texels, so pictures at their own size stay
    // exact.
    Span span{&band.target.At(first, y),
              end - first,
              int(std::lround((u.At(first + 0.5, row) - 0.5) * kOne)) + 128,
              int(std::lround((v.At(first + 0.5, row) - 0.5) * kOne)) + 128,
              int(std::lround(u.x * kOne)),
              int(std::lround(v.x * kOne))};
    if (even) {
      PaintSpan(span, texture, a.color, batch.material);
      continue;
    }
    span.count = 1;
    for (int x = first; x < end; ++x, ++span.pixels, span.u += span.stepU, span.v += span.stepV) {
      uint32_t color = 0;
      for (int i = 0; i < 4; ++i) {
        color |= uint32_t(std::clamp(channels[size_t(i)].At(x + 0.5, row) + 0.5, 0.0, 255.0)) << (8 * i);
      }
      PaintSpan(span, texture, color, batch.material);
    }
  }
}

}  // namespace

void Paint(const DrawList& list, Pixels& target) {
  std::fill(target.data.begin(), target.data.end(), 0xFF000000);
  const size_t bands = size_t((target.height + kBandHeight - 1) / kBandHeight);
  The<Workers>().ForEach(bands, [&](size_t index) {
    const int top = int(index) * kBandHeight;
    const Band band{target, top, std::min(target.height, top + kBandHeight)};
    for (const auto& batch : list.Batches()) {
      const Vertex* vertices = &list.Vertices()[batch.firstVertex];
      const int* indices = &list.Indices()[batch.firstIndex];
      for (size_t i = 0; i + 2 < batch.indexCount; i += 3) {
        PaintTriangle(band, batch, vertices[indices[i]], vertices[indices[i + 1]], vertices[indices[i + 2]]);
      }
    }
  });
}

}  // namespace engine
