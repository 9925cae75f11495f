#include <benchmark/benchmark.h>

#include "bench/allocations.h"
#include "engine/paths/pathfinder.h"

namespace engine::paths {
namespace {

// A frame of a crowd that keeps crossing a field with four walls, everybody to the other side and back.
void WalkAndAvoid(benchmark::State& state) {
  const int64_t count = state.range(0);
  const float half = std::sqrt(float(count)) * 1.5f + 5;
  const int32_t nodes = int32_t(half * 2);
  Pathfinder pathfinder;
  pathfinder.SetGround(Grid(nodes, nodes, 1, {}, [&](Vec2 p) {
    const Vec2 fromWall{std::abs(p.x) - half / 2, std::abs(p.y) - half / 2};
    return std::abs(fromWall.x) > 1 || std::abs(fromWall.y) > half / 6;
  }));
  std::vector<std::unique_ptr<Agent>> agents;
  for (int64_t i = 0; i < count; ++i) {
    const float angle = float(i) * 2.4f, distance = half * std::sqrt(float(i + 1) / float(count + 1)) * 0.95f;
    agents.push_back(std::make_unique<Agent>(pathfinder, Vec2{std::cos(angle), std::sin(angle)} * distance));
    agents.back()->speed = 2;
    agents.back()->searchesAgain = true;
  }
  auto frame = [&] {
    for (auto& agent : agents) {
      if (agent->HasReached()) agent->GoTo(-agent->Position());
    }
    pathfinder.Step(1 / 60.0f, 1 / 60.0f);
  };
  for (int32_t i = 0; i < 3000; ++i) frame();  // until every path has had its longest
  const int64_t before = allocations;
  for (auto _ : state) frame();
  state.counters["allocations"] =
      benchmark::Counter(double(allocations - before), benchmark::Counter::kAvgIterations);
}
BENCHMARK(WalkAndAvoid)->Arg(300)->Arg(1000)->Arg(2000)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace engine::paths
