// The entity world against plain loops over the same data.
#include <benchmark/benchmark.h>

#include "engine/ecs/filter.h"

using namespace engine;
using namespace engine::ecs;

namespace {

constexpr int kEntities = 10'000;

struct Position {
  float x = 0, y = 0;
};
struct Velocity {
  float x = 0, y = 0;
};
struct Health {
  float current = 0, max = 0;
};
struct UnitTag {};
struct DeadTag {};
struct StunnedTag {};

// Units as a battle has them: between other entities, and with other components beside those that are read.
struct Battle {
  Battle() {
    for (int i = 0; i < kEntities; ++i) {
      float k = float(i);
      world.Create().Add<StunnedTag>();
      world.Create().Add<UnitTag>().Replace(Position{k, 1}).Replace(Velocity{1, k}).Replace(Health{k, k});
    }
  }
  Context context;
  World world;
};

void PlainLoop(benchmark::State& state) {
  struct Unit {
    Position* position;
    Velocity* velocity;
    Health* health;
  };
  Battle battle;
  std::vector<Unit> units;
  for (Entity unit : Filter<UnitTag>(battle.world)) {
    units.push_back({&unit.Get<Position>(), &unit.Get<Velocity>(), &unit.Get<Health>()});
  }
  for (auto _ : state) {
    float sum = 0;
    for (const Unit& unit : units) sum += unit.position->x * unit.velocity->x + unit.health->current;
    benchmark::DoNotOptimize(sum);
  }
  state.SetItemsProcessed(state.iterations() * kEntities);
}
BENCHMARK(PlainLoop);

void WalkAndReadThree(benchmark::State& state) {
  Battle battle;
  Filter<Position, Velocity, Health, UnitTag> units(battle.world, Exclude<DeadTag>());
  for (auto _ : state) {
    float sum = 0;
    for (auto unit : units) {
      sum += unit.Get<Position>().x * unit.Get<Velocity>().x + unit.Get<Health>().current;
    }
    benchmark::DoNotOptimize(sum);
  }
  state.SetItemsProcessed(state.iterations() * kEntities);
}
BENCHMARK(WalkAndReadThree);

// The same through handles kept elsewhere, as of targets: each is asked whether it is still alive.
void ReadThreeByHandle(benchmark::State& state) {
  Battle battle;
  std::vector<Entity> units = Filter<UnitTag>(battle.world).ToVector();
  for (auto _ : state) {
    float sum = 0;
    for (Entity unit : units) {
      sum += unit.Get<Position>().x * unit.Get<Velocity>().x + unit.Get<Health>().current;
    }
    benchmark::DoNotOptimize(sum);
  }
  state.SetItemsProcessed(state.iterations() * kEntities);
}
BENCHMARK(ReadThreeByHandle);

// Each turn adds and removes a tag that decides about two filters: two changes.
void ChangeTwoFilters(benchmark::State& state) {
  Battle battle;
  Filter<UnitTag, Position> living(battle.world, Exclude<DeadTag>());
  Filter<UnitTag, DeadTag> dead(battle.world);
  std::vector<Entity> units = living.ToVector();
  size_t next = 0;
  for (auto _ : state) {
    Entity unit = units[next++ % units.size()];
    unit.Add<DeadTag>();
    unit.Remove<DeadTag>();
  }
  state.SetItemsProcessed(state.iterations() * 2);
}
BENCHMARK(ChangeTwoFilters);

void CreateAndDestroy(benchmark::State& state) {
  Battle battle;
  Filter<UnitTag, Position> units(battle.world, Exclude<DeadTag>());
  for (auto _ : state) {
    battle.world.Create().Add<UnitTag>().Replace(Position{1, 2}).Replace(Health{3, 4}).Destroy();
  }
  state.SetItemsProcessed(state.iterations());
}
BENCHMARK(CreateAndDestroy);

}  // namespace
