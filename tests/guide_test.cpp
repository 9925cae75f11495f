/*
 * Checks the guide's worked example both ways: the locations page opens and closes in a played
 * game, and README.md holds the text of the example's two files.
 */
#include <gmock/gmock.h>

#include "app/testing/played_game.h"
#include "engine/data/content.h"
#include "foundation/base/di.h"
#include "framework/router/router.h"

using engine::The;

namespace app {
namespace {

TEST(Guide, ItsPageOpensAndCloses) {
  PlayedGame game;
  game.WaitForHome();
  The<Tovaru::Managers::Router::IRouter>().GoTo("locations");
  game.driver->WaitForText("Green Valley");
  game.driver->Tap("Locations/Header/Bar/Back");
  game.driver->Step();
  EXPECT_EQ(game.driver->Find("Locations"), nullptr);
}

TEST(Guide, QuotesThatPageAsItIs) {
  engine::Context context;
  const engine::Content& content = engine::The<engine::Content>();
  const std::string guide = content.Read("README.md");
  // An edit to either file, even of white space, must be copied into README.md.
  for (const char* file : {"templates/examples/locations.json", "../game/ui/hub/example/locations_page.h"}) {
    EXPECT_NE(guide.find(content.Read(file)), std::string::npos) << file;
  }
}

}  // namespace
}  // namespace app
