/*
 * Runs a headless Program and checks the order of work in a frame, signals, pauses and the number
 * of frames to a picture. Helper components and tasks append a word to one shared string at each
 * turn they get, and the tests compare that string with the expected order.
 */
#include "engine/program/program.h"

#include <gtest/gtest.h>

#include <csignal>

#include "engine/core/clock.h"
#include "engine/core/loop.h"
#include "engine/core/pictures.h"
#include "engine/tween/tween.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"
#include "engine/ui/pointer.h"

namespace engine {
namespace {

// Hands over what was told and empties it, so the next check sees only new words.
std::string Take(std::string& told) { return std::exchange(told, {}); }

Task<> Work(std::string* told) {
  co_await NextFrame();
  *told += " work";
}

// Resumes after the frame's layout and marks it as outdated, which is why a second layout shows up
// before the drawing.
Task<> ChangeAtTheEnd(std::string* told, Ref<ui::LayoutDriver> layout) {
  co_await EndOfFrame();
  *told += " end";
  layout->Mark();
}

struct Teller final : ui::LayoutDriver {
  std::string* told = nullptr;
  explicit Teller(std::string* told) : told(told) {}
  void OnStarted() override { *told += " start"; }
  void OnFixedStep() override { *told += " step"; }
  void OnFrame() override { *told += " frame"; }
  void OnLateFrame() override { *told += " late"; }
  void Measure(ui::Axis axis) override {
    // Measure runs for each axis; telling only one of them keeps a layout to one word.
    if (axis == ui::Axis::Horizontal) *told += " layout";
  }
  void OnDestroyed() override { *told += " freed"; }
};

struct Drawn final : ui::Element {
  std::string* told = nullptr;
  explicit Drawn(std::string* told) : told(told) {}
  void Draw(const ui::DrawState&) override { *told += " draw"; }
};

// Members are built in this order and destroyed in reverse: the program needs the context from its
// constructor on.
struct ProgramTest : testing::Test {
  std::string told;  // outlives the context, whose end is told too
  Context context;
  Program program{{.headless = true}};
};

TEST_F(ProgramTest, EverythingHasItsTurnInAFrame) {
  Object& canvas = CreateObject("canvas");
  canvas.Add<ui::Canvas>();
  canvas.Add<Drawn>(&told);
  Teller& teller = canvas.AddChild("teller").Add<Teller>(&told);
  const Subscription keys =
      The<ui::Pointers>().OnKey().Subscribe([&](const InputEvent&) { told += " input"; });
  The<Window>().Send({InputKind::KeyDown});
  Work(&told).Forget();
  ChangeAtTheEnd(&told, &teller).Forget();
  Tween::Value(0.0f, 1, 0.01f, [&](float) { told += " tween"; });
  program.Step(0.04f);
  // The 0.04 seconds hold two fixed steps, and both come before the frame.
  EXPECT_EQ(Take(told), " input start step step frame work tween late layout end layout draw");
  teller.GetObject().Destroy();
  program.Step(0.02f);
  // The destroyed teller gets no further turn and is freed only after the drawing.
  EXPECT_EQ(Take(told), " draw freed");
}

TEST_F(ProgramTest, ASignalEndsFramesThatRunByThemselvesAndWhoeverStepsByHandAtOnce) {
  // Runs in a child process, where nobody has called Run yet, so the signal still kills.
  EXPECT_EXIT(std::raise(SIGTERM), testing::KilledBySignal(SIGTERM), "");
  const Subscription signalled = The<Loop>().On(Phase::Frame, [] { std::raise(SIGTERM); });
  // Run puts its own handler in place first; the signal raised inside a frame then only sets a
  // flag, which the next round turns into quitting.
  program.Run();
  EXPECT_TRUE(The<Loop>().IsQuitting());
}

TEST_F(ProgramTest, TimeMayStandStillAndNoFrameRunsInAPause) {
  CreateObject("teller").Add<Teller>(&told);
  Clock& clock = The<Clock>();
  clock.SetTimeScale(0);
  program.Step(0.1f);
  // At time scale 0 no game time passes, so the fixed step is missing while the frame's other
  // turns still come.
  EXPECT_EQ(Take(told), " start frame late layout");
  EXPECT_EQ(clock.Delta(), 0);
  program.Step(0);
  EXPECT_GT(clock.UnscaledDelta(), 0);
  told.clear();
  The<Loop>().Pause();
  program.Step();
  EXPECT_EQ(told, "");
  The<Loop>().Resume();
  clock.SetTimeScale(2);
  program.Step(0.03f);
  // 0.03 seconds at double speed are 0.06 of game time, enough for three fixed steps.
  EXPECT_EQ(Take(told), " step step step frame late");
}

TEST_F(ProgramTest, APictureTakesAsManyFramesAsKeepTheirLength) {
  Object& canvas = CreateObject("canvas");
  canvas.Add<ui::Canvas>();
  canvas.Add<Drawn>(&told);
  Clock& clock = The<Clock>();
  The<Pictures>().SetUsualDelta(1 / 60.0f);
  // Rate is pictures per second. At 20 and double speed a picture covers 0.05 * 2 = 0.1 seconds,
  // six frames of a 60th. At 5 the same sum gives 24, but 8 are expected.
  const struct {
    float rate, speed;
    int frames;
  } cases[] = {{60, 1, 1}, {58, 1, 1}, {144, 1, 1}, {30, 1, 2}, {15, 1, 4},
               {60, 2, 2}, {20, 2, 6}, {5, 2, 8},   {60, 0, 1}, {0.2f, 1, 1}};
  for (const auto& [rate, speed, frames] : cases) {
    clock.SetTimeScale(speed);
    const int64_t before = clock.Frame();
    const double start = clock.UnscaledTime();
    program.Step(1 / rate);
    EXPECT_EQ(clock.Frame() - before, frames) << rate;
    // The picture of 5 seconds, at rate 0.2, is cut to the longest frame.
    EXPECT_NEAR(clock.UnscaledTime() - start, std::min(1 / rate, Clock::kLongestFrame), 1e-4) << rate;
    // However many frames a picture took, it is drawn once.
    EXPECT_EQ(Take(told), " draw") << rate;
  }
}

}  // namespace
}  // namespace engine
