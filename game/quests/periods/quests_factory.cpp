/*
 * Builds the periods and their quests from the configuration. A period has to exist before its
 * quests, because CreateQuests adds them to it and ties the timed reset triggers to its clock.
 * Each known task becomes a quest of its own, put together from availability conditions, one
 * progress trigger, rewards and reset triggers. On the way, daily locations are registered with
 * the shared gates.
 */
#include "game/quests/periods/quests_factory.h"

#include "game/quests/periods/reset_triggers.h"
#include "game/quests/tasks/task_kinds.h"

namespace Tovaru::Game::Quests {

std::unique_ptr<QuestPeriod> QuestsFactory::CreatePeriod(QuestPeriodType type) const {
  constexpr int64_t kDay = 86400;
  QuestPeriod::Filters filters;
  int64_t timeLimit = 0;
  switch (type) {
    case QuestPeriodType::Daily:
      timeLimit = kDay;
      // The order counts: first what cannot be done goes, then repeated kinds of task, and only
      // then is the number limited. Limiting earlier would let the other steps shrink the draw
      // further. The limit also has to be last because QuestPeriod::Draw asks only the last step
      // whether the draw is lost.
      filters.push_back(std::make_unique<CheckPossibleQuestFilter>());
      filters.push_back(std::make_unique<LimitTaskTypeDailyQuestTrigger>());
      filters.push_back(
          std::make_unique<RandomDailyLimitQuestTrigger>(ConvertItem<int32_t>(parameters.takeCountDaily)));
      break;
    case QuestPeriodType::Weekly:
      timeLimit = 7 * kDay;
      filters.push_back(
          std::make_unique<RandomLimitQuestTrigger>(ConvertItem<int32_t>(parameters.takeCountWeekly)));
      break;
    case QuestPeriodType::Monthly:
      // A flat 30 days, 2592000 seconds, whatever the length of the calendar month.
      timeLimit = 30 * kDay;
      filters.push_back(
          std::make_unique<RandomLimitQuestTrigger>(ConvertItem<int32_t>(parameters.takeCountMonthly)));
      break;
    case QuestPeriodType::OneTime:
      // Without filters IsOffered says yes to every quest. The time limit stays 0, as
      // CreateResetTrigger ties these quests to their reward and not to the clock.
      break;
  }
  return std::make_unique<QuestPeriod>(host, type, PeriodClock(host, timeLimit), std::move(filters));
}

std::vector<std::unique_ptr<Quest>> QuestsFactory::CreateQuests(QuestPeriod& period,
                                                                const QuestData& data) const {
  const bool isDaily = period.Type() == QuestPeriodType::Daily;
  std::vector<std::unique_ptr<Quest>> quests;
  for (const TriggerData& task : data.availableTriggers.tasks) {
    TriggersContainer<ProgressQuestsTrigger> tasks = CreateTask(task, period.Type());
    // AddTrigger drops a null trigger, which shows here as an empty container. Such a container
    // answers yes to everything, so a quest built on it would count as done at once.
    if (tasks.Triggers().empty()) continue;  // of a kind that this version does not know
    auto reward = std::make_unique<QuestRewardInfo>(host, task.rewards.value_or(std::vector<RewardPtr>()),
                                                    isDaily ? parameters.dailyAdditionalReward : nullptr);
    // The parts are initialised from top to bottom, so CreateResetTrigger can use the reward
    // before the pointer is moved into the last one. The move leaves the object in place, so
    // references to it stay valid.
    Quest::Parts parts{.mainAvailable = CreateAvailableTrigger(data, isDaily),
                       .taskAvailableId = task.id + "_T_available",
                       .tasks = std::move(tasks),
                       .resets = CreateResetTrigger(data, period, *reward),
                       .reward = std::move(reward)};
    quests.push_back(std::make_unique<Quest>(data.id, period, std::move(parts)));
    // The period keeps a bare pointer. Growing or returning the vector does not move the quest,
    // but whoever receives it must keep the quest alive while the period uses it.
    period.Add(*quests.back());
  }
  return quests;
}

TriggersContainer<MainAvailableQuestsTrigger> QuestsFactory::CreateAvailableTrigger(const QuestData& data,
                                                                                    bool isDaily) const {
  TriggersContainer<MainAvailableQuestsTrigger> conditions(data.id + "_M_available");
  // TryStart stops at the first no, so while the gates are closed the location conditions below
  // are not asked.
  conditions.AddTrigger(std::make_unique<CheckLocationStaticGlobalQuestTrigger>(gates));
  for (const TriggerData& condition : data.availableTriggers.triggers) {
    if (condition.mainTriggerType != MainAvailableTriggerType::CheckLocationDailyQuest) continue;
    auto location = std::make_unique<CheckLocationDailyQuestTrigger>(condition, gates);
    // This runs once for each task of the same data; the gates keep a set, so a repeated location
    // still counts once among the two current ones.
    if (isDaily) gates.AddDailyLocation(location->LocationIndex());
    conditions.AddTrigger(std::move(location));
  }
  return conditions;
}

TriggersContainer<ProgressQuestsTrigger> QuestsFactory::CreateTask(const TriggerData& task,
                                                                   QuestPeriodType period) const {
  TriggersContainer<ProgressQuestsTrigger> tasks(task.id + "_progress");
  tasks.AddTrigger(CreateProgressTrigger(task, host, period));
  return tasks;
}

TriggersContainer<ResetQuestsTrigger> QuestsFactory::CreateResetTrigger(const QuestData& data,
                                                                        QuestPeriod& period,
                                                                        const QuestRewardInfo& reward) {
  TriggersContainer<ResetQuestsTrigger> resets(data.id + "_reset");
  // TriggersContainer files what a trigger saves under the trigger's id, so a changed suffix would
  // leave existing saves unread.
  const std::string id = resets.Id() + "_1";
  if (period.Type() == QuestPeriodType::OneTime) {
    resets.AddTrigger(std::make_unique<TakeRewardQuestTrigger>(reward));
    resets.AddTrigger(std::make_unique<OneTimeQuestTrigger>(id, reward));
  } else if (period.Type() == QuestPeriodType::Daily) {
    resets.AddTrigger(std::make_unique<DailyTimeQuestTrigger>(id, period.Clock()));
  } else {
    resets.AddTrigger(std::make_unique<TimeQuestTrigger>(id, period.Clock()));
  }
  return resets;
}

}  // namespace Tovaru::Game::Quests
