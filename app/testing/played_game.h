#pragma once
#include "app/game.h"
#include "engine/data/files.h"
#include "engine/testing/driver.h"

namespace app {

// The whole game, started without a window and played from code:
//
//   PlayedGame game;
//   game.WaitForHome();
//   game.driver->Tap("Home/Page/Heroes");
//
class PlayedGame {
 public:
  struct Options {
    std::string data;     // of an earlier run; else the player is new
    std::string content;  // instead of the game's own
  };
  PlayedGame() : PlayedGame(Options()) {}
  explicit PlayedGame(const Options& wanted);

  void WaitForHome();  // its buttons can be tapped
  void Leave();        // as a player does, from the home page

  engine::TemporaryFolder folder;
  engine::Context context;
  std::optional<engine::Program> program;
  std::optional<engine::Driver> driver;
};

}  // namespace app
