// What a player without a graphics card sees has to be what painting each frame whole gives.
#include <gtest/gtest.h>

#include "app/testing/played_game.h"
#include "engine/data/translations.h"
#include "engine/render/painter.h"
#include "engine/render/window.h"
#include "game/meta/skins/unit_skin_manager.h"

namespace app {
namespace {

using namespace Tovaru;

// The picture in `shown` lives through the whole test and gets just the last frame after every
// step, so a part left unpainted in one frame would still differ in the comparisons that follow.
TEST(PaintedGame, KeepsWhatAnotherFrameWouldPaintAsItIs) {
  PlayedGame game({.player = TestPlayer::Late, .width = 450, .height = 800});
  engine::Driver& driver = *game.driver;
  engine::Painting shown(450, 800);
  auto watch = [&](const std::string& what) {
    // Steps without a pause compare frames that follow at once, and the one of 0.2 s lets movement
    // get further between two frames.
    for (float pause : {0.0f, 0.0f, 0.0f, 0.2f, 0.0f}) {
      driver.Wait(pause);
      driver.Step();
      const engine::Pixels whole = The<engine::Window>().Screenshot();
      // A new painting is begun when the width changes, here from 450 to 540 at the resize;
      // otherwise the old pixels are kept on purpose.
      if (shown.Picture().width != whole.width) shown = engine::Painting(whole.width, whole.height);
      shown.Paint(The<engine::Window>().LastFrame());
      EXPECT_EQ(shown.Picture().data, whole.data) << what;
    }
  };
  game.WaitForHome();
  watch("the home page");
  The<engine::Translations>().SetLanguage("ru");
  watch("another language");
  The<Game::UnitSkinManager>().ExecuteMethod("gold");
  watch("another look of the castle");
  driver.Resize(540, 720);
  watch("another size");
  driver.Tap("ShopTab");
  driver.WaitFor("Shop/Page/Scroll");
  watch("a page that opens");
  driver.Drag("Shop/Page/Scroll", {0, 300});
  watch("a list that scrolls");
  driver.Tap("BattleTab");
  game.WaitForHome();
  game.StartBattle(0);
  watch("a battle");
}

}  // namespace
}  // namespace app
