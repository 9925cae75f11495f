#include <cerrno>
#include <cstdio>
#include <cstring>
#include <fstream>

#include "app/game.h"
#include "app/options.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/data/files.h"
#include "engine/net/http.h"
#include "engine/platform/processes.h"
#include "engine/render/window.h"
#include "engine/testing/driver.h"

namespace {

// The terminal gets what needs attention, a file all of it. That of the run before is kept beside it.
engine::Subscription KeepLog() {
  const std::string path = engine::The<engine::DataFolder>().Path("game.log");
  std::rename(path.c_str(), (path + ".before").c_str());
  return engine::The<engine::Log>().OnLine().Subscribe(
      [file = std::make_shared<std::ofstream>(path)](const engine::LogLine& line) {
        constexpr const char* kLevels[] = {"", "warning: ", "error: "};
        *file << kLevels[int(line.level)] << line.text << std::endl;
      });
}

int Play(app::Options options) {
  // a run that nobody sees leaves the player's progress alone
  std::optional<engine::TemporaryFolder> scratch;
  if (options.program.headless && options.data.empty()) options.data = scratch.emplace().Path();
  engine::Context context;
  engine::LogWatch log;
  if (!options.script.empty()) log.Listen();
  engine::The<engine::Log>().ShowOnConsole(engine::LogLevel::Warning);
  app::Prepare(options);
  const engine::Subscription logging = KeepLog();
  engine::Program program(options.program);
  if (options.script.empty()) {
    app::Start();
    program.Run();
  } else {
    const auto script = engine::ReadFile(options.script);
    if (!script) throw std::runtime_error("There is no script " + options.script);
    engine::The<engine::Http>().FinishBeforeFrame(true);  // also in a window: frames pass faster than time
    engine::Driver driver(program, &log);
    app::Start();
    driver.RunScript(*script);
  }
  engine::The<engine::Loop>().Quit();  // whatever ended the run, the player's progress is saved
  if (!options.screenshot.empty()) engine::Driver(program).SaveScreenshot(options.screenshot);
  const auto& processes = engine::The<engine::Processes>();
  if (!processes.Failure().empty()) throw std::runtime_error(processes.Failure());
  return processes.WantsRestart() ? -1 : 0;
}

}  // namespace

int main(int count, char** arguments) {
  bool isSeen = false;  // by a player, not only by who reads the output
  std::string error = "The game could not be started again";
  try {
    const app::Options options = app::Options::Parse(std::span(arguments + 1, size_t(count - 1)));
    if (options.help) {
      std::fputs(app::Options::Help(), stdout);
      return 0;
    }
    isSeen = !options.program.headless && options.script.empty();
    if (Play(options) == 0) return 0;
    engine::Processes::RunAgain(arguments);
    std::fprintf(stderr, "Failed to restart application: %d, %s\n", errno, std::strerror(errno));
  } catch (const std::exception& caught) {
    error = caught.what();
  }
  std::fprintf(stderr, "%s\n", error.c_str());
  if (isSeen) engine::Window::ShowError(error);
  return 1;
}
