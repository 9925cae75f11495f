// With 100 configured quests, half of them achievements, which all run at once. The aims are 20 µs for a kill
// and 0.2 ms for a pass over all of them.
#include <benchmark/benchmark.h>

#include "game/quests/testing/quest_testing.h"

namespace Tovaru::Game::Quests {
namespace {

class HundredQuests final : public QuestTest {
 public:
  HundredQuests() {
    const std::pair<int, const char*> kinds[] = {
        {2, "[2e9]"}, {3, "[[2e9, 9]]"}, {18, "[2e9]"}, {23, "[[2e9, 2]]"}, {26, "[[99, 3]]"},
        {7, "[1e9]"}, {8, "[99]"},       {12, "[99]"},  {13, "[99]"},       {17, "[99]"}};
    const QuestPeriodType periods[] = {Daily,   Daily,   Daily,   Weekly,  Monthly,
                                       OneTime, OneTime, OneTime, OneTime, OneTime};
    int group = 0;
    for (QuestPeriodType period : periods) {
      std::vector<TriggerData> tasks;
      for (const auto& [type, count] : kinds) tasks.push_back(Task(std::to_string(type), type, count));
      Offer(period, tasks, period == Daily ? std::optional(group++) : std::nullopt);
    }
    Quests();
  }
  void OneKill() { Kill(1); }
  void Pass() { Quests().ExecuteAllQuests(); }

 private:
  void TestBody() override {}
};

void KillEvent(benchmark::State& state) {
  HundredQuests quests;
  for (auto _ : state) quests.OneKill();
}
BENCHMARK(KillEvent)->Unit(benchmark::kMicrosecond);

void PassOverAllQuests(benchmark::State& state) {
  HundredQuests quests;
  for (auto _ : state) quests.Pass();
}
BENCHMARK(PassOverAllQuests)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Tovaru::Game::Quests
