#pragma once
#include <concepts>

namespace engine {

// Every rounding says its kind.
template <std::floating_point T>
T RoundHalfEven(T value) {
  return std::nearbyint(value);
}
template <std::floating_point T>
T RoundAwayFromZero(T value) {
  return std::round(value);
}
template <std::floating_point T>
T Truncate(T value) {
  return std::trunc(value);
}

// The same with a number of decimals kept: RoundHalfEven(0.125, 2) is 0.12.
double RoundHalfEven(double value, int decimals);
double RoundAwayFromZero(double value, int decimals);

// Any number as a whole one: cut off towards zero, held at the ends of the range, 0 for what is no number.
//   Saturate<int32_t>(1e12)  ->  2147483647
template <std::integral Whole, class Number>
constexpr Whole Saturate(Number value) {
  using Range = std::numeric_limits<Whole>;
  if constexpr (std::floating_point<Number>) {
    if (value != value) return 0;
    if (value >= Number(Range::max())) return Range::max();
    if (value <= Number(Range::min())) return Range::min();
  } else {
    if (std::cmp_greater(value, Range::max())) return Range::max();
    if (std::cmp_less(value, Range::min())) return Range::min();
  }
  return Whole(value);
}

// A text that is one number and nothing else, white space around it aside; none when it is not, or out of
// range. For int32_t, int64_t, uint32_t, uint64_t, float and double.
template <class Number>
std::optional<Number> ParseNumber(std::string_view text);

}  // namespace engine
