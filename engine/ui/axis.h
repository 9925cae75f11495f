/*
 * Lets layout code be written once for both directions: an Axis picks the part of a Vec2 to read
 * or write, and an Alignment is turned into the share of free space on either axis. The name
 * tables give both enums their spelling in data.
 */
#pragma once
#include "engine/data/fields.h"

namespace engine::ui {

enum class Axis : int32_t { Horizontal, Vertical };

constexpr Axis Across(Axis axis) { return axis == Axis::Horizontal ? Axis::Vertical : Axis::Horizontal; }
constexpr float Along(Axis axis, const Vec2& value) { return axis == Axis::Horizontal ? value.x : value.y; }
constexpr float& Along(Axis axis, Vec2& value) { return axis == Axis::Horizontal ? value.x : value.y; }
// Changes its own copy; the caller's vector stays as it is.
constexpr Vec2 WithAlong(Axis axis, Vec2 value, float part) {
  Along(axis, value) = part;
  return value;
}

// ShareBefore relies on this order, row by row with three in each: BottomLeft is 6, so 6 % 3 = 0
// gives 0 from the left and 6 / 3 = 2 gives 1 from the top.
enum class Alignment : int32_t {
  TopLeft,
  Top,
  TopRight,
  Left,
  Center,
  Right,
  BottomLeft,
  Bottom,
  BottomRight
};

// The share of free space before something: 0, 0.5 or 1, from the left or from the top.
constexpr float ShareBefore(Alignment alignment, Axis axis) {
  return float(axis == Axis::Horizontal ? int32_t(alignment) % 3 : int32_t(alignment) / 3) / 2;
}

inline NameTable<Axis> EnumNames(Axis) {
  return {{"horizontal", Axis::Horizontal}, {"vertical", Axis::Vertical}};
}
inline NameTable<Alignment> EnumNames(Alignment) {
  return {{"top left", Alignment::TopLeft},        {"top", Alignment::Top},
          {"top right", Alignment::TopRight},      {"left", Alignment::Left},
          {"center", Alignment::Center},           {"right", Alignment::Right},
          {"bottom left", Alignment::BottomLeft},  {"bottom", Alignment::Bottom},
          {"bottom right", Alignment::BottomRight}};
}

}  // namespace engine::ui
