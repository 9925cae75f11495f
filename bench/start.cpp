#include <benchmark/benchmark.h>

#include "app/game.h"
#include "engine/data/files.h"
#include "engine/testing/driver.h"

// From the start of the program until the first page can be tapped, with a new player's empty data folder.
static void StartToFirstPage(benchmark::State& state) {
  for (auto _ : state) {
    engine::TemporaryFolder folder;
    engine::Context context;
    app::Options options;
    options.program.headless = true;
    options.data = folder.Path();
    app::Prepare(options);
    engine::The<engine::Log>().SilenceConsole();
    engine::Program program(options.program);
    app::Start(options);
    engine::Driver(program).WaitFor("Hub/Page/Battle");
  }
}
BENCHMARK(StartToFirstPage)->Unit(benchmark::kMillisecond)->UseRealTime();
