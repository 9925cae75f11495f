/*
 * Lays one JSON tree over another by recursion through the objects, and merges the lists named in
 * the rules item by item.
 */
#include "engine/data/merge.h"

namespace engine {

namespace {

Json MergeLists(Json base, const Json& over, const char* key, const MergeRules& rules) {
  for (const Json& item : over.AsList()) {
    // An item without the key runs on to i == Size(), where FindAt has nothing to give, and so it
    // is added, as is one that matches no item.
    size_t i = 0;
    while (i < base.Size() && (item[key].IsAbsent() || !(base[i][key] == item[key]))) ++i;
    if (Json* same = base.FindAt(i)) {
      *same = Merge(std::move(*same), item, rules);
    } else {
      base.Add(item);
    }
  }
  return base;
}

}  // namespace

Json Merge(Json base, const Json& over, const MergeRules& rules) {
  if (!base.IsObject() || !over.IsObject()) return over;
  for (const auto& [name, value] : over.AsObject()) {
    if (value.IsNull() && rules.nullRemoves) {
      base.Remove(name);
      continue;
    }
    // A new name starts as null here, so Merge returns `value` whole.
    Json& place = base.At(name);
    const auto list = std::ranges::find(rules.lists, name, [](const auto& each) { return each.first; });
    place = list == rules.lists.end() ? Merge(std::move(place), value, rules)
                                      : MergeLists(std::move(place), value, list->second, rules);
  }
  base.StandWhere(over);
  return base;
}

}  // namespace engine
