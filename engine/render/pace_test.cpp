#include "engine/render/pace.h"

#include <gtest/gtest.h>

#include "engine/core/context.h"
#include "engine/core/loop.h"
#include "engine/render/window.h"

namespace engine {
namespace {

// Drivers and desktops may refuse to wait, and nobody waits for a covered window. How even motion is where
// the screen is waited for, a benchmark says.
TEST(Pace, AScreenThatDoesNotWaitMakesTheGameNoFaster) {
  setenv("SDL_VIDEODRIVER", "dummy", 1);
  constexpr int kFrames = 13;
  const struct {
    int screen, rate;
  } cases[] = {{60, 60}, {75, 60}, {120, 60}, {144, 60}};
  for (const auto& [screen, rate] : cases) {
    Context context;
    int shows = 0;
    Pace& pace = context.Put(std::make_unique<Pace>(Pace::Screen{screen, [&] { ++shows; }}));
    The<Loop>().SetFrameRate(60);
    The<Window>().Open({.headless = false});
    float seconds = 0;
    for (int frame = 0; frame < kFrames; ++frame) {
      const Vertex corners[] = {{{float(frame), 0}}, {{9, 9}}, {{0, 9}}};
      DrawList list;
      list.Add(nullptr, {}, corners, std::array{0, 1, 2});
      if (frame > 0) seconds += pace.Begin();
      The<Window>().Draw(list);
      pace.AwaitNext();
    }
    EXPECT_GT(seconds, float(kFrames - 3) / float(rate + 1)) << screen;  // two of them may be ahead
    EXPECT_LE(shows, kFrames * screen / rate) << screen;
  }
}

}  // namespace
}  // namespace engine
