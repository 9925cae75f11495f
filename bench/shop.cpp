#include <benchmark/benchmark.h>

#include "app/testing/running_offers.h"
#include "engine/render/window.h"
#include "framework/router/router.h"
#include "game/api/routes.h"

using namespace Tovaru;
using namespace Tovaru::Managers::Router;

static void VisitShop(app::PlayedGame& game) {
  game.WaitForHome();
  Game::RunOffers({"starter", "wizard", "gothic"});
  game.driver->Tap("ShopTab");
  game.driver->Wait(2);
  The<engine::Window>().SetDrawing(false);
}

// With its pictures loaded: the call and the first frame. To stay under 8 ms.
static void OpenShopAgain(benchmark::State& state) {
  app::PlayedGame game({.player = app::TestPlayer::Late});
  VisitShop(game);
  for (auto _ : state) {
    The<IRouter>().GoTo(RoutKeys::Hub::hubShopPage, {}, true);
    game.program->Step();
  }
}
BENCHMARK(OpenShopAgain)->Unit(benchmark::kMillisecond);

// A whole frame. To stay under 1 ms.
static void FrameOfTheShop(benchmark::State& state) {
  app::PlayedGame game({.player = app::TestPlayer::Late});
  VisitShop(game);
  for (auto _ : state) game.program->Step();
}
BENCHMARK(FrameOfTheShop)->Unit(benchmark::kMicrosecond)->Iterations(10'000);
