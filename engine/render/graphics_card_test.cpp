// What a player with a graphics card sees has to be what the painter paints, which all other tests look at.
// OpenGL by the processors stands for the card. ./check card does the same with all screens.
#include "engine/render/graphics_card.h"

#include <SDL.h>
#include <gtest/gtest.h>
#include <sanitizer/lsan_interface.h>

#include "engine/core/context.h"
#include "engine/core/log.h"
#include "engine/render/painter.h"
#include "engine/render/window.h"

namespace engine {
namespace {

// Draws one list both through the window and with a Painting of the same size, and compares the
// two pictures channel by channel. The tests fill `list` with Add, then call Difference or draw
// with the window themselves.
class GraphicsCardTest : public testing::Test {
 protected:
  GraphicsCardTest() {
    // Has to be set before the window opens, as SDL chooses its driver when it starts.
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    window.Open({.width = kSide, .height = kSide, .headless = false, .takesAnyCard = true});
  }
  void Add(std::shared_ptr<Texture> texture, Material material, const Rect& area, uint32_t left = ~0u,
           uint32_t right = ~0u) {
    const Vec2 low = area.Low(), high = area.High();
    list.AddQuad(texture, material,
                 {{{{low.x, high.y}, left, {0, 1}},
                   {low, left, {0, 0}},
                   {{high.x, low.y}, right, {1, 0}},
                   {high, right, {1, 1}}}});
  }
  // Draws the list. The largest difference of any colour to what the painter makes of it.
  int Difference() {
    window.Draw(list);
    const Pixels shown = window.Screenshot();
    Painting painting(kSide, kSide);
    painting.Paint(list);
    int most = 0;
    // Both pictures are 400 pixels wide and high, so one index means the same pixel in both.
    for (size_t i = 0; i < shown.data.size(); ++i) {
      for (int shift : {0, 8, 16, 24}) {
        most = std::max(most, std::abs(int(shown.data[i] >> shift & 255) -
                                       int(painting.Picture().data[i] >> shift & 255)));
      }
    }
    return most;
  }
  // A square within clear texels, whose black would show at its edges.
  static std::shared_ptr<Texture> Square() {
    const auto texture = std::make_shared<Texture>(300, 300);
    Pixels square(220, 220);
    std::ranges::fill(square.data, 0xFF40C0F0);
    // Leaves 40 clear texels on each side: 40 + 220 + 40 = 300.
    texture->Write(40, 40, square);
    return texture;
  }

  static constexpr int kSide = 400;
  // Members are made in this order and destroyed in reverse. Leak checks are thus off before the
  // context exists and until it has gone, and the window is asked for only once there is a
  // context.
  const __lsan::ScopedDisabler driversKeepMemory;
  const Context context;
  Window& window = The<Window>();
  DrawList list;
};

TEST_F(GraphicsCardTest, ShowsWhatThePainterPaints) {
  const auto square = Square();
  for (Blend blend : {Blend::Normal, Blend::Additive}) {
    for (Tone tone : {Tone::Normal, Tone::Grey, Tone::White}) {
      list.Clear();
      // An opaque ground that changes from left to right, so that a wrong blend shows against it.
      Add(nullptr, {}, {0, 0, kSide, kSide}, 0xFF808020, 0xFF208080);
      // The edges lie between pixels, so both ways of drawing have to round them alike.
      list.PushClip({10.5f, 20.5f, 180.2f, 160.7f});
      Add(square, {blend, tone}, {0, 0, 77, 91});
      Add(square, {blend, tone}, {77, 0, 177, 91}, 0x80FF40FF, 0x80FF40FF);
      // Runs from fully clear to opaque, which tests alpha between the corners and not just at
      // them.
      Add(square, {blend, tone}, {0, 91, 207, 91}, 0x00FF40FF, 0xFFFF40FF);
      list.PopClip();
      EXPECT_LE(Difference(), 4) << "blend " << int(blend) << ", tone " << int(tone);
    }
  }
}

TEST_F(GraphicsCardTest, DrawsAgainOnlyWhatHasChanged) {
  const auto square = Square();
  Add(square, {}, {0, 0, 100, 100});
  for (int i = 0; i < 3; ++i) {
    window.Draw(list);
    EXPECT_TRUE(window.HasWaited());
    window.Draw(list);
    EXPECT_FALSE(window.HasWaited());
    // Makes the picture on the card out of date, so the first draw of the next round has to wait
    // again. The write of the last round is left for Difference.
    square->Write(i * 100, 100, Pixels(50, 50));
  }
  EXPECT_LE(Difference(), 2);
}

TEST_F(GraphicsCardTest, ACardThatHasLostItsPicturesGetsThemAgain) {
  Add(Square(), {}, {0, 0, 100, 100});
  window.Draw(list);
  SDL_Event lost{.type = SDL_RENDER_DEVICE_RESET};
  // TakeInput takes the event from SDL's queue, as it would one from a driver.
  SDL_PushEvent(&lost);
  window.TakeInput();
  EXPECT_LE(Difference(), 2);
  // The list is the same as before, so without the loss there would have been nothing to draw.
  EXPECT_TRUE(window.HasWaited());
}

TEST_F(GraphicsCardTest, ThePainterTakesOverWhatTheCardDoesNotTake) {
  The<Log>().SilenceConsole();
  int lines = 0;
  const Subscription reading = The<Log>().OnLine().Subscribe([&](const LogLine&) { ++lines; });
  Add(std::make_shared<Texture>(20000, 2), {}, {0, 0, 300, 300});
  Add(Square(), {}, {0, 0, 100, 100});
  // Exactly 0, because the painter then makes the shown picture as well, including the square that
  // the card could have drawn.
  for (int i = 0; i < 3; ++i) EXPECT_EQ(Difference(), 0);
  // Three frames fail to fit the card, but the log gets one line and not one for each.
  EXPECT_EQ(lines, 1);
}

}  // namespace
}  // namespace engine
