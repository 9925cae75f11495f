/*
 * Holds small value types for points, rectangles, colours and 2D placements, with their
 * arithmetic. They share no state, and their operations are constexpr unless they need a square
 * root or are defined in the source file. Points pass through an Affine by Apply, directions by
 * ApplyDirection and areas by Around; placements chain with *, the inner one on the right.
 * Equality compares members exactly, so values that went through float arithmetic may differ by a
 * rounding error.
 */
#pragma once

namespace engine {

constexpr float kPi = 3.14159265358979f;
constexpr float kDegrees = kPi / 180;  // one degree in radians

struct Vec2 {
  float x = 0, y = 0;

  friend constexpr Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
  friend constexpr Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
  friend constexpr Vec2 operator*(Vec2 a, Vec2 b) { return {a.x * b.x, a.y * b.y}; }
  friend constexpr Vec2 operator*(Vec2 a, float k) { return {a.x * k, a.y * k}; }
  friend constexpr Vec2 operator*(float k, Vec2 a) { return a * k; }
  friend constexpr Vec2 operator/(Vec2 a, float k) { return {a.x / k, a.y / k}; }
  constexpr Vec2 operator-() const { return {-x, -y}; }
  constexpr Vec2& operator+=(Vec2 b) { return *this = *this + b; }
  constexpr Vec2& operator-=(Vec2 b) { return *this = *this - b; }
  constexpr Vec2& operator*=(float k) { return *this = *this * k; }
  friend constexpr bool operator==(const Vec2&, const Vec2&) = default;

  constexpr float LengthSquared() const { return x * x + y * y; }
  float Length() const { return std::sqrt(LengthSquared()); }
  Vec2 Normalized() const {  // (0, 0) when too short to have a direction
    float length = Length();
    // Dividing by a tinier length would blow up rounding noise, so callers must be ready for a
    // zero vector instead of a length of 1.
    return length > 1e-5f ? *this / length : Vec2{};
  }
};

constexpr float Dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }
// Positive when b lies counterclockwise of a with y pointing up: (1, 0) and (0, 1) give 1, swapped
// they give -1. Parallel vectors give 0.
constexpr float Cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }
inline float Distance(Vec2 a, Vec2 b) { return (a - b).Length(); }

struct Vec3 {
  float x = 0, y = 0, z = 0;

  constexpr Vec3() = default;
  constexpr Vec3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
  // Not explicit, so a Vec2 passes where a Vec3 is taken, with a depth of 0. The way back needs
  // Flat().
  constexpr Vec3(Vec2 v, float z = 0) : x(v.x), y(v.y), z(z) {}
  constexpr Vec2 Flat() const { return {x, y}; }

