#include "tests/screens/sample.h"

namespace {

void EnterMine(app::PlayedGame& game) {
  game.driver->WaitFor("Home/Page/Mine");
  game.driver->Tap("Home/Page/Mine");
  game.driver->WaitFor("Mining");
  game.driver->Wait(1);
}

void InspectSkin(app::PlayedGame& game, const std::string& id) {
  EnterMine(game);
  game.driver->ScrollTo(id + "/Frame");
  game.driver->Tap(id + "/Frame");
  game.driver->WaitFor("SkinAlert");
}

}  // namespace

SCREEN(Home, "hub/home/page") { game.driver->WaitFor("Home/Page/Mine"); }
SCREEN(Mine, "hub/mine/page") { EnterMine(game); }
SCREEN(SkinForSale, "hub/skins/alert") { InspectSkin(game, "crystal"); }
SCREEN(SkinLocked, "hub/skins/alert") { InspectSkin(game, "ember"); }
