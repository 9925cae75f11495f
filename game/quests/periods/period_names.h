/*
 * Holds the quest periods as a list and turns one into text.
 */
#pragma once
#include "game/core/configs/quests_config.h"

namespace Tovaru::Game::Quests {

inline constexpr std::array kPeriods{QuestPeriodType::Daily, QuestPeriodType::Weekly,
                                     QuestPeriodType::Monthly, QuestPeriodType::OneTime};

// As it stands in saves.
inline std::string NameOf(QuestPeriodType period) {
  // The period's value is the index, so the names must follow the enum's order.
  return std::array{"Daily", "Weekly", "Monthly", "OneTime"}.at(size_t(period));
}

}  // namespace Tovaru::Game::Quests
