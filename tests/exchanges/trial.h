#pragma once
#include "tests/exchanges/attempts.h"
#include "tests/exchanges/elsewhere.h"
#include "tests/exchanges/trouble.h"
#include "tests/exchanges/wait.h"

namespace app {

struct Plan {
  std::vector<const Exchange*> exchanges;
  std::set<Trouble> troubles;
  std::vector<const Wait*> waits;
  std::vector<Way> ways{Way::Straight};
  bool isWhole = false;  // whatever is tried meets each way: else the ways take turns
  int32_t jobs = 1;
  std::string folder;   // for pictures
  std::string picture;  // only from this one, of an earlier time
};

// Does each exchange in each of these troubles. From every picture that is taken of the device meanwhile the
// game goes on, and in the end both sides of the exchange have to agree. After the same with hours that pass,
// each wait has to be shorter by these. Tells of all that went wrong, and leaves its pictures in the folder.
Verdict TryAll(const Plan& plan);

}  // namespace app
