#pragma once
#include <map>
#include <string>
#include <vector>

namespace app {

// How long units get nowhere while battles go on, each at its worst in seconds of the battle, and where.
struct Delay {
  double seconds = 0;
  std::string where;

  void Note(double passed, const std::string& place) {
    if (passed > seconds) *this = {passed, place};
  }
};
struct Delays {
  Delay unanswered;      // enemies attack, and none of them is hurt
  Delay guardOnTheSpot;  // a hero or squire runs, and stays where he is
  Delay enemyOnTheSpot;
  Delay lastOnes;  // from a wave's last spawn to its end, in won battles
  int32_t battles = 0, victories = 0;
  std::map<std::string, std::string> breaches;  // of what must hold in every frame, each with its first place

  void Add(const Delays& other);
};

// Battles of all modes with castles from far too weak to far too strong, on slow and quick machines. Only
// those that have `part` in their names, like "story 3". The content may be empty: the game's own.
Delays WatchFights(const std::string& content, const std::string& part, bool tellsBattles);

}  // namespace app
