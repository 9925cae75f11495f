/*
 * Reads and writes colours as hex digits, and builds, undoes and measures 2D placements. A
 * placement too flat to be undone becomes all zeros instead of dividing by nearly nothing.
 */
#include "engine/core/geometry.h"

#include <cstdio>

namespace engine {

std::optional<Color> Color::Parse(std::string_view text) {
  if (!text.empty() && text[0] == '#') text.remove_prefix(1);
  if (text.size() != 3 && text.size() != 6 && text.size() != 8) return std::nullopt;
  // The last two digits start as FF, so a text without alpha is opaque. In the short form each
  // digit counts twice: F80 gives FF, 88 and 00.
  int digits[8] = {0, 0, 0, 0, 0, 0, 15, 15};
  for (size_t i = 0; i < text.size(); ++i) {
    char c = text[i];
    int digit = c >= '0' && c <= '9'                 ? c - '0'
                : (c | 32) >= 'a' && (c | 32) <= 'f' ? (c | 32) - 'a' + 10
                                                     : -1;
    if (digit < 0) return std::nullopt;
    if (text.size() == 3) {
      digits[2 * i] = digits[2 * i + 1] = digit;
    } else {
      digits[i] = digit;
    }
  }
  auto channel = [&](int i) { return float(digits[2 * i] * 16 + digits[2 * i + 1]) / 255; };
  return Color{channel(0), channel(1), channel(2), channel(3)};
}

std::string Color::ToHex() const {
  auto byte = [](float channel) { return unsigned(std::lround(Clamp01(channel) * 255)); };
  char text[9];
  // Opacity is judged after rounding: an alpha of 0.999 becomes 255 and is left out.
  std::snprintf(text, sizeof text, byte(a) == 255 ? "%02X%02X%02X" : "%02X%02X%02X%02X", byte(r), byte(g),
                byte(b), byte(a));
  return text;
}

Affine Affine::Place(Vec3 position, Vec3 degrees, Vec3 scale) {
  float sx = scale.x, sy = scale.y;
  if (degrees.y != 0) sx *= std::cos(degrees.y * kDegrees);
  if (degrees.x != 0) sy *= std::cos(degrees.x * kDegrees);
  // Without a turn about z the mixed terms are exactly 0.
  if (degrees.z == 0) return {sx, 0, 0, sy, position.x, position.y};
  float c = std::cos(degrees.z * kDegrees), s = std::sin(degrees.z * kDegrees);
  return {c * sx, s * sx, -s * sy, c * sy, position.x, position.y};
}

Affine Affine::Inverse() const {
  float det = Determinant();
  if (std::abs(det) < 1e-12f) return {0, 0, 0, 0, 0, 0};
  float k = 1 / det;
  return {yy * k, -xy * k, -yx * k, xx * k, (yx * dy - yy * dx) * k, (xy * dx - xx * dy) * k};
}

Rect Affine::Around(const Rect& area) const {
  const Vec2 center = Apply(area.Center());
  // Absolute values add up what both sides contribute, whatever their sign. A 4 by 2 area turned
  // by 90 degrees gets half sizes of about 1 and 2.
  const Vec2 half{(std::abs(xx) * area.width + std::abs(yx) * area.height) / 2,
                  (std::abs(xy) * area.width + std::abs(yy) * area.height) / 2};
  return Rect::Between(center - half, center + half);
}

}  // namespace engine
