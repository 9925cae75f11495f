/*
 * Registers samples of the clan war: its card among the clans, its map, its statistics and its
 * alerts. JoinTheWar brings the player into a war under way, and OpenMap adds the map, running or
 * ended. The alerts go through the alerts feature without being earned in play.
 */
#include "app/testing/versus_war.h"
#include "clans/events/versus/versus_alerts.h"
#include "framework/alerts/alerts_feature.h"
#include "tests/screens/clan_sample.h"

using engine::The;

namespace {

using namespace Tovaru::Clans;

// Some hours into a map, on which the player has won twice.
void JoinTheWar(app::PlayedGame& game) {
  game.WaitForHome();
  // A sample may be opened for a player who is in a clan already, so he joins only when he has
  // none.
  if (!Core()->State().IsUserInClan()) ClanDriver(*game.driver).Join();
  game.BeAway(9 * app::kHour);
  app::FightOnTheServer(game, 2, 4);
  app::FightOnTheServer(game, 7, 40);
  app::TheWar().MarkShowed();
}

void OpenMap(app::PlayedGame& game, bool hasEnded = false) {
  JoinTheWar(game);
  // The war ends before the map opens, so the map is shown as ended from the start. It then gets
  // four seconds instead of one.
  if (hasEnded) app::EndTheWar(game);
  VersusEvent::OpenMap();
  game.driver->Wait(hasEnded ? 4 : 1);
}

template <class Alert, class... Args>
void ShowVersusAlert(Args&&... args) {
  The<Tovaru::GameCore::Features::Alerts::AlertsFeature>().AddAlert<Alert>(args...);
}

}  // namespace

CLAN_SCREEN(VersusSection, "clans/landing/panel") {
  JoinTheWar(game);
  app::OpenClans(game, "");
  game.driver->WaitFor("Versus/Card/Running");
}

CLAN_SCREEN(VersusSectionEnded, "clans/landing/panel") {
  JoinTheWar(game);
  app::EndTheWar(game);
  app::OpenClans(game, "");
  game.driver->WaitFor("Versus/Card/Ended");
}

CLAN_SCREEN(VersusMap, "versus/map") { OpenMap(game); }
CLAN_SCREEN(VersusMapEnded, "versus/map") { OpenMap(game, true); }

CLAN_SCREEN(VersusPoint, "versus/map") {
  OpenMap(game);
  game.driver->Tap("Point5");
}

CLAN_SCREEN(VersusPointExpanded, "versus/map") {
  OpenMap(game);
  game.driver->Tap("Point7");
  game.driver->Tap("Expand");
}

CLAN_SCREEN(VersusStatistics, "versus/statistics") {
  OpenMap(game);
  game.driver->Tap("VersusMap/Container/Header/Bar/Tool");
}

CLAN_SCREEN(VersusResults, "versus/statistics") {
  OpenMap(game, true);
  // The prize is tapped on the map of an ended war and leads to the same statistics screen as the
  // tool in the header.
  game.driver->Tap("Container/Prize");
}

CLAN_SCREEN(VersusTutorial, "versus/alerts/tutorial") {
  game.WaitForHome();
  ShowVersusAlert<VersusEventTutorialAlert>();
}

CLAN_SCREEN(VersusEnergy, "versus/alerts/energy") {
  JoinTheWar(game);
  // The energy is refilled once and then spent down to 0. The loop relies on each fight costing
  // some, or it would not end.
  ClanDriver(*game.driver).Await(app::TheWar().Refills().BuyFullEnergy(0));
  while (app::TheWar().Energy().CurrentEnergy > 0) app::FightOnTheServer(game, 1, 0, false);
  ShowVersusAlert<VersusEventEnergyPurchaseAlert>();
}

CLAN_SCREEN(VersusChests, "versus/alerts/chests") {
  game.WaitForHome();
  ShowVersusAlert<VersusEventChestsAlert>();
}

CLAN_SCREEN(VersusChest, "versus/alerts/chest") {
  game.WaitForHome();
  // The chest is dereferenced at once, so the war's module has to have one at place 1.
  ShowVersusAlert<VersusEventChestAlert>(*app::TheWar().GameModule()->GetChestByPlace(1));
}

CLAN_SCREEN(VersusChestInfo, "versus/alerts/chest_info") {
  game.WaitForHome();
  ShowVersusAlert<VersusEventChestInfoAlert>(*app::TheWar().GameModule()->GetChestByPlace(2));
}
