/*
 * Shortens amounts by scaling them down a thousand at a time until a suffix fits. ToPrettyString
 * takes its suffixes from a list shared through The<Multipliers>(), which
 * SetupMultipliersFromString replaces; ToBigNumberFormat has fixed ones.
 */
#include "foundation/base/amounts.h"

#include "engine/core/context.h"
#include "engine/core/format.h"
#include "engine/core/text.h"

using engine::The;

namespace Tovaru::Utils {

namespace {

// The leading separator makes the suffix at index 0 empty, so that k has index 1, one division by
// 1000.
constexpr std::string_view kMultipliers =
    "|k|M|G|T|P|E|Z|Y|kY|MY|GY|TY|PY|EY|ZY|YY|kYY|MYY|GYY|TYY|PYY|EYY|ZYY|YYY";

struct Multipliers {
  const std::vector<std::string> standard = engine::Split(kMultipliers, "|");
  std::vector<std::string> localized = standard;
};

}  // namespace

void AmountUtils::SetupMultipliersFromString(std::string_view text) {
  if (!text.empty()) The<Multipliers>().localized = engine::Split(text, "|");
}

std::string AmountUtils::ToPrettyString(double amount, bool truncate, std::string_view format,
                                        bool useDefaultMultipliers) {
  double size = std::abs(amount);
  // Written as a negation so that NaN ends here too.
  if (!(size >= 1000)) return engine::ToText(amount, "0.#");
  const Multipliers& known = The<Multipliers>();
  const auto& suffixes = useDefaultMultipliers ? known.standard : known.localized;
  if (truncate) size = std::trunc(size);
  size_t step = 0;
  // What only the display rounds up keeps the smaller suffix: 999999 is 1000K.
  for (; size >= 1000 && step + 1 < suffixes.size(); ++step) size *= 0.001;
  // The scaling ran on the absolute value, so the sign returns here: -2500 becomes -2.5 with
  // suffix 1.
  return engine::Format(format, std::copysign(size, amount), suffixes[step]);
}

std::string AmountUtils::ToBigNumberFormat(double value) {
  if (value > 0 && value < 1) return engine::ToText(value, "F2");
  // Negative values also leave here, so -5000 is written in full.
  if (!(value >= 1000)) return engine::ToText(value, "0");
  double shown = value;
  for (const char* suffix : {"K", "M", "B"}) {
    shown /= 1000;
    if (shown < 1000) return engine::ToText(shown, "F2") + suffix;
  }
  return engine::ToText(value, "0.##E00");
}

}  // namespace Tovaru::Utils
