// Badges as the player meets them.
#include <gtest/gtest.h>

#include "app/testing/played_game.h"
#include "clans/core/badges/clan_badges.h"
#include "clans/core/modules/module_roles.h"
#include "clans/screens_ui/badges/clan_badge_views.h"
#include "clans/screens_ui/badges/profile_badges.h"
#include "clans/testing/clan_driver.h"
#include "engine/data/preferences.h"
#include "engine/scene/templates.h"
#include "framework/backend/game_server/game_server_feature.h"
#include "framework/backend/sdk/pelx_feature.h"
#include "framework/core/tqgc.h"
#include "framework/ui/panels/core_screens.h"
#include "services/core/server.h"

namespace Tovaru::Clans::Badges {
namespace {

using namespace GameCore::Features::Screens;
using GameCore::TQGC;

struct PlayedBadgesTest : testing::Test {
  PlayedBadgesTest() { game.WaitForHome(); }
  static GameCore::Adapters::IGameAdapter& Game() { return *Core()->State().Game(); }
  // Joins id and level, so level 2 of player_life_time reads player_life_time2, and no badge, an
  // empty id with level 0, reads 0.
  static std::string Worn() { return Game().ActiveBadge().Id + std::to_string(Game().ActiveBadge().Level); }
  // Looks at direct children and leaves out inactive ones, so what a view keeps hidden does not
  // count.
  static size_t Shown(engine::Object& root) {
    return size_t(std::ranges::count_if(root.Children(), [](auto& child) { return child->IsActive(); }));
  }

