#pragma once
#include "engine/core/numbers.h"
#include "engine/data/fields.h"
#include "foundation/assets/icons.h"
#include "framework/time/moment.h"

// How the answers of the clan server are read. A member that is absent, null or of the wrong kind leaves its
// field as it was, so reading into a record that is in use brings it up to date. Numbers may come as texts,
// and texts as numbers.
//
//   PlayerMainInfo info = Wire::Read<PlayerMainInfo>(response);   // by its list of fields
//   Wire::Take(response["title"], title);

namespace Tovaru::Clans::Wire {

inline bool IsValue(const engine::Json& json) { return json.IsBool() || json.IsNumber() || json.IsText(); }
inline bool IsCollection(const engine::Json& json) { return json.IsList() || json.IsObject(); }

// The server sends a list as an object where it has keys for it. Either gives its values in order.
std::vector<const engine::Json*> Children(const engine::Json& json);

// False are: false, 0, "0", "false" in any letter case, "" and nothing.
bool Flag(const engine::Json& json);

void Take(const engine::Json& json, bool& value);
void Take(const engine::Json& json, std::string& value);
void Take(const engine::Json& json, GameCore::Icon& value);  // absent, it is the default icon
void Take(const engine::Json& json, engine::Json& value);
inline void Take(const engine::Json&, Chronometer::Moment&) {}  // only this device knows its total time

template <class T>
  requires std::is_arithmetic_v<T> || std::is_enum_v<T>
void Take(const engine::Json& json, T& value) {
  if (!IsValue(json)) return;
  if constexpr (std::is_enum_v<T>) {
    value = T(json.AsInt());
  } else if constexpr (std::is_floating_point_v<T>) {
    value = T(json.AsDouble());
  } else {
    value = engine::Saturate<T>(json.AsLong());
  }
}

template <engine::Record T>
void Take(const engine::Json& json, T& record);

template <class T>
void Take(const engine::Json& json, std::vector<T>& list) {
  if (!IsCollection(json)) return;
  list.clear();
  for (const engine::Json* item : Children(json)) {
    if (engine::Record<T> ? item->IsObject() : IsValue(*item)) Take(*item, list.emplace_back());
  }
}

template <engine::Record T>
void Take(const engine::Json& json, T& record) {
  auto field = [&json](const char* name, auto& value) { Take(json[name], value); };
  if (json.IsObject()) T::Fields(record, field);
}

template <class T>
T Read(const engine::Json& json) {
  T value{};
  Take(json, value);
  return value;
}

}  // namespace Tovaru::Clans::Wire
