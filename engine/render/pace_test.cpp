#include "engine/render/pace.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/core/context.h"
#include "engine/core/loop.h"
#include "engine/render/window.h"

namespace engine {
namespace {

// Drivers and desktops may refuse to wait, and nobody waits for a covered window. How even motion is where
// the screen is waited for, a benchmark says.
struct PaceTest : testing::Test {
  static constexpr int kFrames = 13;

  // Each brings something new. How many seconds they take on a screen that says so, and shows a picture so.
  static float Play(int refreshRate, std::function<void()> show) {
    setenv("SDL_VIDEODRIVER", "dummy", 1);
    Context context;
    Pace& pace = context.Put(std::make_unique<Pace>(Pace::Screen{refreshRate, std::move(show)}));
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
    return seconds;
  }
};

TEST_F(PaceTest, AScreenThatDoesNotWaitMakesTheGameNoFaster) {
  const struct {
    int screen, rate;
  } cases[] = {{60, 60}, {75, 60}, {120, 60}, {144, 60}};
  for (const auto& [screen, rate] : cases) {
    int shows = 0;
    const float seconds = Play(screen, [&] { ++shows; });
    EXPECT_GT(seconds, float(kFrames - 3) / float(rate + 1)) << screen;  // two of them may be ahead
    EXPECT_LE(shows, kFrames * screen / rate) << screen;
  }
}

TEST_F(PaceTest, AScreenThatIsSlowerThanItSaysShowsEachPictureOnce) {
  int shows = 0;
  Play(144, [&] {
    ++shows;
    std::this_thread::sleep_for(std::chrono::microseconds(16'667));
  });
  EXPECT_EQ(shows, kFrames);
}

}  // namespace
}  // namespace engine
