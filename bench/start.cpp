#include <benchmark/benchmark.h>

#include "app/game.h"
#include "engine/data/files.h"
#include "engine/testing/driver.h"
#include "framework/features/tqgc.h"

namespace {

// Starts the program with a new player's empty data folder, and runs it until it has got that far.
void StartUntil(benchmark::State& state, const std::function<bool(engine::Driver&)>& isThere) {
  for (auto _ : state) {
    engine::TemporaryFolder folder;
    engine::Context context;
    app::Options options;
    options.program.headless = true;
    options.data = folder.Path();
    app::Prepare(options);
    engine::The<engine::Log>().SilenceConsole();
    engine::Program program(options.program);
    app::Start();
    engine::Driver driver(program);
    driver.WaitUntil([&] { return isThere(driver); }, "the start");
  }
}

}  // namespace

// All features are ready: clock, save, texts and so on.
static void StartToCoreReady(benchmark::State& state) {
  using namespace Tovaru::GameCore;
  StartUntil(state, [](auto&) { return TQGC::Features()->InitState() == InitializeState::Initialized; });
}
BENCHMARK(StartToCoreReady)->Unit(benchmark::kMillisecond)->UseRealTime();

// The first page can be tapped.
static void StartToFirstPage(benchmark::State& state) {
  StartUntil(state, [](engine::Driver& driver) { return driver.Find("Hub/Page/Battle") != nullptr; });
}
BENCHMARK(StartToFirstPage)->Unit(benchmark::kMillisecond)->UseRealTime();
