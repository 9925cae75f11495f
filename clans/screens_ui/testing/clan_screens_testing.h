#pragma once
#include "clans/screens_ui/declare.h"
#include "clans/testing/clan_testing.h"
#include "clans/widgets/clan_screens.h"
#include "engine/data/preferences.h"
#include "framework/backend/profile_ui/player_screens.h"

namespace Tovaru::Clans {

// The clans' screens on the real core and servers, without the game and its section:
//
//   Begin();
//   clans.Join(SeededClan::Open);
//   Open(ClanFragmentKind::Invites);
//   driver.Tap("Link/Action");
class ClanScreensTest : public ClanCoreTest {
 protected:
  ClanScreensTest() {
    GameServer::DeclarePlayers();
    DeclareClanScreens();
    config.configuration.landingGameSection.clear();
    engine::The<engine::Preferences>().SetInt("mention_showed", 1);
    saved = engine::Json::Object({{"clnsIntrdcd", true}});
  }

  void Open() {
    core->Show();
    driver.Wait(1);
  }
  template <class KindOrRequest>
  void Open(const KindOrRequest& what) {
    if (!core->IsClansShowed()) Open();
    Panel().Fragments()->ShowFragment(what);
    driver.Wait(1);
  }
  ClanPanel& Panel() const { return *canvas->FindBelow<ClanPanel>(); }
};

}  // namespace Tovaru::Clans
