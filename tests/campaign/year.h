#pragma once
#include <map>

#include "app/testing/played_game.h"
#include "clans/testing/clan_driver.h"

namespace app {

// One who comes for a few minutes a day, for as many days as he is told to, and says what he has missed: a
// season, a war, something to do or to win. His few battles stand for those of a long day, so his gold counts
// many times, and he reaches the end of everything soon.
class Year {
 public:
  struct Options {
    uint64_t seed = 1;
    int32_t days = 60;
    bool takesBreaks = false;  // of days and weeks, now and then
    std::string content;       // instead of the game's own
  };
  struct Gap {
    int32_t firstDay = 0, days = 0;
  };
  using Gaps = std::map<std::string, Gap>;  // by what was missing

  explicit Year(Options options);
  Gaps Play();

 private:
  void Visit();
  void Miss(bool isThere, const std::string& what);
  void LookForPasses();
  void LookAtQuests();
  void LookAtTheWar();
  void LookAtTheChat();
  void Fight();

  Options options;
  PlayedGame game;
  std::optional<Tovaru::Clans::ClanDriver> clans;
  int32_t day = 0;  // counted from his first
  int32_t daysWithoutMadness = 0;
  Gaps gaps;
};

}  // namespace app
