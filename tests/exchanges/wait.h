#pragma once

namespace app {

class Trader;

// Something that goes on while the player is away, until it is over.
struct Wait {
  const char* name;
  void (*begin)(Trader&);
  double (*secondsLeft)();
};
std::span<const Wait> AllWaits();

void ReachLastResearch(Trader&);  // it takes a day, so it does not end by itself

}  // namespace app
