#include "engine/program/program.h"

#include <malloc.h>

#include <chrono>
#include <csignal>
#include <thread>

#include "engine/audio/mixer.h"
#include "engine/camera/camera.h"
#include "engine/core/clock.h"
#include "engine/core/haste.h"
#include "engine/core/loop.h"
#include "engine/core/pictures.h"
#include "engine/core/random.h"
#include "engine/core/workers.h"
#include "engine/data/content.h"
#include "engine/platform/device.h"
#include "engine/program/desktop.h"
#include "engine/render/pace.h"
#include "engine/render/window.h"
#include "engine/ui/canvas.h"
#include "engine/ui/pointer.h"

namespace engine {

namespace {

using Time = std::chrono::steady_clock;

volatile std::sig_atomic_t askedToEnd = 0;  // the one thing a signal handler may touch
void AskToEnd(int) { askedToEnd = 1; }

// Only for frames that run by themselves: whoever steps by hand ends on the spot, like any other program.
void ListenForTheEnd() {
  askedToEnd = 0;
  for (int signal : {SIGTERM, SIGINT, SIGHUP}) {
    if (std::signal(signal, AskToEnd) == SIG_IGN) std::signal(signal, SIG_IGN);  // as nohup wants it
  }
}

// Left to itself the C library soon keeps even pictures in the heap of whichever worker made them, and each
// of those heaps stays as large as it ever was.
void GiveLargeBlocksBack() {
  mallopt(M_MMAP_THRESHOLD, 256 << 10);
  mallopt(M_TRIM_THRESHOLD, 2 << 20);
}

Pixels WindowIcon() {
  constexpr const char* kFile = "art/window_icon.svg";
  return The<Content>().Has(kFile) ? Pixels::FromSvg(The<Content>().Read(kFile), 128, 128) : Pixels();
}

}  // namespace

Program::Program(Options wanted) : options(std::move(wanted)) {
  GiveLargeBlocksBack();
  // Whoever read the log may have hung up before the last save. Other programs would inherit SIG_IGN.
  std::signal(SIGPIPE, [](int) {});
  if (options.seed) The<Random>().Seed(*options.seed);
  const std::string title = options.headless ? "" : The<Application>().name;
  The<Window>().Open(
      {options.width, options.height, options.headless, title, options.headless ? Pixels() : WindowIcon()});
  options.headless ? audio::LoadSoundsAsSilence() : The<audio::Mixer>().OpenSpeakers();
  ConnectDesktop();
  The<ui::Pointers>().Listen();
  bag += The<Loop>().On(Phase::Draw, [this] { Draw(); });
  if (options.headless) TakeOverClocks();
}

// They move once the answers of the last frame are in, so that what a server reads does not depend on how
// fast its thread was.
void Program::TakeOverClocks() {
  WallClock& wall = The<WallClock>();
  wall.Set(wall.UnixMilliseconds(), wall.ZoneOffsetSeconds());
  wall.SetBoot(wall.BootSeconds());
  bag += The<Loop>().On(Phase::Start, [this] { MoveClocks(The<Clock>().WholeDelta()); });
}

void Program::MoveClocks(float seconds) {
  clocksBehind += seconds;
  const double whole = std::round(clocksBehind * 1000) / 1000;  // they count milliseconds
  The<WallClock>().Advance(whole);
  clocksBehind -= whole;
}

bool Program::IsOver() const {
  return The<Loop>().IsQuitting() || (options.frames >= 0 && done >= options.frames);
}

void Program::Step(float seconds) {
  Pictures& pictures = The<Pictures>();
  pictures.Begin(seconds);
  do {
    const float length = pictures.TakeFrame();
    if (!isPaced) The<Workers>().Finish();
    if (options.headless && The<Loop>().IsPaused()) MoveClocks(length);
    The<Loop>().Step(length);
  } while (!pictures.IsPainted() && !The<Loop>().IsQuitting());
  ++done;
}

void Program::Run() {
  ListenForTheEnd();
  isPaced = !options.headless;
  Loop& loop = The<Loop>();
  Pace& pace = The<Pace>();
  pace.Begin();
  while (!IsOver()) {
    if (askedToEnd) loop.Quit();
    The<Window>().TakeInput();
    if (options.headless) {
      Step();
      continue;
    }
    if (loop.IsPaused()) {
      std::this_thread::sleep_for(std::chrono::milliseconds(50));
      pace.Begin();  // the first frame afterwards has an ordinary length
      continue;
    }
    Step(pace.Begin());
    pace.AwaitNext();
  }
}

bool Program::IsPictureDue() const {
  if (!The<Pictures>().IsPainted()) return false;
  return options.headless || !The<Haste>().IsAsked() || Time::now() >= nextHurriedPicture;
}

// A slow device spends most of its time on the work behind the loading screen, not on the screen.
void Program::NotePicture(Time::time_point begun) {
  constexpr auto kBetweenHurried = std::chrono::milliseconds(33);
  constexpr Time::duration kLongestBetween = std::chrono::milliseconds(250);
  constexpr int kShareOfWork = 5;
  const auto now = Time::now();
  const auto pause = std::min((now - begun) * kShareOfWork, kLongestBetween);
  nextHurriedPicture = std::max<Time::time_point>(begun + kBetweenHurried, now + pause);
}

void Program::Draw() {
  Window& window = The<Window>();
  const Cameras& cameras = The<Cameras>();
  cameras.Look();
  The<ui::Canvases>().SetView(cameras.WorldToTarget());
  if (!window.IsDrawing() || !IsPictureDue()) return;
  const auto begun = Time::now();
  list.Clear();
  cameras.Draw(list);
  The<ui::Canvases>().Draw(list);
  window.Draw(list);
  NotePicture(begun);
}

}  // namespace engine
