/*
 * Shows where a player lands in the clans, depending on how he stands with one, and the pages for
 * profiles, invites and help. OpenClans does the common part: it joins a clan if asked to, skips
 * the introduction and returns the fragments that open the other pages. Samples that need a past,
 * such as a kick, make it with ClanDriver first and await the requests, so that the landing opens
 * on the outcome.
 */
#include "clans/core/modules/warehouse.h"
#include "tests/screens/clan_sample.h"

using namespace Tovaru::Clans;
using app::OpenClans;

CLAN_SCREEN(NoClan, "clans/landing/panel") { OpenClans(game, ""); }
CLAN_SCREEN(Applied, "clans/landing/panel") { OpenClans(game, SeededClan::Closed); }
CLAN_SCREEN(Kicked, "clans/landing/panel") {
  game.WaitForHome();
  ClanDriver clans(*game.driver);
  clans.Join(SeededClan::Open);
  clans.Await(clans.As("1001").KickFromClan(Core()->State().User()->Id, "1001", SeededClan::Open));
  // The empty id matters here: the default one would make the player join the open clan again.
  OpenClans(game, "");
}
CLAN_SCREEN(Disbanded, "clans/landing/panel") {
  game.WaitForHome();
  ClanDriver clans(*game.driver);
  clans.Found();
  clans.Await(Core()->DeleteClan());
  OpenClans(game, "");
}

CLAN_SCREEN(Comrade, "clans/profile/profile") {
  OpenClans(game).ShowFragment(Screens::ShowClanPlayer{"1002", nullptr, nullptr, Core()->State().Clan()});
}
CLAN_SCREEN(OwnProfile, "clans/profile/profile") {
  OpenClans(game);
  game.driver->Tap("Plate/Avatar");
}

CLAN_SCREEN(Invites, "clans/sharing/invites") { OpenClans(game).ShowFragment(ClanFragmentKind::Invites); }
CLAN_SCREEN(Support, "clans/sharing/support") { OpenClans(game).ShowFragment(ClanFragmentKind::Support); }
CLAN_SCREEN(OtherGames, "clans/sharing/games") { OpenClans(game).ShowFragment(ClanFragmentKind::Games); }
CLAN_SCREEN(AskForHelp, "clans/sharing/request") {
  OpenClans(game).ShowFragment(ClanFragmentKind::ResourceRequest);
}
CLAN_SCREEN(Gifts, "clans/sharing/take") {
  FragmentsSystem& fragments = OpenClans(game);
  ClanDriver clans(*game.driver);
  Warehouse& warehouse = *Core()->State().Warehouse();
  // Throws if the warehouse has nothing to ask for.
  const auto resource = warehouse.GenerateAvailableResourcesList().at(0);
  clans.Await(warehouse.RequestResource(resource, warehouse.GetRequestingAmountOfResources(resource)));
  // The hour away leaves time for the request to be answered. Validation then fetches the outcome
  // before the page opens.
  game.BeAway(app::kHour);
  clans.Await(warehouse.ValidateWithServer());
  fragments.ShowFragment(ClanFragmentKind::ResourceTake);
}
