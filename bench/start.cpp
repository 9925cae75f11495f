#include <benchmark/benchmark.h>

#include "app/game.h"
#include "engine/data/files.h"
#include "engine/testing/driver.h"
#include "foundation/di.h"
#include "framework/features/tqgc.h"
#include "framework/router/router.h"
#include "framework/router/router_keys.h"

namespace {

// The program with a new player's empty data folder.
struct Run {
  static engine::Program::Options Prepare(const std::string& data) {
    app::Options options;
    options.program.headless = true;
    options.data = data;
    app::Prepare(options);
    engine::The<engine::Log>().SilenceConsole();
    return options.program;
  }
  Run() { app::Start(); }

  engine::TemporaryFolder folder;
  engine::Context context;
  engine::Program program{Prepare(folder.Path())};
  engine::Driver driver{program};
};

void StartUntil(benchmark::State& state, const std::function<bool(engine::Driver&)>& isThere) {
  for (auto _ : state) {
    Run run;
    run.driver.WaitUntil([&] { return isThere(run.driver); }, "the start");
  }
}

}  // namespace

// All features are ready: clock, save, texts and so on.
static void StartToCoreReady(benchmark::State& state) {
  using namespace Tovaru::GameCore;
  StartUntil(state, [](auto&) { return TQGC::Features()->InitState() == InitializeState::Initialized; });
}
BENCHMARK(StartToCoreReady)->Unit(benchmark::kMillisecond)->UseRealTime();

// The hub's first page can be tapped.
static void StartToHub(benchmark::State& state) {
  StartUntil(state, [](engine::Driver& driver) { return driver.Find("Home") && !driver.Find("Root/Start"); });
}
BENCHMARK(StartToHub)->Unit(benchmark::kMillisecond)->UseRealTime();

// What the main loop works for a page to open and close again. The limit is for one of the two.
static void SwitchPages(benchmark::State& state) {
  Run run;
  run.driver.WaitUntil([&] { return run.driver.Find("Home") && !run.driver.Find("Root/Start"); }, "the hub");
  auto& router = *Tovaru::DI::Get<Tovaru::Managers::Router::IRouter>();
  using Tovaru::Managers::Router::RoutKeys::Hub::hubHeroesPage;
  auto settle = [&] {
    while (router.IsOrderLoading()) run.program.Step();
  };
  for (auto _ : state) {
    router.GoTo(hubHeroesPage);
    settle();
    router.GoBack();
    run.program.Step();
  }
}
BENCHMARK(SwitchPages)->Unit(benchmark::kMillisecond)->UseRealTime();
