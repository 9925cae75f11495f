/*
 * Splits triangles that span more than 256 pixels in either direction along lines at multiples of
 * 256. Cut copies the corners, passes small triangles on by their old indices and hands the others
 * to Add. That halves a shape again and again until the pieces fit, and appends each as a fan of
 * triangles. The results stay until the next Cut.
 */
#include "engine/render/large_triangles.h"

namespace engine {

namespace {

constexpr float kCell = 256;

Vertex Between(const Vertex& a, const Vertex& b, float share) {
  Vertex result{Lerp(a.position, b.position, share), 0, Lerp(a.uv, b.uv, share)};
  // The four channels are mixed one by one, since mixing the packed number would carry from one
  // into the next. The 0.5 rounds to the nearest value.
  for (int shift = 0; shift < 32; shift += 8) {
    const auto from = float(a.color >> shift & 255), to = float(b.color >> shift & 255);
    result.color |= uint32_t(Lerp(from, to, share) + 0.5f) << shift;
  }
  return result;
}

Rect BoundsOf(std::span<const Vertex> shape) {
  Vec2 low = shape[0].position, high = low;
  for (const Vertex& corner : shape) {
    low = {std::min(low.x, corner.position.x), std::min(low.y, corner.position.y)};
    high = {std::max(high.x, corner.position.x), std::max(high.y, corner.position.y)};
  }
  return Rect::Between(low, high);
}

// The part of a shape on one side of the line where `axis` has the value `line`.
std::vector<Vertex> Side(const std::vector<Vertex>& shape, float Vec2::*axis, float line, bool above) {
  std::vector<Vertex> part;
  for (size_t i = 0; i < shape.size(); ++i) {
    const Vertex &from = shape[i], &to = shape[(i + 1) % shape.size()];
    const float a = from.position.*axis - line, b = to.position.*axis - line;
    // A corner exactly on the line belongs to both sides. The product below is then 0, so it is
    // not added a second time.
    if (above ? a >= 0 : a <= 0) part.push_back(from);
    if (a * b < 0) {
      // With a = -64 and b = 192 the share is 64 / 256, a quarter of the way.
      part.push_back(Between(from, to, a / (a - b)));
      // Set exactly, so that rounding in Between leaves no piece reaching across the line.
      part.back().position.*axis = line;
    }
  }
  return part;
}

}  // namespace

void TriangleCutter::Add(const Shape& shape) {
  // A side that only touches the line has one or two corners left.
  if (shape.size() < 3) return;
  const Rect bounds = BoundsOf(shape);
  if (bounds.x > target.x || bounds.y > target.y || bounds.High().x < 0 || bounds.High().y < 0) return;
  if (bounds.width <= kCell && bounds.height <= kCell) {
    const int first = int(vertices.size());
    vertices.insert(vertices.end(), shape.begin(), shape.end());
    // A fan from the first corner covers the shape because it is convex.
    for (int i = 2; i < int(shape.size()); ++i)
      indices.insert(indices.end(), {first, first + i - 1, first + i});
    return;
  }
  const bool wide = bounds.width > bounds.height;
  const auto axis = wide ? &Vec2::x : &Vec2::y;
  // Bounds from 100 to 900 have their centre at 500, which rounds to the line at 512. That is at
  // most 128 from the centre of something wider than 256, so it lies inside, both parts are
  // smaller, and the recursion ends.
  const float line = std::round(bounds.Center().*axis / kCell) * kCell;
  Add(Side(shape, axis, line, false));
  Add(Side(shape, axis, line, true));
}

void TriangleCutter::Cut(std::span<const Vertex> corners, std::span<const int> triangles, Vec2 size) {
  target = size;
  // The old corners keep their places, so the indices of small triangles stay valid and new
  // corners follow behind.
  vertices.assign(corners.begin(), corners.end());
  indices.clear();
  for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
    const Vertex triangle[] = {corners[size_t(triangles[i])], corners[size_t(triangles[i + 1])],
                               corners[size_t(triangles[i + 2])]};
    const Rect bounds = BoundsOf(triangle);
    if (bounds.width <= kCell && bounds.height <= kCell) {
      indices.insert(indices.end(), {triangles[i], triangles[i + 1], triangles[i + 2]});
    } else {
      Add({triangle, triangle + 3});
    }
  }
}

}  // namespace engine
