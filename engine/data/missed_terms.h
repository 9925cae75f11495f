#pragma once
#include <set>

namespace engine {

// The keys that were translated in vain. They are noted from the moment somebody asks for The<MissedTerms>().
struct MissedTerms {
  std::set<std::string> keys;
};

}  // namespace engine
