#pragma once
#include "game/quests/model/quest.h"
#include "game/quests/periods/location_triggers.h"
#include "game/quests/periods/quest_period.h"

namespace Tovaru::Game::Quests {

// Puts periods and their quests together. All that tells a daily quest from an achievement is here.
class QuestsFactory {
 public:
  QuestsFactory(IQuestHost& host, const QuestsParameters& parameters, LocationGates& gates)
      : host(host), parameters(parameters), gates(gates) {}

  std::unique_ptr<QuestPeriod> CreatePeriod(QuestPeriodType type) const;
  // One for each task that can be done, entered in the period.
  std::vector<std::unique_ptr<Quest>> CreateQuests(QuestPeriod& period, const QuestData& data) const;

 private:
  TriggersContainer<MainAvailableQuestsTrigger> CreateAvailableTrigger(const QuestData& data,
                                                                       bool isDaily) const;
  TriggersContainer<ProgressQuestsTrigger> CreateTask(const TriggerData& task, QuestPeriodType period) const;
  static TriggersContainer<ResetQuestsTrigger> CreateResetTrigger(const QuestData& data, QuestPeriod& period,
                                                                  const QuestRewardInfo& reward);

  IQuestHost& host;
  const QuestsParameters& parameters;
  LocationGates& gates;
};

}  // namespace Tovaru::Game::Quests
