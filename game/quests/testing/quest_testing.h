/*
 * Lets a test drive the quest manager with a few short calls. A test describes the player in facts
 * and the quests in config, and the manager and its state are built on top of both when first
 * asked for. Events then go in through Kill or the manager itself, and progress comes out through
 * Label, IsDone and Take. The host refers to facts instead of copying it, so a change made there
 * is seen by running quests at once.
 */
#pragma once
#include "engine/core/format.h"
#include "game/quests/model/quest.h"
#include "game/quests/quests_manager.h"
#include "game/quests/quests_state.h"
#include "game/quests/testing/test_host.h"
#include "game/testing/manager_testing.h"

namespace Tovaru::Game::Quests {

// The quests alone, in a game that is what `facts` says. A daily quest pays 7 with every reward.
//
//   Offer(Daily, {Task("a", 2, "[10, 25]", {100, 200})});
//   Kill(13);
//   EXPECT_EQ(Label("a"), "10/10");
class QuestTest : public ManagerTest {
 protected:
  using enum QuestPeriodType;
  using Ids = std::vector<std::string>;
  using Amounts = std::vector<double>;

  // Each amount in gold becomes one reward, read from JSON in the same way as configured ones. The
  // text in count must be a JSON list, one element for each phase: "[10, 25]" is a task with two.
  static TriggerData Task(std::string id, int type, std::string_view count, const Amounts& gold = {1}) {
    TriggerData task;
    task.id = std::move(id);
    task.triggerType = QuestTriggerType(type);
    task.values = engine::Json::Parse(count).AsList();
    task.rewards.emplace();
    for (double amount : gold) {
      task.rewards->push_back(engine::Read<RewardPtr>(engine::Json::Object({{"amount", amount}})));
    }
    return task;
  }
  std::vector<QuestData>& Groups(QuestPeriodType period) {
    // Indexed by the number of the period, so this order has to follow the enum.
    return *std::array{&config.dailyQuests, &config.weeklyQuests, &config.monthlyQuests,
                       &config.achievementsQuests}[size_t(period)];
  }
  // One more group, before the quests are first asked for.
  void Offer(QuestPeriodType period, std::vector<TriggerData> tasks, std::optional<int> location = {}) {
    QuestData group{"g" + std::to_string(Groups(period).size()), {{}, std::move(tasks)}};
    if (location) {
      // The condition is built as a task with a placeholder value, which the location then
      // replaces. Its main type is what makes it a check of the location.
      auto& condition = group.availableTriggers.triggers.emplace_back(Task("at", 0, "[0]"));
      condition.mainTriggerType = MainAvailableTriggerType::CheckLocationDailyQuest;
      condition.values->front() = *location;
    }
    Groups(period).push_back(std::move(group));
  }

  QuestsState& Saved() { return State<QuestsState>(std::make_unique<TestHost>(facts)); }
  QuestsManager& Quests() { return Manager<QuestsManager>(Saved(), Time()); }
  Quest& Find(const std::string& task) {
    // The state has its quests only once the manager exists, so the manager is asked for before
    // the lists are read.
    Quests();
    for (QuestPeriodType period : {Daily, Weekly, Monthly, OneTime}) {
      for (Quest* quest : Saved().QuestsByPeriod(period)) {
        if (quest->Tasks().Id() == task + "_progress") return *quest;
      }
    }
    throw std::logic_error("No quest has the task " + task);
  }
  Ids Running(QuestPeriodType period) {
    Quests();
    Ids tasks;
    for (const Quest* quest : Saved().QuestsByPeriod(period)) {
      const std::string& id = quest->Tasks().Id();
      // Cuts at the last underscore, so a task id that has underscores of its own comes back
      // whole.
      if (quest->IsProgress()) tasks.push_back(id.substr(0, id.rfind('_')));
    }
    return tasks;
  }
  const ProgressQuestsTrigger& TaskOf(const std::string& task) {
    return *Find(task).Tasks().Triggers().at(0);
  }
  std::string Label(const std::string& task) { return TaskOf(task).GetProgressText(); }
  bool IsDone(const std::string& task) { return Find(task).IsAvailableTakeRewards(); }
  Amounts Take(const std::string& task) {
    // Clears earlier payments first, so the result holds only what this call paid, and is empty if
    // it paid nothing.
    facts.paid.clear();
    Find(task).TryTakeRewards();
    return facts.paid;
  }

  void PassAt(int64_t time) {
    // Builds the manager at the old time if there is none yet; otherwise the quests would start at
    // the new time and no time would have passed for them.
    Quests();
    facts.now = time;
    Quests().ExecuteAllQuests();
  }
  void Kill(int32_t kills, bool bosses = false, BattleType mode = BattleType::None) {
    using namespace EventArgsKeys::KillEnemy;
    Quests().ExecuteQuests(true, EventKeys::killEnemy,
                           {{count, kills}, {isBoss, bosses}, {battleMode, mode}});
  }

  TestFacts facts;
  QuestsConfig& config = Config<QuestsConfig>(R"({ "quests_parameters": {
    "take_count_daily": 4, "take_count_weekly": 2, "take_count_monthly": 2, "ads_time_reset": 3600,
    "condition_open_location": 1, "daily_additional_reward": { "amount": 7 } } })");
};

}  // namespace Tovaru::Game::Quests
