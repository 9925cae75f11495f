#pragma once
#include <any>

#include "engine/data/fields.h"
#include "game/api/names.h"

namespace Tovaru::Game::Blueprints {

// Replaces one field of one component, wherever in a blueprint that component stands:
//   { "id": "knight_blow", "field": "speed", "value": 4 }
class OverrideData {
 public:
  OverrideData() = default;
  OverrideData(std::string id, std::string field, engine::Json value)
      : id(std::move(id)), field(std::move(field)), value(std::move(value)) {}

  // The value as the field's type. Throws when it does not fit.
  template <class T>
  const T& Value() const {
    if (!read.has_value()) {
      engine::Reading reading(true);
      T made{};
      engine::ReadInto(value, made, reading);
      if (!reading.faults.empty()) Unfit(reading.faults[0].message);
      read = std::move(made);
    }
    const T* fits = std::any_cast<T>(&read);
    if (!fits) Unfit("it was read as another type before");
    return *fits;
  }
  void CheckRange(double number, const engine::FieldRules& rules) const;  // throws too
  bool HasReplaced() const { return read.has_value(); }                   // a field, by now

  static void Fields(auto& self, auto& visit) {
    visit("id", self.id, {.required = true});
    visit("field", self.field, {.required = true});
    visit("value", self.value, {.required = true});
  }

  std::string id;     // of the component
  std::string field;  // by its key, letter by letter
  engine::Json value;

 private:
  [[noreturn]] void Unfit(const std::string& why) const;
  mutable std::any read;
};

// The overrides in force in a blueprint: its own and, laid over them, those of the blueprint around it. So
// the outermost one wins, and what does not concern a level is handed on to those below.
class OverridesContainer {
 public:
  OverridesContainer() = default;
  // Throws when two entries replace the same field. The entries must outlive the container.
  explicit OverridesContainer(const std::vector<OverrideData>& own);
  void SetOverrides(const OverridesContainer& outer);

  const OverrideData* Find(std::string_view id, std::string_view field) const;

  // Replaces all fields of a component that there are overrides for.
  template <class T>
  void ApplyTo(T& record, std::string_view id) const {
    if (entries.empty() || id.empty()) return;
    Replacing replacing{*this, id};
    T::Fields(record, replacing);
  }

 private:
  struct Replacing {
    template <class T>
    void operator()(const char* name, T& value, const engine::FieldRules& rules = {}) {
      const OverrideData* entry = overrides.Find(id, rules.key ? rules.key : name);
      if (!entry) return;
      if constexpr (std::is_arithmetic_v<T>) entry->CheckRange(double(entry->Value<T>()), rules);
      value = entry->Value<T>();
    }
    const OverridesContainer& overrides;
    std::string_view id;
  };
  std::vector<const OverrideData*> entries;  // few
};

}  // namespace Tovaru::Game::Blueprints
