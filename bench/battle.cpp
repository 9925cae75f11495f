// One frame of a battle in which nobody dies: two armies that stand among each other, arrows in the air, and
// effects on everybody. Its size is the number of units; the aim is 2 ms for 300.
// What it allocates are new arrows with their skills, and the records of blows and hits. A frame without any
// of these allocates nothing: "quietest".
#include <benchmark/benchmark.h>

#include "bench/allocations.h"
#include "engine/core/random.h"
#include "game/battle/combat/effects/effects.h"
#include "game/battle/combat/projectiles/projectile.h"
#include "game/battle/combat/stats/stats.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/testing/battle_world.h"

namespace Tovaru::Game {
namespace {

using namespace Components;

constexpr const char* kFighter = R"({
  "components": [{ "type": "Health", "value": 1e9 }, { "type": "Power", "value": 10 }, { "type": "MovementSpeed", "value": 2 }],
  "skills": ["skills/blow"], "actionsOnMove": "lists/approach" })";

// Slow arrows, so that many are in the air.
constexpr const char* kArcher = R"({
  "components": [{ "type": "Health", "value": 1e9 }, { "type": "Power", "value": 10 }, { "type": "MovementSpeed", "value": 2 }],
  "skills": ["skills/bow_shot"], "actionsOnMove": "lists/approach",
  "overrides": [{ "id": "pace", "field": "time", "value": 0.5 }, { "id": "flight", "field": "value", "value": 0.35 }] })";

class Battle final : public BattleTest {
 public:
  explicit Battle(int64_t count) {
    const float half = std::sqrt(float(count)) * 0.75f;
    const int32_t nodes = int32_t(half * 2) + 10;
    location.ground.SetGround(engine::paths::Grid(nodes, nodes, 1, {0, 0}, [](Vec2) { return true; }));
    auto& random = The<engine::Random>();
    const auto* fighter = Define<UnitBlueprintData>(kFighter, "fighter");
    const auto* archer = Define<UnitBlueprintData>(kArcher, "archer");
    for (int64_t i = 0; i < count; ++i) {
      const Vec2 place{random.Range(-half, half), random.Range(-half, half)};
      units.push_back(AddUnit(i % 3 == 0 ? *archer : *fighter, place, i % 2 == 0 ? kPlayer : kEnemy));
    }
    AddEffects(count * 5 / 3);
    Tick(kFrame, 300);  // until everybody has found his place
  }
  void Step() { Tick(kFrame); }
  double Projectiles() const { return double(projectiles.Count()); }
  double Effects() const { return double(effects.Count()); }

 private:
  void TestBody() override {}

  void AddEffects(int64_t count) {
    const auto strengthen = Create<ActionTask>(
        R"({ "type": "CreateEffectsContainer", "effectType": "Buff", "effects": [{ "type": "Power", "percent": 1 }] })");
    const Entity skill = AddSkill(units[0]);
    for (int64_t i = 0; i < count; ++i) {
      skill.Replace(SelectedTargets{{units[size_t(i) % units.size()]}});
      strengthen->Execute(units[0], skill, world);
    }
  }

  static constexpr float kFrame = 1.0f / 60;
  std::vector<Entity> units;
  Filter<ProjectileTag> projectiles{world};
  Filter<EffectsContainer> effects{world};
};

void Frame(benchmark::State& state) {
  Battle battle(state.range(0));
  double shots = 0;
  int64_t quietest = INT64_MAX;
  const int64_t before = allocations;
  for (auto _ : state) {
    const int64_t start = allocations;
    battle.Step();
    quietest = std::min(quietest, allocations - start);
    shots += battle.Projectiles();
  }
  state.counters["allocations"] =
      benchmark::Counter(double(allocations - before), benchmark::Counter::kAvgIterations);
  state.counters["quietest"] = double(quietest);
  state.counters["projectiles"] = benchmark::Counter(shots, benchmark::Counter::kAvgIterations);
  state.counters["effects"] = battle.Effects();
  state.SetComplexityN(state.range(0));
}
BENCHMARK(Frame)
    ->Arg(300)
    ->Arg(500)
    ->Arg(1000)
    ->Arg(2000)
    ->Unit(benchmark::kMillisecond)
    ->Complexity(benchmark::oNLogN);

}  // namespace
}  // namespace Tovaru::Game
