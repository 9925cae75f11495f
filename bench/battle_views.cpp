// One frame of the main loop with the real views, without painting: the castle and so many enemies around it,
// who walk, turn, strike and flash, but never die. The aim is 4 ms for 300.
#include <benchmark/benchmark.h>

#include "engine/core/random.h"
#include "game/battle/combat/stats/stats.h"
#include "game/battle/testing/staged_battle.h"

namespace Tovaru::Game {
namespace {

using namespace Components;

class Siege final : public StagedBattleTest {
 public:
  explicit Siege(int64_t count) {
    const std::array kinds{"units/goblin", "units/runner", "units/thrower", "units/brute"};
    for (const char* kind : kinds) Preload(Kind(kind), kEnemy);
    Stage("units/castle", {0, 0}, kPlayer).Add<MainCastleTag>().Replace(Health(kEndless));
    auto& random = The<engine::Random>();
    for (int64_t i = 0; i < count; ++i) {
      const float angle = random.Range(0.0f, 2 * engine::kPi), distance = random.Range(4.0f, 16.0f);
      const Vec2 place = Vec2{std::cos(angle), std::sin(angle)} * distance;
      AddUnit(Kind(kinds[size_t(i) % kinds.size()]), place, kEnemy).Replace(Health(kEndless));
    }
    Play(3);
  }
  void Frame() { Step(); }

 private:
  static constexpr float kEndless = 1e9f;
  void TestBody() override {}
};

void FrameWithViews(benchmark::State& state) {
  Siege siege(state.range(0));
  for (auto _ : state) siege.Frame();
}
BENCHMARK(FrameWithViews)->Arg(100)->Arg(300)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
}  // namespace Tovaru::Game
