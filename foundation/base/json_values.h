#pragma once
#include "engine/core/numbers.h"
#include "engine/core/text.h"
#include "engine/data/fields.h"

namespace Tovaru {

// The value that a text names, whatever the case of its letters; it may also give the number.
template <class Enum>
Enum EnumValueOrDefault(const engine::Json& json, Enum otherwise) {
  const std::string text = json.AsText();
  for (auto& [name, value] : EnumNames(otherwise)) {
    if (engine::EqualsIgnoringCase(name, text)) return value;
  }
  const auto number = engine::ParseNumber<int32_t>(text);
  return number ? Enum(*number) : otherwise;
}

}  // namespace Tovaru
