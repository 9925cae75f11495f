/*
 * Checks what ConnectDesktop sets up, once with a headless window and once with a window on SDL's
 * dummy driver. Each test has its own context and opens the window before connecting, since the
 * screen reads its size at once.
 */
#include "engine/program/desktop.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/core/loop.h"
#include "engine/platform/links.h"
#include "engine/platform/processes.h"
#include "engine/platform/screen.h"
#include "engine/platform/screen_sleep.h"
#include "engine/render/window.h"

namespace engine {
namespace {

TEST(Desktop, TheScreenGoesWithTheWindowAndWithoutOneNothingIsStarted) {
  Context context;
  The<Window>().Open({300, 400, true, "Test"});
  ConnectDesktop();
  EXPECT_EQ(The<Screen>().Height(), 400);
  The<Window>().Resize(300, 500);
  EXPECT_EQ(The<Screen>().Height(), 500);

  // Opening counts as a success although no browser starts: Processes only notes the request.
  EXPECT_TRUE(The<Links>().Open("https://example.org"));
  EXPECT_EQ(The<Processes>().Started().size(), 1u);
}

TEST(Desktop, TheScreenMaySleepWhileNobodyCanSeeTheGame) {
  // Must be set before the window opens, as SDL picks its driver then.
  setenv("SDL_VIDEODRIVER", "dummy", 1);
  const Context context;
  The<Window>().Open({.width = 400, .height = 400, .headless = false});
  ConnectDesktop();
  The<ScreenSleep>().Prevent(true);
  EXPECT_FALSE(SDL_IsScreenSaverEnabled());
  The<Loop>().Pause();
  EXPECT_TRUE(SDL_IsScreenSaverEnabled());
  The<Loop>().Resume();
  EXPECT_FALSE(SDL_IsScreenSaverEnabled());
}

}  // namespace
}  // namespace engine
