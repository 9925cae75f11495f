#include "tests/screens/sample.h"

namespace {

void OpenMine(app::PlayedGame& game) {
  game.driver->WaitFor("Home/Page/Mine");
  game.driver->Tap("Home/Page/Mine");
  game.driver->WaitFor("Mining");
  game.driver->Wait(1);
}

void OpenSkin(app::PlayedGame& game, const std::string& id) {
  OpenMine(game);
  game.driver->ScrollTo(id + "/Frame");
  game.driver->Tap(id + "/Frame");
  game.driver->WaitFor("SkinAlert");
}

}  // namespace

SCREEN(Home, "hub/home/page") { game.driver->WaitFor("Home/Page/Mine"); }
SCREEN(Mine, "hub/mine/page") { OpenMine(game); }
SCREEN(SkinForSale, "hub/skins/alert") { OpenSkin(game, "crystal"); }
SCREEN(SkinLocked, "hub/skins/alert") { OpenSkin(game, "ember"); }
