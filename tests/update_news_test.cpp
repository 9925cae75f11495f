/*
 * Starts the game under a raised version number and checks that the news come with a gift that is
 * paid once, and that the terms the news name have texts.
 */
#include <gtest/gtest.h>

#include "app/testing/played_game.h"
#include "engine/data/content.h"
#include "engine/data/translations.h"
#include "engine/platform/device.h"
#include "foundation/base/di.h"
#include "game/meta/currencies/meta_currency_manager.h"

using engine::The;

namespace app {
namespace {

using namespace Tovaru::Game;

TEST(UpdateNews, ANewVersionTellsItsNewsAndGivesItsGiftOnce) {
  // The version is raised before the start, since the game looks for news while it comes up.
  PlayedGame game({.player = TestPlayer::PastTutorial,
                   .beforeStart = [] { The<engine::Application>().version = "9.0.0"; }});
  game.driver->WaitForText("TAKE");
  game.Restart();  // who closes the game without taking the gift is offered it again
  game.driver->WaitForText("TAKE");
  auto crystals = [] { return The<MetaCurrencyManager>().GetCurrency(CurrencyType::Hard); };
  const double before = crystals();
  game.driver->Wait(1);
  game.driver->Key("Escape");  // would lose the gift
  game.driver->TapText("TAKE");
  EXPECT_EQ(crystals(), before + 20);
  game.driver->Tap("Alert/Panel/Close");
  game.WaitForHome();

  game.Restart();
  game.WaitForHome();
  game.driver->Wait(1);
  // With the gift taken, a further start shows no news and pays nothing more.
  EXPECT_FALSE(game.driver->SeesText("WHAT'S NEW"));
  EXPECT_EQ(crystals(), before + 20);
}

TEST(UpdateNews, ItsLinesHaveTexts) {
  PlayedGame game;
  const engine::Json news = The<engine::Content>().ReadJson("config/remote/app_update_defaults.json");
  std::vector<engine::Json> keys = news["changes_loc_keys_list"].AsList();
  // Header and description are named outside the list of changes, so they are added before the
  // check.
  keys.insert(keys.end(), {news["header_localization_key"], news["description_localization_key"]});
  game.WaitForHome();
  for (const engine::Json& key : keys) EXPECT_TRUE(The<engine::Translations>().Has(key.Text())) << key.Text();
}

}  // namespace
}  // namespace app
