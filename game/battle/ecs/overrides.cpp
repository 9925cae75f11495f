/*
 * Gathers field overrides from nested blueprints and finds the one in force for a field.
 * Containers hold pointers to the entries, not copies, and keep one entry per component and field,
 * so the first match is the only one.
 */
#include "game/battle/ecs/overrides.h"

namespace Tovaru::Game::Blueprints {

void OverrideData::Unfit(const std::string& why) const {
  throw std::invalid_argument("The override of \"" + field + "\" of component " + id +
                              " does not fit: " + why);
}

void OverrideData::CheckRange(double number, const engine::FieldRules& rules) const {
  // Both bounds are themselves allowed.
  if (number < rules.min || number > rules.max) Unfit("it is out of the field's range");
}

OverridesContainer::OverridesContainer(const std::vector<OverrideData>& own) {
  for (const OverrideData& entry : own) {
    if (Find(entry.id, entry.field))
      throw std::invalid_argument("Two overrides replace \"" + entry.field + "\" of component " + entry.id);
    entries.push_back(&entry);
  }
}

void OverridesContainer::SetOverrides(const OverridesContainer& outer) {
  for (const OverrideData* entry : outer.entries) {
    auto same = [&](const OverrideData* each) {
      return each->id == entry->id && each->field == entry->field;
    };
    // An outer entry takes the place of the inner one: with speed 4 here and 6 outside, Find gives
    // 6. Entries without a counterpart are added for the levels below.
    auto at = std::find_if(entries.begin(), entries.end(), same);
    if (at == entries.end()) {
      entries.push_back(entry);
    } else {
      *at = entry;
    }
  }
}

const OverrideData* OverridesContainer::Find(std::string_view id, std::string_view field) const {
  if (field.empty()) return nullptr;
  for (const OverrideData* entry : entries) {
    if (entry->id == id && entry->field == field) return entry;
  }
  return nullptr;
}

}  // namespace Tovaru::Game::Blueprints
