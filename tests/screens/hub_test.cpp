/*
 * Shows the home page, the mine and the alerts of its skins. Both EnterMine and InspectSkin wait
 * for a thing by name before they go on, so a sample can start while the game is still loading.
 */
#include "app/testing/running_offers.h"
#include "game/meta/gold_bonus/gold_bonus_manager.h"
#include "game/meta/speed/battle_speed_info.h"
#include "tests/screens/sample.h"

using engine::The;

namespace {

void EnterMine(app::PlayedGame& game) {
  game.driver->WaitFor("Home/Page/Mine");
  game.driver->Tap("Home/Page/Mine");
  game.driver->WaitFor("Mining");
  game.driver->Wait(1);
}

void InspectSkin(app::PlayedGame& game, const std::string& id) {
  EnterMine(game);
  // The skin may lie outside the visible part of the list, where a tap would miss it.
  game.driver->ScrollTo(id + "/Frame");
  game.driver->Tap(id + "/Frame");
  game.driver->WaitFor("SkinAlert");
}

}  // namespace

SCREEN(Home, "hub/home/page") { game.driver->WaitFor("Home/Page/Mine"); }
SCREEN(HomeWithEverything, "hub/home/page") {
  The<Tovaru::Game::GoldBonusState>().time = 3 * app::kDay;
  The<Tovaru::Game::BattleSpeedInfo>().AddTimeValue(45 * app::kMinute);
  Tovaru::Game::RunOffers({"starter", "wizard", "treasure"});
  game.driver->Wait(1.5f);
  const engine::Object& page = game.driver->Get("Home/Page");
  // These parts are switched on by hand, whatever the player has unlocked, and after the wait, so
  // that the page has already set itself up.
  for (const char* path : {"Debug", "HardMode", "HellMode", "Location/HardInfo"})
    page.Child(path)->SetActive(true);
}
SCREEN(Mine, "hub/mine/page") { EnterMine(game); }
SCREEN(SkinForSale, "hub/skins/alert") { InspectSkin(game, "crystal"); }
SCREEN(SkinOfThePass, "hub/skins/alert") { InspectSkin(game, "marble"); }
SCREEN(SkinLocked, "hub/skins/alert") { InspectSkin(game, "ember"); }
