#pragma once
#include "engine/core/numbers.h"
#include "engine/core/text.h"
#include "engine/data/fields.h"

namespace Tovaru {

// The value that a text names, whatever the case of its letters; it may also give the number.
template <class Enum>
std::optional<Enum> EnumValue(std::string_view text) {
  text = engine::Trim(text);
  for (auto& [name, value] : EnumNames(Enum())) {
    if (engine::EqualsIgnoringCase(name, text)) return value;
  }
  const auto number = engine::ParseNumber<int32_t>(text);
  return number ? std::optional(Enum(*number)) : std::nullopt;
}

template <class Enum>
Enum EnumValueOrDefault(const engine::Json& json, Enum otherwise) {
  return EnumValue<Enum>(json.AsText()).value_or(otherwise);
}

}  // namespace Tovaru