  app::PlayedGame game{{.player = app::TestPlayer::Late}};
};

TEST_F(PlayedBadgesTest, HeBuysABadgeWearsItAndStillHasItAfterARestart) {
  engine::Driver& driver = *game.driver;
  CoreScreens()->OpenFragment(ClanFragmentKind::PlayerBadges);
  driver.Tap("BadgesRoot/BadgeElement[1]");
  // The first tap puts the badge on, and a second on the same one takes it off.
  EXPECT_EQ(Worn(), "player_life_time2");
  EXPECT_EQ(driver.FindAll("ActiveImage").size(), 1);
  driver.Tap("BadgesRoot/BadgeElement[1]");
  EXPECT_EQ(Worn(), "0");

  const int crystals = std::stoi(Game().CurrencyAmount());
  driver.Tap("BuyTab");
  driver.Tap("BadgesRoot/BadgeElement[0]/IconImage");  // its row only tells about it
  driver.WaitFor("Answers/Ok");
  driver.Wait(1);
  driver.Tap("Answers/Ok");
  driver.Wait(1);
  // Looking costs nothing: the balance may fall only through the buy button.
  EXPECT_EQ(std::stoi(Game().CurrencyAmount()), crystals);
  driver.Tap("BadgesRoot/BadgeElement[0]/BuyButton");
  driver.WaitFor("PlayerPlace/NamePlate/BadgeIconImage");
  driver.Wait(3);
  driver.Tap("ConfirmButton");
  driver.Wait(1);
  EXPECT_EQ(driver.FindAll("BuyButton").size(), 1);

  game.Restart();
  game.WaitForHome();
  // Level 1 of player_lucky is still worn after the restart, and its price of 150 was taken once.
  EXPECT_EQ(Worn(), "player_lucky1");
  EXPECT_EQ(std::stoi(Game().CurrencyAmount()), crystals - 150);
}

TEST_F(PlayedBadgesTest, ACodeGivesABadge) {
  The<PELX::PELXFeature>().RequestCode("four-leaves").Forget();
  game.driver->WaitForText("Four leaves for luck");
}

TEST_F(PlayedBadgesTest, AnotherBadgeIsChosenForNothingAndOthersSeeIt) {
  engine::Driver& driver = *game.driver;
  // Kept from before the editing, to show that the badge changes while the balance does not.
  const std::string crystals = Game().CurrencyAmount(), before = Worn();
  CoreScreens()->OpenFragment(PlayerFragmentKind::PlayerEdit);
  driver.Wait(0.5f);
  EXPECT_TRUE(driver.Sees("DisabledButton"));
  // The frame marks the current choice; the tap lands 104 units to its right, on a neighbour.
  driver.TapAt(driver.Center("Scroller/Frame") + engine::Vec2{104, 0});
  driver.Wait(0.5f);
  driver.Tap("SubmitButton");
  driver.WaitUntil([&] { return !driver.Find("EditProfile"); }, "the end of the editing");
  EXPECT_NE(Worn(), before);
  EXPECT_EQ(Game().CurrencyAmount(), crystals);
  // Asks the server for the player by id, as another player's game would, so a change made just
  // locally would not pass.
  const auto& server = The<GameServer::GameServerFeature>().Connection();
  EXPECT_EQ(ClanDriver(driver).Await(server.GetPlayerById(Game().PlayerId())).Result->ActiveBadge.Id,
            Game().ActiveBadge().Id);
}

TEST_F(PlayedBadgesTest, AnotherBadgeOrCrestShowsAtOnceWhereTheOldOneWas) {
  engine::Driver& driver = *game.driver;
  ClanDriver clans(driver);
  clans.Found();
  The<engine::Preferences>().SetInt("mention_showed", 1);
  clans.Await(Core()->SendMessage({.Message = "It is me"}));
  Core()->Show();
  driver.WaitFor("Bubble/Header/Badge");
  // An empty id with level 0 takes the badge off. No wait follows, so the message already on
  // screen must change at once.
  Core()->State().Modules().Find<IPlayerBadges>()->SetActiveBadge("", 0);
  EXPECT_FALSE(driver.Find("Bubble/Header/Badge"));

  CoreScreens()->OpenFragment(ClanFragmentKind::ClanInfo);
  driver.Wait(1);
  driver.Tap("InfoTab");
  driver.Wait(1);
  // Finds the view anew at each call, so it reads the crest shown at that moment, and tells it by
  // its sprite's name.
  const auto crest = [&driver] {
    return driver.Get("InfoBadgesController/ClanIconView").Get<engine::ui::Image>().GetSprite()->name;
  };
  const std::string before = crest();
  driver.Tap("InClanButtons/EditButton");
  driver.Wait(1);
  driver.Tap("IconEdit/NextButton");
  driver.Tap("SubmitButton");
  driver.Wait(2);
  EXPECT_NE(crest(), before);
}

TEST_F(PlayedBadgesTest, OnlyWhatHisClanGainsAfterHeHasSeenItIsAnnounced) {
  engine::Driver& driver = *game.driver;
  ClanDriver clans(driver);
  clans.Join();
  The<engine::Preferences>().SetInt("mention_showed", 1);
  Core()->Show();
  // Time for announcements to appear; what the clan had before he first saw it must bring none.
  driver.Wait(2);
  EXPECT_FALSE(driver.Find("BadgeImage"));
  // Written straight into the server's database, so the game knows nothing of the new level until
  // Validate is called. Clan 1 is the one that Join enters.
  The<services::Server>().Transact([](services::Database& db) {
    db.Run("UPDATE clan_badges SET level = 3 WHERE clan_id = 1 AND badge_id = 'clan_versus_wins'");
  });
  clans.Validate();
  driver.WaitForText("First place in 3 events");
}

TEST_F(PlayedBadgesTest, PagesOfClansAndPlayersShowEachReachedLevel) {
  engine::Driver& driver = *game.driver;
  ClanDriver(driver).Join();
  CoreScreens()->OpenFragment(ClanFragmentKind::PlayerBadges);
  driver.Wait(0.5f);
  engine::Object& page = driver.Get("Scroll/Pages");
  // The page's own content is switched off and the three views are built in its place by hand, so
  // the lookups by name below are meant for them.
  driver.Get("BadgesPage").SetActive(false);
  auto* storage = Core()->State().Modules().Find<ClanBadgesStorage>();
  auto& block = engine::Instantiate("clans/badges/profile_block", &page).Get<ProfileBadgesController>();
  auto& strip = engine::Instantiate("clans/badges/clan_strip", &page).Get<ClanInfoBadgesController>();
  auto& tab = engine::Instantiate("clans/badges/clan_tab", &page).Get<ClanBadgesController>();
  // Each view gets its services before its data, with a step in between. The block draws a
  // player's badges and is given no storage; the other two show the clan's and get it.
  block.Inject(*Core(), nullptr);
  strip.Inject(*Core(), storage);
  tab.Inject(*Core(), storage);
  driver.Step();

  strip.SetData(Core()->State().Clan());
  tab.SetData(Core()->State().Clan());
  EXPECT_EQ(Shown(driver.Get("ScrollObject/BadgesRoot")), 4);
  EXPECT_EQ(Shown(driver.Get("ClanBadges/BadgesRoot")), 1);
  EXPECT_EQ(Shown(driver.Get("ClanBadges/AlreadyHaveListRoot")), 4);

  // This cached player has no badges, so the title says so and at least six empty places are
  // shown. The local player's seven leave no empty place.
  block.SetData(*Core()->State().ProfileCache()->GetCachedPlayer("1001"));
  driver.Step();
  EXPECT_EQ(driver.Text("ProfileBadges/TitleText"), "NO BADGES YET");
  EXPECT_GE(driver.FindAll("Place").size(), 6);
  block.SetData(*Core()->State().ProfileCache()->LocalPlayer());
  driver.Wait(0.5f);
  EXPECT_EQ(driver.Text("ProfileBadges/TitleText"), "7 BADGES");
  EXPECT_TRUE(driver.FindAll("Place").empty());
}

}  // namespace
}  // namespace Tovaru::Clans::Badges
