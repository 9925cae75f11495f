#pragma once
#include "game/quests/model/progress_trigger.h"

namespace Tovaru::Game::Quests {

// By its "quest_type". None, with a line in the log, for a type that names no task.
std::unique_ptr<ProgressQuestsTrigger> CreateProgressTrigger(const TriggerData& data, IQuestHost& host,
                                                             QuestPeriodType period);

}  // namespace Tovaru::Game::Quests