  friend constexpr Vec3 operator+(Vec3 a, Vec3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
  friend constexpr Vec3 operator-(Vec3 a, Vec3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
  friend constexpr Vec3 operator*(Vec3 a, float k) { return {a.x * k, a.y * k, a.z * k}; }
  friend constexpr Vec3 operator*(float k, Vec3 a) { return a * k; }
  friend constexpr Vec3 operator/(Vec3 a, float k) { return {a.x / k, a.y / k, a.z / k}; }
  constexpr Vec3 operator-() const { return {-x, -y, -z}; }
  constexpr Vec3& operator+=(Vec3 b) { return *this = *this + b; }
  constexpr Vec3& operator-=(Vec3 b) { return *this = *this - b; }
  friend constexpr bool operator==(const Vec3&, const Vec3&) = default;

  constexpr float LengthSquared() const { return x * x + y * y + z * z; }
  float Length() const { return std::sqrt(LengthSquared()); }
  Vec3 Normalized() const {
    float length = Length();
    return length > 1e-5f ? *this / length : Vec3{};
  }
};

inline float Distance(Vec3 a, Vec3 b) { return (a - b).Length(); }

// Any mix of two values; `share` is not limited to 0..1.
template <class T>
constexpr T Lerp(T from, T to, float share) {
  // A share of 1.5 between 10 and 20 gives 25. T needs +, - and a product with a float.
  return from + (to - from) * share;
}
// NaN fails both comparisons and comes back unchanged.
constexpr float Clamp01(float value) { return value < 0 ? 0 : value > 1 ? 1 : value; }

struct Rect {
  float x = 0, y = 0, width = 0, height = 0;  // x and y are the lowest corner

  static constexpr Rect Between(Vec2 low, Vec2 high) {
    return {low.x, low.y, high.x - low.x, high.y - low.y};
  }
  constexpr Vec2 Low() const { return {x, y}; }
  constexpr Vec2 High() const { return {x + width, y + height}; }
  constexpr Vec2 Size() const { return {width, height}; }
  constexpr Vec2 Center() const { return {x + width / 2, y + height / 2}; }
  constexpr bool Contains(Vec2 p) const {
    // The low edges belong to the rectangle and the high ones do not, so a point on the border
    // between two neighbours is in only one of them.
    return p.x >= x && p.y >= y && p.x < x + width && p.y < y + height;
  }
  constexpr bool Overlaps(const Rect& o) const {
    // The comparisons are strict: rectangles that merely touch do not overlap.
    return x < o.x + o.width && o.x < x + width && y < o.y + o.height && o.y < y + height;
  }
  // Written as a negation, so that a NaN size counts as empty too.
  constexpr bool IsEmpty() const { return !(width > 0 && height > 0); }
  friend constexpr bool operator==(const Rect&, const Rect&) = default;
};

constexpr Rect Intersection(const Rect& a, const Rect& b) {
  Vec2 low{std::max(a.x, b.x), std::max(a.y, b.y)};
  Vec2 high{std::min(a.x + a.width, b.x + b.width), std::min(a.y + a.height, b.y + b.height)};
  // Spans 0..4 and 3..5 share 3..4, a width of 1. When they lie apart the difference is negative
  // and is held at 0, which IsEmpty reports.
  return {low.x, low.y, std::max(0.0f, high.x - low.x), std::max(0.0f, high.y - low.y)};
}

// Colour channels from 0 to 1, not multiplied by alpha.
struct Color {
  float r = 1, g = 1, b = 1, a = 1;

  constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
  friend constexpr Color operator+(Color p, Color q) { return {p.r + q.r, p.g + q.g, p.b + q.b, p.a + q.a}; }
  friend constexpr Color operator-(Color p, Color q) { return {p.r - q.r, p.g - q.g, p.b - q.b, p.a - q.a}; }
  friend constexpr Color operator*(Color p, Color q) { return {p.r * q.r, p.g * q.g, p.b * q.b, p.a * q.a}; }
  // Scales alpha as well, while WithAlpha replaces the opacity alone. Nothing is held to 0..1
  // here.
  friend constexpr Color operator*(Color p, float k) { return {p.r * k, p.g * k, p.b * k, p.a * k}; }
  friend constexpr bool operator==(const Color&, const Color&) = default;

  // "#RGB", "#RRGGBB" or "#RRGGBBAA", the # being optional.
  static std::optional<Color> Parse(std::string_view text);
  std::string ToHex() const;  // "RRGGBB", or "RRGGBBAA" when not opaque
};

constexpr Color kWhite{1, 1, 1, 1};
constexpr Color kBlack{0, 0, 0, 1};
// White without opacity: a mix with kWhite changes only alpha.
constexpr Color kClear{1, 1, 1, 0};

// A 2D placement: point' = (xx * x + yx * y + dx, xy * x + yy * y + dy).
struct Affine {
  float xx = 1, xy = 0, yx = 0, yy = 1, dx = 0, dy = 0;

  // Depth only sorts; turns about x and y show as a squeeze or, past 90 degrees, as a mirror image.
  static Affine Place(Vec3 position, Vec3 degrees, Vec3 scale);

  constexpr Vec2 Apply(Vec2 p) const { return {xx * p.x + yx * p.y + dx, xy * p.x + yy * p.y + dy}; }
  // Leaves out dx and dy, since a direction does not change when its placement moves.
  constexpr Vec2 ApplyDirection(Vec2 p) const { return {xx * p.x + yx * p.y, xy * p.x + yy * p.y}; }
  // Placement b inside placement a.
  friend constexpr Affine operator*(const Affine& a, const Affine& b) {
    // b acts first, then a: with a doubling and b moving by 3, the origin lands on 6; the other
    // way round it would land on 3.
    return {a.xx * b.xx + a.yx * b.xy, a.xy * b.xx + a.yy * b.xy,        a.xx * b.yx + a.yx * b.yy,
            a.xy * b.yx + a.yy * b.yy, a.xx * b.dx + a.yx * b.dy + a.dx, a.xy * b.dx + a.yy * b.dy + a.dy};
  }
  // The factor by which areas grow, negative for a mirror image and 0 for something squeezed flat.
  constexpr float Determinant() const { return xx * yy - xy * yx; }
  Affine Inverse() const;  // of something squeezed flat: the placement that maps everything to its origin
  // Lengths carry no sign, so a mirror image does not show here; the sign of Determinant tells.
  Vec2 Scale() const { return {Vec2{xx, xy}.Length(), Vec2{yx, yy}.Length()}; }
  Rect Around(const Rect& area) const;  // the upright rectangle around a placed one
  friend constexpr bool operator==(const Affine&, const Affine&) = default;
};

}  // namespace engine
