#pragma once
#include <string>
#include <vector>

namespace app {

// What one property, hero or laboratory is good for. A middling castle holds out against a siege that grows
// until it falls, once without that thing and once with it at its best. A property is tried
// with the groups that are open by the time its own is, and with the rest of its own at their best.
struct Trial {
  std::string name;
  // With it against without: how strong the siege gets before the castle is hurt and before it falls, and
  // what the battle brings a second.
  double calm = 0, strength = 0, gold = 0, iron = 0;
  bool winsAlone = false;  // on a new castle, in the last location

  bool IsUseless() const;
};

// Of all that have `part` in their names. The content may be empty: the game's own.
std::vector<Trial> RunTrials(const std::string& content, const std::string& part);

// The same castle in the same siege at several frame rates and speeds.
struct RateTrial {
  int32_t framesASecond = 60, speed = 1;
  double shots = 0;     // of the castle, in a second of the battle
  double strength = 0;  // of the siege when the castle falls
};
std::vector<RateTrial> CompareRates(
    const std::string& content);  // the first one is what a quick machine shows

}  // namespace app
