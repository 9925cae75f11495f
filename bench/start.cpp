#include <benchmark/benchmark.h>

#include "app/testing/played_game.h"
#include "foundation/base/di.h"
#include "framework/core/tqgc.h"
#include "framework/router/router.h"
#include "game/api/routes.h"

// From nothing until all features are ready: clock, save, texts and so on.
static void StartToCoreReady(benchmark::State& state) {
  using namespace Tovaru::GameCore;
  auto isReady = [] { return TQGC::Features()->InitState() == InitializeState::Initialized; };
  for (auto _ : state) {
    app::PlayedGame game;
    game.driver->WaitUntil(isReady, "the features");
  }
}
BENCHMARK(StartToCoreReady)->Unit(benchmark::kMillisecond)->UseRealTime();

// From nothing until the buttons of the home page can be tapped, with the download of the remote files.
static void StartToHub(benchmark::State& state) {
  for (auto _ : state) app::PlayedGame().WaitForHome();
}
BENCHMARK(StartToHub)->Unit(benchmark::kMillisecond)->UseRealTime();

// The same for a player who has his id and the remote files already.
static void SecondStartToHub(benchmark::State& state) {
  app::PlayedGame game;
  game.WaitForHome();
  for (auto _ : state) {
    game.Restart();
    game.WaitForHome();
  }
}
BENCHMARK(SecondStartToHub)->Unit(benchmark::kMillisecond)->UseRealTime();

// What the main loop works for a page to open and close again.
static void SwitchPages(benchmark::State& state) {
  app::PlayedGame game;
  game.WaitForHome();
  auto& router = The<Tovaru::Managers::Router::IRouter>();
  for (auto _ : state) {
    router.GoTo(Tovaru::Managers::Router::RoutKeys::Hub::hubHeroesPage);
    while (router.IsOrderLoading()) game.program->Step();
    router.GoBack();
    game.program->Step();
  }
}
BENCHMARK(SwitchPages)->Unit(benchmark::kMillisecond)->UseRealTime();
