#include <benchmark/benchmark.h>
#include <malloc.h>

#include "app/testing/played_game.h"
#include "engine/core/clock.h"
#include "engine/core/random.h"
#include "engine/platform/analytics.h"
#include "engine/scene/scenes.h"
#include "game/battle/combat/stats/stats.h"
#include "game/battle/combat/units/identity.h"
#include "game/battle/ecs/game_systems.h"
#include "game/battle/flow/lifecycle/battle_manager.h"
#include "game/battle/flow/lifecycle/requests.h"
#include "game/meta/hell_mode/hell_mode_state.h"
#include "game/meta/story/storyline_state.h"

using namespace Tovaru;
using namespace Tovaru::Game;
using namespace Tovaru::Game::Components;

namespace {

World& TheWorld() { return The<Systems::IGameController>().GetWorld(); }

// The last location, of which only the last waves are left, with so many enemies that they crowd the field.
void CrowdTheLastLocation() {
  std::vector<WaveData>& waves = The<MapsDataConfig>().locations.back().waves;
  waves.erase(waves.begin(), waves.end() - 2);
  for (StepData& step : waves.front().steps) {
    step.duration = 3600;
    for (UnitsCount& slot : step.units) slot.count = slot.type == ClassType::Boss ? 2 : 1000;
  }
}

size_t CountObjects(const std::vector<std::unique_ptr<engine::Object>>& objects) {
  size_t count = objects.size();
  for (const auto& object : objects) count += CountObjects(object->Children());
  return count;
}

// Pooled objects are among those of the scenes; tweens and subscriptions show in the memory.
struct Stock {
  double bytes = 0;
  double entities = double(TheWorld().Count());
  double objects = 0;
  explicit Stock(const app::PlayedGame& game) {
    // The platform keeps the latest thousand reports, which takes a hundred battles to reach: push them out.
    for (int count = 0; count < 1000; ++count) The<engine::Analytics>().Send("");
    bytes = double(mallinfo2().uordblks + mallinfo2().hblkhd);
    // A played game keeps its whole log, for tests to read; the real one does not.
    const std::vector<engine::LogLine>& log = game.driver->Lines();
    bytes -= double(log.capacity() * sizeof(engine::LogLine));
    for (const engine::LogLine& line : log) bytes -= double(line.text.capacity());
    for (const auto& scene : The<engine::Scenes>().All()) objects += double(CountObjects(scene->Roots()));
  }
};

}  // namespace

// One frame of a late wave with 300 units, their views and the battle's screen. It should take under 4 ms.
static void LateWaveFrame(benchmark::State& state) {
  app::PlayedGame game({.player = TestPlayer::Late});
  game.WaitForHome();
  CrowdTheLastLocation();
  game.StartBattle(int32_t(The<MapsDataConfig>().locations.size()) - 1);
  const Filter<UnitTag, Health> units(TheWorld(), Exclude<DeadTag>());
  auto step = [&] {
    for (auto unit : units) {  // nobody falls, or their number would change
      Health& health = unit.Get<Health>();
      health.totalValue = health.currentValue = 1e6f;
    }
    game.program->Step();
  };
  while (units.Count() < 300) step();
  CreateEntity(TheWorld(), EntityType::Battle).Add<StopEnemySpawnTag>();
  for (auto _ : state) step();
  state.counters["units"] = double(units.Count());
}
BENCHMARK(LateWaveFrame)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(1200);

// From the tap on the battle button to the first enemy. Without a window no wait takes real time, so this is
// the work alone. It should take under a second.
static void TapToFirstEnemy(benchmark::State& state) {
  for (auto _ : state) {
    state.PauseTiming();
    auto game =
        std::make_unique<app::PlayedGame>(app::PlayedGame::Options{.player = TestPlayer::PastTutorial});
    game->WaitForHome();
    state.ResumeTiming();
    game->driver->Tap("Home/Page/Battle");
    game->WaitForBattle();
    game->driver->WaitUntil([] { return !Filter<AITag, UnitWaveInfo>(TheWorld()).IsEmpty(); }, "an enemy");
    state.PauseTiming();
    game = nullptr;
    state.ResumeTiming();
  }
}
BENCHMARK(TapToFirstEnemy)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(5);

// The first location from its start to its result.
static void WholeBattle(benchmark::State& state) {
  double played = 0;
  for (auto _ : state) {
    state.PauseTiming();
    auto game = std::make_unique<app::PlayedGame>();
    game->StartBattle(0);
    const double start = The<engine::Clock>().Time();
    state.ResumeTiming();
    game->PlayBattle();
    state.PauseTiming();
    played += The<engine::Clock>().Time() - start;
    game = nullptr;
    state.ResumeTiming();
  }
  state.counters["times_real_time"] = benchmark::Counter(played, benchmark::Counter::kIsRate);
}
BENCHMARK(WholeBattle)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(3);

// What has grown between the 18th battle and the 50th. Each is the same battle, so that pools need no more,
// and by then every window that follows a battle has been made. Some 8 KB a battle are new words in the
// fonts' cache, which has a limit.
static void FiftyBattles(benchmark::State& state) {
  app::PlayedGame game;
  game.WaitForHome();
  The<HellModeState>().SetFirstInfoAlertShowed(true);  // it would cover the home page after a victory
  std::optional<Stock> early;
  int32_t fought = 0;
  for (auto _ : state) {
    The<engine::Random>().Seed(1);
    game.StartBattle(0);
    game.PlayBattle();
    game.CloseBattle();
    if (++fought == 18) early.emplace(game);
  }
  const Stock late(game);
  state.counters["more_bytes"] = late.bytes - early->bytes;
  state.counters["more_entities"] = late.entities - early->entities;
  state.counters["more_objects"] = late.objects - early->objects;
}
BENCHMARK(FiftyBattles)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(50);
