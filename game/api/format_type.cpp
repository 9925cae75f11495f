/*
 * Writes a number in two steps, FormatVal making the bare digits and FormatValue putting the sign
 * of its kind around them.
 */
#include "game/api/format_type.h"

#include "engine/core/format.h"
#include "foundation/base/amounts.h"

namespace Tovaru::Game {

std::string FormatVal(FormatType type, double value) {
  switch (type) {
    case FormatType::None:
    case FormatType::Multiplier:
      return engine::ToText(value, "0.##");
    case FormatType::Currency:
    case FormatType::Float:
      return Utils::AmountUtils::ToPrettyString(value);
    case FormatType::Percent:
      return engine::ToText(value * 100, "0.##");
  }
  // Reached only by a number outside the enum. FormatValue throws for it too, since it calls
  // FormatVal before its own switch.
  throw std::invalid_argument(engine::Format("Format type '{0}' is invalid!", type));
}

std::string FormatValue(FormatType type, double value) {
  const std::string number = FormatVal(type, value);
  switch (type) {
    case FormatType::Currency:
      return "$ " + number;
    case FormatType::Percent:
      return number + "%";
    case FormatType::Multiplier:
      return "×" + number;
    // None and Float carry no sign.
    default:
      return number;
  }
}

}  // namespace Tovaru::Game
