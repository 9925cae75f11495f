#pragma once
#include "app/testing/played_game.h"

namespace bench {

// The data folder of a player at the end of the game: he stands before the last location, with every group of
// properties, every hero, slot and card, and all of them high. It is played in a process of its own, so that
// this one is still cold and small afterwards; make it before any game is started.
class Veteran {
 public:
  Veteran();
  void CopyTo(const engine::TemporaryFolder& data) const;

 private:
  engine::TemporaryFolder folder;
};

// Closes alerts and panels, gives up a battle, and goes to the home page.
void GoHome(app::PlayedGame& game);

// At double speed, with all that the battle sells raised.
void StartLastLocation(app::PlayedGame& game);

}  // namespace bench
