/*
 * Shows the heroes' page, the alert about a single hero and the quests. Some samples tap their way
 * there as a player would, others go by the router, which needs no button on screen. Heroes and
 * upgrades are given before the screen opens, so that it already counts them.
 */
#include "framework/router/router.h"
#include "game/api/hero_stat_alert_data.h"
#include "game/api/routes.h"
#include "game/meta/rewards/rewards_manager.h"
#include "game/meta/upgrades/meta_upgrade_manager.h"
#include "tests/screens/sample.h"

namespace {

using namespace Tovaru;
using namespace Tovaru::Game;
using namespace Tovaru::Managers::Router;
using app::TestPlayer;

// Goes through the rewards manager, as a reward in the game would, so the hero is lent and not
// owned.
void LendThePaladin() {
  The<RewardsManager>().TakeReward(
      TemporaryHeroReward("paladin", 1, 7200, TypeOfCrystalsCoefficient::TemporaryHero, 0));
}

// The key is taken by value so that it can be moved into the alert's data.
void ShowHero(std::string key) {
  The<IRouter>().GoTo(RoutKeys::Alerts::heroStatAlert, {}, false,
                      {RoutArgKeys::Alerts::HeroStatAlert::heroStatData({std::move(key)})});
}

void OpenQuests(app::PlayedGame& game) {
  // Gives the quests some progress: of the 11 upgrades, 6 go to damage and 5 to health.
  for (int i = 0; i < 11; ++i) The<MetaUpgradeManager>().GiveUpgrades(i % 2 ? "health" : "damage", 1);
  game.driver->Tap("QuestButton");
}

}  // namespace

SCREEN(Heroes, "progression/heroes/page") { The<IRouter>().GoTo(RoutKeys::Hub::hubHeroesPage); }

SCREEN(SelectedHero, "progression/heroes/page", .players = {TestPlayer::Late}) {
  LendThePaladin();
  game.driver->Tap("HeroesTab");
  // The slot is chosen first, and the hero selected next goes into it.
  game.driver->Tap("Slot[1]/SlotButton");
  game.driver->Tap("archer/Select");
}

SCREEN(HeroesInfo, "progression/heroes/info", .players = {TestPlayer::Late}) {
  game.driver->Tap("HeroesTab");
  game.driver->Tap("InfoButton");
}

SCREEN(HeroAlert, "progression/hero_alert/alert") { ShowHero("archer"); }
SCREEN(HeroShortOfCards, "progression/hero_alert/alert", .players = {TestPlayer::Late}) {
  ShowHero("healer");
}

SCREEN(LentHero, "progression/hero_alert/alert", .players = {TestPlayer::Late}) {
  LendThePaladin();
  ShowHero("paladin");
}

SCREEN(DailyQuests, "progression/quests/screen", .players = {TestPlayer::Late}) { OpenQuests(game); }

SCREEN(Achievements, "progression/quests/screen", .players = {TestPlayer::Late}) {
  OpenQuests(game);
  game.driver->Tap("OneTime");
}

SCREEN(NoQuests, "progression/quests/screen", .players = {TestPlayer::Fresh}) {
  // No upgrades are given here, unlike in OpenQuests, so nothing has been earned.
  The<IRouter>().GoTo(RoutKeys::Hub::quests);
}
