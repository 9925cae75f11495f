// The banners of the maker's other games, which this game has switched off.
#include <gmock/gmock.h>

#include "app/testing/other_games.h"
#include "app/testing/played_game.h"
#include "engine/data/preferences.h"
#include "engine/net/answers.h"
#include "framework/core/tqgc.h"
#include "framework/meta_ui/games/games_feature.h"
#include "framework/ui/panels/core_screens.h"
#include "services/core/server.h"

namespace Tovaru::GameCore::Features::TQGames {
namespace {

using engine::Answers;
using engine::Pixels;

struct OtherGamesTest : testing::Test {
  OtherGamesTest() { game.WaitForHome(); }
  static TQGamesFeature& Games() { return The<TQGamesFeature>(); }
  void LoadList() {
    // Subscribing is what starts the loading, so the callback may be empty. The subscription is
    // held until the list is there or no try is left.
    const engine::Subscription waiting = Games().OnBannersLoaded([] {});
    game.driver->WaitUntil([] { return Games().DataLoaded() || !Games().TryCountLeft(); }, "the list");
  }
  engine::Asset<engine::Sprite> LoadIcon() {
    const auto loading = Games().LoadBanner(0);
    game.driver->WaitUntil([&] { return loading.IsDone(); }, "the icon");
    return loading.Result();
  }
  // An earlier replacement is dropped first, so different icons can be served one after another.
  static void ServeIcon(std::string bytes) {
    The<Answers>().Restore("gem_tumble.png");
    The<Answers>().Replace("gem_tumble.png", Answers::Text(std::move(bytes)));
  }

  app::PlayedGame game{
      {.player = app::TestPlayer::PastTutorial, .beforeStart = [] { app::SwitchOn("tq_games"); }}};
};

TEST_F(OtherGamesTest, TheSettingsShowThemAndTheirIconsOutlastAChangeOfScale) {
  Screens::CoreScreens()->OpenSettings();
  game.driver->Wait(1);
  game.driver->ScrollTo("Games/Strip");
  for (const char* name : {"GEM TUMBLE", "ACORN VALLEY", "MOON SAILORS"}) game.driver->WaitForText(name);
  const auto icon = LoadIcon();
  const uint32_t middle = icon->region.texture->GetPixels().At(80, 80);
  // Keeps two blank pixels from passing as equal further down.
  EXPECT_NE(middle, 0u);
  The<engine::Sprites>().SetScale(1.5f);
  // The new scale may move the icon within its texture, so the point is counted from the region's
  // corner.
  EXPECT_EQ(icon->region.texture->GetPixels().At(icon->region.x + 80, icon->region.y + 80), middle);
}

TEST_F(OtherGamesTest, AListThatDoesNotComeIsAskedThreeTimes) {
  // Shared and atomic, as the handler keeps its own copy of the pointer and may answer on another
  // thread.
  const auto asked = std::make_shared<std::atomic<int>>();
  The<services::Server>().Add("/games/banners",
                              [=](auto&) { return ++*asked, services::Answer::Bytes("<html>"); });
  LoadList();
  game.driver->Wait(1);
  EXPECT_EQ(*asked, 3);
  EXPECT_EQ(Games().BannersCount(), 0);
  // A new listener after the failure brings one more request, 4 in all, not another three.
  const engine::Subscription later = Games().OnBannersLoaded([] {});
  game.driver->Wait(1);
  EXPECT_EQ(*asked, 4);
}

TEST_F(OtherGamesTest, OnlyASoundIconIsKeptAndOnlyForAWeek) {
  LoadList();
  // Plain text, a picture 2049 pixels wide and a PNG cut after 40 bytes are each refused, and
  // nothing of them may reach the folder.
  for (const std::string& bytes :
       {std::string("no picture"), Pixels(2049, 1).ToPng(), Pixels(9, 9).ToPng().substr(0, 40)}) {
    ServeIcon(bytes);
    EXPECT_FALSE(LoadIcon());
  }
  EXPECT_THAT(engine::ListFiles(The<engine::DataFolder>().Path("TQGamesIcons")), testing::IsEmpty());
  ServeIcon(Pixels(4, 4).ToPng());
  EXPECT_EQ(LoadIcon()->size.x, 4);
  // The days add up: after 2 the kept icon, 4 wide, is still used; after 8 the week is over and
  // the server's own, 160 wide, comes instead.
  for (const auto& [days, width] : {std::pair(2, 4), {6, 160}}) {
    game.Restart(days * app::kDay);
    game.WaitForHome();
    LoadList();
    EXPECT_EQ(LoadIcon()->size.x, width) << days;
  }
}

TEST_F(OtherGamesTest, SeenMarksStayApartFromTheGamesOwnPreferences) {
  // The first banner names itself by a key that the game's own preferences use, and the others
  // have no name at all. Marking item 1 must therefore not make item 2 look seen.
  The<Answers>().Replace("games/banners",
                         Answers::Text(R"({"response": {"banners": [{"url_shema": "plrId"}, {}, {}]}})"));
  const std::string own = The<engine::Preferences>().GetText("plrId");
  LoadList();
  for (const int32_t index : {0, 1}) Games().Item(index).SetOld(true);
  for (const int32_t index : {0, 2}) Games().Item(index).Validate();
  EXPECT_TRUE(Games().Item(0).IsOld());
  EXPECT_FALSE(Games().Item(2).IsOld());
  EXPECT_EQ(The<engine::Preferences>().GetText("plrId"), own);
}

}  // namespace
}  // namespace Tovaru::GameCore::Features::TQGames
