// One frame of the hub with 30 bonuses and 20 laboratories in which nothing changes. A third of the bonuses
// is in force, and every laboratory has a level. The aim is 30 µs, and no allocation.
#include <benchmark/benchmark.h>

#include "bench/allocations.h"
#include "engine/core/text.h"
#include "game/bonuses/testing/bonuses_testing.h"

namespace Tovaru::Game {
namespace {

constexpr const char* kBonuses[]{
    R"("conditions": [{ "type": "AdsView", "id": "ad" }], "levelsUpgrades": [[]])",
    R"("levelsUpgrades": [{ "conditions": [{ "type": "Location", "locationIndex": 1 }] }])",
    R"("cancelConditions": [{ "type": "Timer", "id": "timer", "time": 1e6 }],
       "levelsUpgrades": [[{ "type": "AllCurrency", "percentApply": 10 }]])"};

constexpr const char* kLab = R"("components": [{ "type": "UnitPropertyView" }], "levelsUpgrades": [
    [{ "type": "UnitUpgrade", "key": "damage", "percent": 5 }],
    { "conditions": [{ "type": "PayCurrency", "id": "pay", "value": 100 }, { "type": "Timer", "id": "timer", "time": 60 }] }])";

class Hub final : public BonusesTest {
 public:
  Hub() {
    std::vector<std::string> bonuses, labs;
    const auto named = [](int id, const char* rest) {
      return engine::Format(R"({{ "id": "{0}", {1} }})", id, rest);
    };
    for (int i = 0; i < 30; ++i) bonuses.push_back(named(i, kBonuses[i % 3]));
    for (int i = 0; i < 20; ++i) labs.push_back(named(i, kLab));
    DefineBonuses(engine::Join(bonuses, ","));
    DefineLabs(engine::Join(labs, ","));
    Tick(10);
  }
  using BonusesTest::Game;

 private:
  void TestBody() override {}
};

void QuietFrame(benchmark::State& state) {
  Hub hub;
  Systems::GameSystems& game = hub.Game();
  const int64_t before = allocations;
  for (auto _ : state) game.Tick();
  const int64_t made = allocations - before;
  state.counters["allocations"] = benchmark::Counter(double(made), benchmark::Counter::kAvgIterations);
}
BENCHMARK(QuietFrame)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Tovaru::Game
