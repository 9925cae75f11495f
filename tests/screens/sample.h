#pragma once
#include "app/testing/played_game.h"

namespace app {

// Opens one screen the way the game does. Each area has its samples in a file of its own in this folder:
//
//   SCREEN(Heroes, "progression/heroes/page") { game.driver->Tap("HeroesTab"); }
//   SCREEN(CardLevelUp, "progression/cards/detail", .players = {TestPlayer::Late}) { ... }
//
// It begins when the start's loading screen has gone, once for each player and language. What it leaves open
// is looked at in three sizes of the window. A screen with several faces has a sample for each. The restless
// player of tests/soak opens them too, after weeks of play: throw where there is nothing to open.
struct Sample {
  std::string screen;  // its template
  std::vector<TestPlayer> players{TestPlayer::PastTutorial, TestPlayer::Late};
  std::function<void()> beforeStart;  // for what this game has switched off: app/testing/other_games.h
  bool isLandscape = false;           // it is made for a wide window, and only looked at in one
  void (*open)(PlayedGame&) = nullptr;
};

#define SCREEN(Name, ...)                                                             \
  static void Open##Name(app::PlayedGame& game);                                      \
  [[maybe_unused]] static const bool kHas##Name =                                     \
      app::AddSample(#Name, __FILE__, __LINE__, {.screen = __VA_ARGS__}, Open##Name); \
  static void Open##Name([[maybe_unused]] app::PlayedGame& game)

bool AddSample(const char* name, const char* file, int line, Sample sample, void (*open)(PlayedGame&));
const std::map<std::string, Sample>& AllSamples();  // by "area.Name", as their tests are called

}  // namespace app
