/*
 * Rounds to a number of decimals and reads numbers out of text. Both roundings scale the value up,
 * round it to a whole one and scale it back, while parsing trims the text and accepts a number
 * only if it uses up all that is left.
 */
#include "engine/core/numbers.h"

#include <charconv>

#include "engine/core/text.h"

namespace engine {

namespace {

template <class Rounding>
double WithDecimals(double value, int decimals, Rounding rounding) {
  // NaN and the infinities fail the comparison below as well, so they come back as they are.
  const double power = std::pow(10.0, decimals);
  const double scaled = value * power;
  // Beyond 1e15 there are no decimals to round.
  return std::abs(scaled) < 1e15 ? rounding(scaled) / power : value;
}

}  // namespace

double RoundHalfEven(double value, int decimals) {
  return WithDecimals(value, decimals, [](double scaled) { return RoundHalfEven(scaled); });
}

double RoundAwayFromZero(double value, int decimals) {
  return WithDecimals(value, decimals, [](double scaled) { return RoundAwayFromZero(scaled); });
}

template <class Number>
std::optional<Number> ParseNumber(std::string_view text) {
  text = Trim(text);
  // from_chars takes no plus sign, so one is dropped here; "+-5" keeps its plus and is refused.
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  Number value{};
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (text.empty() || error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  // from_chars also reads "inf" and "nan", which do not count as numbers here.
  if constexpr (std::floating_point<Number>) {
    if (!std::isfinite(value)) return std::nullopt;
  }
  return value;
}

template std::optional<int32_t> ParseNumber(std::string_view);
template std::optional<int64_t> ParseNumber(std::string_view);
template std::optional<uint32_t> ParseNumber(std::string_view);
template std::optional<uint64_t> ParseNumber(std::string_view);
template std::optional<float> ParseNumber(std::string_view);
template std::optional<double> ParseNumber(std::string_view);

}  // namespace engine
