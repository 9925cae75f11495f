#pragma once
#include "clans/testing/clan_driver.h"
#include "clans/widgets/clan_screens.h"
#include "engine/data/preferences.h"
#include "tests/screens/sample.h"

// The clans look the same whatever the player has reached, so one player is enough.
#define CLAN_SCREEN(Name, screen) SCREEN(Name, screen, .players = {app::TestPlayer::Late})

namespace app {

// Opens the clans, without what they say to a newcomer. An empty id leaves him where he stands.
inline Tovaru::Clans::FragmentsSystem& OpenClans(
    PlayedGame& game, const std::string& clanToJoin = Tovaru::Clans::SeededClan::Open) {
  using namespace Tovaru::Clans;
  game.WaitForHome();
  if (!clanToJoin.empty() && !Core()->State().IsUserInClan()) ClanDriver(*game.driver).Join(clanToJoin);
  engine::The<engine::Preferences>().SetInt("mention_showed", 1);
  Core()->IntroduceClans();
  Core()->Show();
  game.driver->Wait(0.5f);
  return *game.driver->Get("ContentRoot/Page").FindAbove<ClanPanel>()->Fragments();
}

}  // namespace app
