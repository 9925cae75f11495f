// A top with 1,000 entries loaded must scroll with under 2 ms of main loop a frame.
#include <benchmark/benchmark.h>

#include "app/testing/played_game.h"
#include "clans/testing/clan_driver.h"
#include "clans/widgets/clan_screens.h"
#include "engine/render/window.h"
#include "engine/ui/recycling_list.h"

using namespace Tovaru::Clans;

static void ScrollALongTop(benchmark::State& state) {
  constexpr int32_t kEntries = 1000;
  app::PlayedGame game({.player = app::TestPlayer::Late});
  game.WaitForHome();
  engine::Driver& driver = *game.driver;
  ClanDriver clans(driver);
  clans.Validate();
  for (int32_t i = 1; i <= kEntries; ++i) clans.AddPlayer("Rival " + std::to_string(i), i);
  Core()->IntroduceClans();
  Core()->Show();
  driver.Wait(1);
  FragmentsSystem& fragments = *driver.Get("ContentRoot/Page").FindAbove<ClanPanel>()->Fragments();
  fragments.ShowFragment(ShowClanTop{TopTargetType::Players, TopType::World});
  driver.Wait(1);
  // Switched off only after the screens are up, so the loop measures the game's step without the
  // drawing.
  engine::The<engine::Window>().SetDrawing(false);

  auto& list = driver.Get("Marks/List").Get<engine::ui::RecyclingList>();
  // Each check first jumps to the end of the list and then counts, until there are more entries
  // than the rivals added above. The timed loop thus starts with a full list.
  driver.WaitUntil([&] { return list.SetPosition(1), list.Count() > kEntries; }, "all pages", 300);
  int32_t frame = 0;
  for (auto _ : state) {
    // The position climbs from 0 to 1899 / 2000 = 0.9495 and starts again, so 3,800 iterations
    // make two passes and stay short of the end.
    list.SetPosition(float(frame++ % 1900) / 2000);  // half a row a frame
    game.program->Step();
  }
}
BENCHMARK(ScrollALongTop)->Unit(benchmark::kMicrosecond)->Iterations(3800);
