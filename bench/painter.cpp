// What painting a whole frame costs without a graphics card, in time of all processors together. The aim is
// 12 ms for a full page over the ground at 720 x 1280. In a smaller window hardly any picture lies on whole
// pixels.
#include <benchmark/benchmark.h>

#include "app/testing/played_game.h"
#include "engine/render/window.h"
#include "foundation/base/di.h"
#include "framework/router/router.h"
#include "game/api/routes.h"

static void PageOverTheGround(benchmark::State& state) {
  app::PlayedGame game;
  engine::Window& window = engine::The<engine::Window>();
  window.Resize(int(state.range(0)), int(state.range(1)));
  game.WaitForHome();
  The<Tovaru::Managers::Router::IRouter>().GoTo(Tovaru::Managers::Router::RoutKeys::Hub::hubHeroesPage);
  game.driver->Wait(1);
  window.SetDrawing(true);
  game.driver->Step();
  for (auto _ : state) benchmark::DoNotOptimize(window.Screenshot());
}
BENCHMARK(PageOverTheGround)
    ->Args({720, 1280})
    ->Args({585, 1040})
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime();
