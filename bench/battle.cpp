// One frame of a battle that never ends: two armies that stand among each other, arrows in the air, and
// effects that begin and run out. Whoever falls is replaced at the edge and walks in. Its size is the number
// of units; the aim is 2 ms for 300.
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
  "components": [{ "type": "Health", "value": 60 }, { "type": "Power", "value": 10 }, { "type": "MovementSpeed", "value": 2 }],
  "skills": ["skills/blow"], "actionsOnMove": "lists/approach" })";

// Slow arrows, so that many are in the air.
constexpr const char* kArcher = R"({
  "components": [{ "type": "Health", "value": 60 }, { "type": "Power", "value": 10 }, { "type": "MovementSpeed", "value": 2 }],
  "skills": ["skills/bow_shot"], "actionsOnMove": "lists/approach",
  "overrides": [{ "id": "pace", "field": "time", "value": 0.5 }, { "id": "flight", "field": "value", "value": 0.35 }] })";

class Battle final : public BattleTest {
 public:
  // The side grows with the root of the count, so the crowd is equally dense at each size: 300
  // units get a half of about 13, which is 2.25 squares for each.
  explicit Battle(int64_t count) : half(std::sqrt(float(count)) * 0.75f) {
    // Ten nodes more than the field is wide: 35 for 300 units.
    const int32_t nodes = int32_t(half * 2) + 10;
    location.ground.SetGround(engine::paths::Grid(nodes, nodes, 1, {0, 0}, [](Vec2) { return true; }));
    for (int64_t i = 0; i < count; ++i) {
      units.push_back(Recruit(size_t(i), {random.Range(-half, half), random.Range(-half, half)}));
    }
    for (int i = 0; i < 300; ++i) Step();  // until as many come as go
    // Those who fell while the battle settled do not count for the measured frames.
    fallen = 0;
  }
  void Step() {
    for (size_t i = 0; i < units.size(); ++i) {
      if (units[i].IsAlive()) continue;
      // The newcomer takes the index of the fallen, and with it his army and kind, so both armies
      // keep their size. Even ones enter at the left edge, odd ones at the right.
      units[i] = Recruit(i, {i % 2 == 0 ? -half : half, random.Range(-half, half)});
      ++fallen;
    }
    StrengthenSome();
    Tick(kFrame);
  }
  int64_t fallen = 0;
  double Projectiles() const { return double(projectiles.Count()); }
  double Effects() const { return double(effects.Count()); }

 private:
  // The base is a test fixture that asks for a body; here the benchmark drives it through Step
  // instead.
  void TestBody() override {}

  Entity Recruit(size_t number, Vec2 place) {
    // The pattern repeats after six: 0 and 3 are archers, one for each army, and the other four
    // are two fighters for each.
    return AddUnit(number % 3 == 0 ? *archer : *fighter, place, number % 2 == 0 ? kPlayer : kEnemy);
  }
  void StrengthenSome() {
    // One unit in a hundred each frame: with 300 that is 3, and 540 effects begin in the 180
    // frames that one lasts. Below 100 units there are none.
    for (size_t i = 0; i < units.size() / 100; ++i) {
      // One skill serves all of them, so its target is replaced before each run.
      skill.Replace(SelectedTargets{{units[size_t(random.Range(0, int32_t(units.size())))]}});
      strengthen->Execute(caster, skill, world);
    }
  }

  static constexpr float kFrame = 1.0f / 60;
  float half;  // of the field's width
  engine::Random& random = The<engine::Random>();
  const UnitBlueprintData* fighter = Define<UnitBlueprintData>(kFighter, "fighter");
  const UnitBlueprintData* archer = Define<UnitBlueprintData>(kArcher, "archer");
  std::shared_ptr<ActionTask> strengthen = Create<ActionTask>(
      R"({ "type": "CreateEffectsContainer", "effectType": "Buff", "duration": 3, "effects": [{ "type": "Power", "percent": 1 }] })");
  Entity caster = AddEntity();
  // Needs the caster, so it has to stay declared after it.
  Entity skill = AddSkill(caster);
  std::vector<Entity> units;
  Filter<ProjectileTag> projectiles{world};
  Filter<EffectsContainer> effects{world};
};

void Frame(benchmark::State& state) {
  Battle battle(state.range(0));
  double shots = 0;
  // Read after the battle has been built and has settled, so only the allocations of measured
  // frames count.
  const int64_t before = allocations;
  for (auto _ : state) {
    battle.Step();
    shots += battle.Projectiles();
  }
  state.counters["allocations"] =
      benchmark::Counter(double(allocations - before), benchmark::Counter::kAvgIterations);
  state.counters["fallen"] = benchmark::Counter(double(battle.fallen), benchmark::Counter::kAvgIterations);
  // The arrows in the air are summed after each frame, so this is their mean number and not how
  // many were shot.
  state.counters["projectiles"] = benchmark::Counter(shots, benchmark::Counter::kAvgIterations);
  // Unlike the others no mean, but the number after the last frame.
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
