#pragma once
#include "engine/data/json.h"

namespace engine {

struct MergeRules {
  bool nullRemoves = false;  // in place of standing there itself
  // The lists that are merged too, each with the member by which its items are told apart.
  std::vector<std::pair<const char*, const char*>> lists;
};

// Lays one tree over another: objects are merged member by member, and of all else that of `over` counts.
// What both have a part in stands where `over` says it, and so do its faults.
Json Merge(Json base, const Json& over, const MergeRules& rules = {});

}  // namespace engine
