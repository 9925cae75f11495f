// A frame in which a pass of 100 stages scrolls, without drawing. It is to stay under 4 ms.
#include <benchmark/benchmark.h>

#include "app/testing/other_passes.h"
#include "app/testing/played_game.h"
#include "engine/render/window.h"
#include "engine/ui/scroll_view.h"

namespace {

void UseLongPass() {
  app::ChangeFirstPass([](engine::Json& pass) {
    const auto& pattern = pass["stages"].AsList();
    engine::Json stages = engine::Json::List();
    for (size_t i = 0; i < 100; ++i) {
      engine::Json stage = pattern[i % pattern.size()];
      stage.Set("Id", int32_t(i + 1));
      stages.Add(std::move(stage));
    }
    pass.Set("stages", std::move(stages));
  });
}

void ScrollPassOf100Stages(benchmark::State& state) {
  app::PlayedGame game({.player = app::TestPlayer::Late, .beforeStart = UseLongPass});
  game.WaitForHome();
  app::PassWithId(1).AddPoints(2000);
  game.driver->Tap("BigBattlePass");
  game.driver->Wait(3);
  engine::The<engine::Window>().SetDrawing(false);
  auto& list = game.driver->Get("Page/Stages").Get<engine::ui::ScrollView>();
  int32_t frame = 0;
  for (auto _ : state) {  // down and up again, four seconds each way
    list.SetNormalizedPosition({0, float(std::abs(frame++ % 480 - 240)) / 240});
    game.driver->Step();
  }
}
BENCHMARK(ScrollPassOf100Stages)->Unit(benchmark::kMillisecond);

}  // namespace
