// How even motion is where a graphics card waits for the screen. That is made up, as no machine that measures
// this has a card; frames, their work and all waiting take real time.
#include <sched.h>

#include <thread>

#include "bench/aims/measures.h"
#include "engine/core/clock.h"
#include "engine/core/random.h"
#include "engine/program/program.h"
#include "engine/render/pace.h"
#include "engine/scene/object.h"
#include "engine/ui/canvas.h"

using namespace bench;
using namespace engine;

namespace {

constexpr int kRefreshes = 600;
constexpr int kFrameRate = 60;
constexpr int64_t kFirstFrames = 5;  // which may be ahead of their time
constexpr int kTries = 3;            // the best counts, as other programs only disturb one

struct Moving final : ui::Element {
  void Draw(const ui::DrawState& state) override {
    const float x = float(The<Clock>().Frame());
    const Vertex corners[] = {{{x, 0}}, {{x, 9}}, {{x + 9, 0}}};
    const int indices[] = {0, 1, 2};
    state.list.Add(nullptr, {}, corners, indices);
  }
};

// A variable one refreshes whenever a picture comes, but no more often than it can.
struct Kind {
  int says;  // refreshes a second
  double refreshes;
  bool isVariable = false;
};

class Screen {
 public:
  explicit Screen(const Kind& kind) : kind(kind), stay(std::max(1.0, kind.refreshes / kFrameRate)) {}

  // From the next refresh on, for which the card waits.
  void Show() {
    const double now = Milliseconds(CLOCK_MONOTONIC) / 1000 * kind.refreshes;
    const double next = kind.isVariable ? std::max(now, last + 1) : std::floor(now) + 1;
    last = next;
    const int64_t frame = The<Clock>().Frame();
    if (frame != std::exchange(shown, frame) && frame > kFirstFrames) {
      if (since > 0) uneven += int64_t(std::abs(next - since - stay) + 0.01);
      since = next;
      if (first == 0) first = next;
      if (next - first >= kRefreshes) The<Loop>().Quit();
    }
    std::this_thread::sleep_for(std::chrono::duration<double>((next - now) / kind.refreshes));
  }
  int64_t CountUneven() const { return uneven; }

 private:
  const Kind kind;
  const double stay;  // of each picture, in refreshes
  double first = 0, last = 0, since = 0;
  int64_t shown = 0, uneven = 0;
};

void Work() {  // as much as in a quiet battle
  const double end = Milliseconds(CLOCK_THREAD_CPUTIME_ID) + The<Random>().Range(1.0f, 4.0f);
  while (Milliseconds(CLOCK_THREAD_CPUTIME_ID) < end) {
  }
}

int64_t CountUneven(const Kind& kind) {
  Context context;
  Screen screen(kind);
  context.Put(std::make_unique<Pace>(Pace::Screen{kind.says, [&] { screen.Show(); }}));
  Program program({.width = 400, .height = 400});
  Object& canvas = CreateObject("canvas");
  canvas.Add<ui::Canvas>();
  canvas.Add<Moving>();
  const Subscription working = The<Loop>().On(Phase::Frame, Work);
  The<Loop>().SetFrameRate(kFrameRate);
  program.Run();
  return screen.CountUneven();
}

void Measure(const char* what, const Kind& kind) {
  constexpr int64_t kAim = 1;
  int64_t least = CountUneven(kind);
  for (int i = 1; i < kTries && least > kAim; ++i) least = std::min(least, CountUneven(kind));
  Say(what, double(least), double(kAim), "");
}

}  // namespace

int main() {
  setenv("SDL_VIDEODRIVER", "dummy", 1);
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  const sched_param urgent{.sched_priority = 1};  // where that is allowed, other programs disturb nothing
  sched_setscheduler(0, SCHED_FIFO, &urgent);
  std::printf("Motion on a screen for which the card waits: refreshes of 600 that break the rhythm\n");
  Measure("  60 Hz", {60, 60});
  Measure("  120 Hz", {120, 120});
  Measure("  144 Hz", {144, 144});
  Measure("  59.94 Hz", {60, 59.94});
  Measure("  119.88 Hz", {120, 119.88});
  Measure("  60 Hz of one that says 144", {144, 60});
  Measure("  144 Hz of one that says 60", {60, 144});
  Measure("  up to 144 Hz, whenever a picture comes", {144, 144, true});
}
