#include <cstdio>

#include "app/game.h"
#include "app/options.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/data/files.h"
#include "engine/platform/processes.h"
#include "engine/testing/driver.h"

namespace {

int Play(const app::Options& options) {
  engine::Context context;
  app::Prepare(options);
  engine::Program program(options.program);
  app::Start(options);
  if (options.script.empty()) {
    program.Run();
  } else {
    const auto script = engine::ReadFile(options.script);
    if (!script) throw std::runtime_error("There is no script " + options.script);
    engine::Driver(program).RunScript(*script);
  }
  engine::The<engine::Loop>().Quit();  // whatever ended the run, the player's progress is saved
  if (!options.screenshot.empty()) engine::Driver(program).SaveScreenshot(options.screenshot);
  return engine::The<engine::Processes>().WantsRestart() ? -1 : 0;
}

}  // namespace

int main(int count, char** arguments) {
  try {
    const app::Options options = app::Options::Parse(std::span(arguments + 1, size_t(count - 1)));
    if (options.help) {
      std::puts(app::Options::Help());
      return 0;
    }
    if (Play(options) == 0) return 0;
    engine::Processes::RunAgain(arguments);
    std::fputs("The game could not be started again\n", stderr);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
  }
  return 1;
}
