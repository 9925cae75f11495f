#pragma once
#include "tests/exchanges/trouble.h"

namespace app {

// Does each exchange in each of these troubles. From every picture that is taken of the device meanwhile the
// game goes on, and in the end both sides of the exchange have to agree. Tells of those that do not, and
// leaves their pictures in the folder. Returns how many they were, of all that were tried.
struct Verdict {
  int32_t tried = 0, failed = 0;
};
Verdict TryExchanges(const std::vector<const Exchange*>& exchanges, const std::set<Trouble>& troubles,
                     int32_t jobs, const std::string& folder);

}  // namespace app
