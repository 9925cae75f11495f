#include "game/ui/hub/declare.h"

#include "game/ui/hub/chests/declare.h"
#include "game/ui/hub/example/declare.h"
#include "game/ui/hub/home/declare.h"
#include "game/ui/hub/mine/declare.h"
#include "game/ui/hub/skins/declare.h"

namespace Tovaru::Game {

void DeclareHub() {
  DeclareChestScreens();
  DeclareExample();
  DeclareHome();
  DeclareMine();
  DeclareSkinViews();
}

}  // namespace Tovaru::Game
