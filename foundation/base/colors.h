#pragma once
#include "engine/core/geometry.h"

namespace Tovaru::Utils::ColorUtils {

// 0xFF000080 is half of a red. Texts are read by Color::Parse.
constexpr engine::Color FromHex(uint32_t rrggbbaa) {
  auto channel = [=](int shift) { return float(rrggbbaa >> shift & 0xFF) / 255; };
  return {channel(24), channel(16), channel(8), channel(0)};
}

}  // namespace Tovaru::Utils::ColorUtils
