// From the command to the home page, as a player has it: in real time, painted, with sounds. Only the display
// and the speakers are the window library's dummies, unless the environment names others.
#include <filesystem>

#include "bench/aims/measures.h"
#include "bench/aims/veteran.h"
#include "engine/render/window.h"

using namespace bench;
using namespace engine;

namespace {

// What passes before the first line of a program that has the game's libraries.
double LoadProgram() {
  const std::string command = std::filesystem::read_symlink("/proc/self/exe").string() + " --end";
  const Time start = Time::Now();
  if (std::system(command.c_str()) != 0) throw std::runtime_error("The program cannot be run again");
  return (Time::Now() - start).passed;
}

void Launch(const std::string& who, const TemporaryFolder& data) {
  const double loading = LoadProgram();
  const Time start = Time::Now();
  Context context;
  The<Log>().SilenceConsole();
  const app::Options options{.data = data.Path()};
  app::Prepare(options);
  Program program(options.program);
  The<Window>().Resize(720, 1280);  // also on a small display
  const Driver driver(program);
  app::Start();
  FrameTimes frames;
  const Subscription watch = The<Loop>().On(Phase::Free, [&] {
    if (driver.Find("Root/Start")) return;
    const Time time = Time::Now() - start;
    std::printf("%s: %zu frames, in which the main thread has worked for %.0f ms\n", who.c_str(),
                frames.Times().size(), time.worked);
    Say("  from the command until the loading screen has gone", loading + time.passed, 1000, "ms");
    Say("  resident memory", ResidentMegabytes(), 300, "MB");
    The<Loop>().Quit();
  });
  program.Run();
}

}  // namespace

int main(int count, char** words) {
  if (count > 1 && words[1] == std::string_view("--end")) return 0;
  for (const char* device : {"SDL_VIDEODRIVER", "SDL_AUDIODRIVER"}) setenv(device, "dummy", 0);
  const TemporaryFolder late, first;
  Veteran().CopyTo(late);
  Launch("A late save", late);
  Launch("The very first start", first);
}
