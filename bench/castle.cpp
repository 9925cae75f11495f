#include <benchmark/benchmark.h>

#include "app/testing/played_game.h"
#include "engine/render/window.h"
#include "game/api/routes.h"
#include "game/meta/upgrades/meta_upgrade_manager.h"
#include "game/ui/progression/castle/castle_page.h"

using namespace Tovaru;
using namespace Tovaru::Managers::Router;

static void VisitCastle(app::PlayedGame& game) {
  game.WaitForHome();
  auto& meta = The<Game::MetaUpgradeManager>();
  for (const auto& [key, category] : meta.State().CategoriesInfo().Categories())
    category->SetLevel(category->MaxLevel());
  game.driver->Tap("CastleTab");
  game.driver->Wait(2);
  The<engine::Window>().SetDrawing(false);
}

// With every group open, and its pictures loaded: the call and the first frame. To stay under 16 ms for 30
// rows.
static void OpenCastlePage(benchmark::State& state) {
  app::PlayedGame game({.player = app::TestPlayer::Late});
  VisitCastle(game);
  for (auto _ : state) {
    The<IRouter>().GoTo(RoutKeys::Hub::hubCastlePage, {}, true);
    game.program->Step();
  }
  state.counters["rows"] =
      double(game.driver->Get("Castle/Page").AllBelow<Game::UpgradePropertyItem>(true).size());
}
BENCHMARK(OpenCastlePage)->Unit(benchmark::kMillisecond);

// A whole frame, while ten rows show a running research. To stay under 1 ms.
static void ResearchesOnTheCastlePage(benchmark::State& state) {
  app::PlayedGame game({.player = app::TestPlayer::Late});
  VisitCastle(game);
  game.driver->Tap("LabTab/Button");
  game.driver->Tap("Row[3]/Idle/Research");
  game.driver->Step(3);
  // The game lets only one run at a time, so the others show the same one.
  const Game::Entity lab = game.driver->Get("Row[0]/Running").Parent()->Get<Game::LabItem>().Lab();
  auto& tab = game.driver->Get("Sheet/Labs").Get<Game::LabTabsContainer>();
  for (int i = 1; i < 10; ++i) tab.CreateItem(lab.Get<Game::Components::LabViewValuesModel>().viewModel, lab);
  tab.UpdateSortingItems();
  for (auto _ : state) game.program->Step();
}
BENCHMARK(ResearchesOnTheCastlePage)->Unit(benchmark::kMicrosecond)->Iterations(10'000);
