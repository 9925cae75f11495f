// From the command to the home page, as a player has it: in a process of its own, in real time, in a real
// window, painted and with sounds. ./check bench gives it a display; the speakers are the window library's
// dummy.
#include <climits>
#include <filesystem>

#include "app/testing/two_games.h"
#include "bench/aims/measures.h"
#include "bench/aims/veteran.h"
#include "engine/render/window.h"

using namespace bench;
using namespace engine;

namespace {

constexpr int kTries = 3;  // the best counts, as other programs only slow one down

struct Launched {
  double passed = 0, worked = 0, megabytes = 0;
};

// Ends with the first frame of the home page that nothing covers any more.
void Play(const char* data, double commanded) {
  Context context;
  The<Log>().SilenceConsole();
  const app::Options options{.data = data};
  app::Prepare(options);
  Program program(options.program);
  const Driver driver(program);
  app::Start();
  const Subscription watch = The<Loop>().On(Phase::Free, [&] {
    if (driver.Find("Root/Start")) return;
    const Time now = Time::Now();
    std::printf("%f %f %f\n", now.passed - commanded, now.worked, ResidentMegabytes());
    The<Loop>().Quit();
  });
  program.Run();
}

Launched Launch(const TemporaryFolder& data) {
  const std::string self = std::filesystem::read_symlink("/proc/self/exe").string();
  const std::string command =
      app::Quoted(self) + " --play " + app::Quoted(data.Path()) + " " + std::to_string(Time::Now().passed);
  Launched launched;
  FILE* said = popen(command.c_str(), "r");
  const int count = fscanf(said, "%lf %lf %lf", &launched.passed, &launched.worked, &launched.megabytes);
  if (pclose(said) != 0 || count != 3) throw std::runtime_error("The game does not reach its home page");
  return launched;
}

void Measure(const char* who, const std::function<void(const TemporaryFolder&)>& prepare) {
  Launched best{.passed = INT_MAX};
  for (int i = 0; i < kTries; ++i) {
    const TemporaryFolder data;
    prepare(data);
    const Launched launched = Launch(data);
    if (launched.passed < best.passed) best = launched;
  }
  std::printf("%s: the main thread has worked for %.0f ms\n", who, best.worked);
  Say("  from the command until the loading screen has gone", best.passed, 1000, "ms");
  Say("  resident memory", best.megabytes, 300, "MB");
}

}  // namespace

int main(int count, char** words) {
  if (count == 4 && words[1] == std::string_view("--play")) {
    Play(words[2], std::stod(words[3]));
    return 0;
  }
  setenv("SDL_AUDIODRIVER", "dummy", 0);
  const Veteran veteran;
  Measure("A late save", [&](const TemporaryFolder& data) { veteran.CopyTo(data); });
  Measure("The very first start", [](const TemporaryFolder&) {});
}
