/*
 * Shows the clan tops, a clan's page, its applicants and the editor. Most of it depends on how the
 * player stands: an empty id for OpenClans keeps him out of a clan, the default makes him a
 * member, and LeadClanWithApplicants makes him a founder with people at the door. The pages then
 * open as fragments, usually with a second for their contents to arrive.
 */
#include "tests/screens/clan_sample.h"

using namespace Tovaru::Clans;
using app::OpenClans;

namespace {

// The clan object holds nothing but its id, so the page has to get the rest itself. The wait is
// for that.
void OpenClanPage(app::PlayedGame& game, const std::string& id) {
  OpenClans(game, "").ShowFragment(ShowClanInfo{std::make_shared<Clan>(id)});
  game.driver->Wait(1);
}

// The clan has to be founded before anybody can be added to it. The emoji in the names also show
// that these are drawn in titles and rows.
FragmentsSystem& LeadClanWithApplicants(app::PlayedGame& game) {
  game.WaitForHome();
  ClanDriver clans(*game.driver);
  clans.Found("Stone Wardens \U0001F3F0", false);
  clans.AddMember("Pippa \U0001F525", 120);
  clans.AddMember("Bjarni the Bold", 45);
  return OpenClans(game, "");
}

}  // namespace

CLAN_SCREEN(Recommended, "clans/tops/tops") {
  OpenClans(game, "").ShowFragment(ShowClanTop{.type = TopType::Recommendations});
  game.driver->Wait(1);
}
CLAN_SCREEN(WorldTop, "clans/tops/tops") {
  OpenClans(game, "12").ShowFragment(ShowClanTop{.type = TopType::Recommendations});
  game.driver->Wait(1);
  // Goes to the world top through the selector, while PlayersTop asks for it directly.
  game.driver->Tap("TopTypeSelector");
  game.driver->Tap("Item 1");
  game.driver->Wait(1);
}
CLAN_SCREEN(PlayersTop, "clans/tops/tops") {
  OpenClans(game).ShowFragment(ShowClanTop{.target = TopTargetType::Players, .type = TopType::World});
  game.driver->Wait(1);
}
CLAN_SCREEN(FruitlessSearch, "clans/tops/tops") {
  OpenClans(game, "").ShowFragment(ShowClanTop{.type = TopType::Recommendations});
  game.driver->Wait(1);
  game.driver->Tap("Bar/Tool");
  // Holds as long as no clan matches this word.
  game.driver->Type("Dragons");
  game.driver->Key("Return");
  game.driver->Wait(1);
}

CLAN_SCREEN(OpenClan, "clans/page/page") { OpenClanPage(game, SeededClan::Open); }
CLAN_SCREEN(DemandingClan, "clans/page/page") { OpenClanPage(game, SeededClan::Demanding); }
CLAN_SCREEN(OwnMembers, "clans/page/page") {
  OpenClans(game).ShowFragment(ClanFragmentKind::ClanInfo);
  game.driver->Wait(1);
}
CLAN_SCREEN(OwnClanBadges, "clans/page/page") {
  OpenClans(game).ShowFragment(ShowClanInfo{Core()->State().Clan(), InfoType::Badges});
  game.driver->Wait(1);
}
CLAN_SCREEN(Applicants, "clans/page/page") {
  LeadClanWithApplicants(game).ShowFragment(ClanFragmentKind::ClanInfo);
  game.driver->Wait(1);
  game.driver->Tap("RequestsTab");
  // One of the two applicants is accepted and the other remains, so the picture has both outcomes.
  game.driver->Tap("Applicant[0]/ButtonsGroup/AcceptButton");
  game.driver->Wait(3);
}
CLAN_SCREEN(ApplicantsAlone, "clans/page/requests_screen") {
  LeadClanWithApplicants(game).ShowFragment(ClanFragmentKind::ClanJoinRequests);
}

CLAN_SCREEN(NewClan, "clans/editor/editor") { OpenClans(game, "").ShowFragment(ClanFragmentKind::ClanEdit); }
CLAN_SCREEN(EditClan, "clans/editor/editor") {
  // The same editor as for NewClan, but opened by the founder of an existing clan.
  LeadClanWithApplicants(game).ShowFragment(ClanFragmentKind::ClanEdit);
}
