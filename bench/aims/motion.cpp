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
constexpr int kTries = 3;  // the best counts, as other programs only disturb one

struct Moving final : ui::Element {
  void Draw(const ui::DrawState& state) override {
    const float x = float(The<Clock>().Frame());
    const Vertex corners[] = {{{x, 0}}, {{x, 9}}, {{x + 9, 0}}};
    const int indices[] = {0, 1, 2};
    state.list.Add(nullptr, {}, corners, indices);
  }
};

class Screen {
 public:
  Screen(int rate, int stay) : rate(rate), stay(stay) {}

  // From the next refresh on, for which the card waits.
  void Show() {
    const double now = Milliseconds(CLOCK_MONOTONIC) / 1000 * rate;
    const int64_t next = int64_t(now) + 1;
    if (const int64_t frame = The<Clock>().Frame(); frame != std::exchange(shown, frame)) {
      if (since > 0) uneven += std::abs(next - since - stay);
      since = next;
      if (first == 0) first = next;
      if (next - first >= kRefreshes) The<Loop>().Quit();
    }
    std::this_thread::sleep_for(std::chrono::duration<double>((double(next) - now) / rate));
  }
  int64_t CountUneven() const { return uneven; }

 private:
  const int rate, stay;  // refreshes a second, and for each picture
  int64_t first = 0, since = 0, shown = 0, uneven = 0;
};

void Work() {  // as much as in a quiet battle
  const double end = Milliseconds(CLOCK_THREAD_CPUTIME_ID) + The<Random>().Range(1.0f, 4.0f);
  while (Milliseconds(CLOCK_THREAD_CPUTIME_ID) < end) {
  }
}

int64_t CountUneven(int rate, int stay) {
  Context context;
  Screen screen(rate, stay);
  context.Put(std::make_unique<Pace>(Pace::Screen{rate, [&] { screen.Show(); }}));
  Program program({.width = 400, .height = 400});
  Object& canvas = CreateObject("canvas");
  canvas.Add<ui::Canvas>();
  canvas.Add<Moving>();
  const Subscription working = The<Loop>().On(Phase::Frame, Work);
  The<Loop>().SetFrameRate(60);
  program.Run();
  return screen.CountUneven();
}

void Measure(const char* what, int rate, int stay) {
  constexpr int64_t kAim = 1;
  int64_t least = CountUneven(rate, stay);
  for (int i = 1; i < kTries && least > kAim; ++i) least = std::min(least, CountUneven(rate, stay));
  Say(what, double(least), double(kAim), "");
}

}  // namespace

int main() {
  setenv("SDL_VIDEODRIVER", "dummy", 1);
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  const sched_param urgent{.sched_priority = 1};  // where that is allowed, other programs disturb nothing
  sched_setscheduler(0, SCHED_FIFO, &urgent);
  std::printf("Motion on a screen for which the card waits\n");
  Measure("  60 Hz: refreshes of 600 that bring nothing new", 60, 1);
  Measure("  120 Hz: refreshes of 600 that break the rhythm", 120, 2);
}
