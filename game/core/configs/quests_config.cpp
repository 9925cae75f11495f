/*
 * Quest data gets its lookups and checks here: text keys and lists by period, words for enum
 * values, and faults in tasks. The checks are split in two. TriggerData looks at the values that
 * are there, while AvailableTrigger reports tasks where "count" or "rewards" is absent. Both pass
 * over types with a number above the last known one, so a file for a newer game raises no faults
 * for them here. An empty list of faults means that nothing was found.
 */
#include "game/core/configs/quests_config.h"

namespace Tovaru::Game {

std::string_view GetLocalizeKey(QuestPeriodType period) {
  // Without a default case, compilers that check switches over enums can warn when a new period is
  // not handled.
  switch (period) {
    case QuestPeriodType::Daily:
      return "9_Quests/QUEST_DAILY_PERIOD";
    case QuestPeriodType::Weekly:
      return "9_Quests/QUEST_WEEK_PERIOD";
    case QuestPeriodType::Monthly:
      return "9_Quests/QUEST_MONTHLY_PERIOD";
    case QuestPeriodType::OneTime:
      return "9_Quests/QUEST_ONETIME_PERIOD";
  }
  return "";
}

// The parameter has no name because its type alone picks the overload; its value is not used.
engine::NameTable<MainAvailableTriggerType> EnumNames(MainAvailableTriggerType) {
  return {{"None", MainAvailableTriggerType::None},
          {"CheckLocationDailyQuest", MainAvailableTriggerType::CheckLocationDailyQuest}};
}

// A new type needs its line here to be known by its word. IsOfLaterVersion must then compare with
// the new last type, or tasks of the new type go unchecked.
engine::NameTable<QuestTriggerType> EnumNames(QuestTriggerType) {
  return {{"None", QuestTriggerType::None},
          {"BattleLimit", QuestTriggerType::BattleLimit},
          {"KillAnyEnemy", QuestTriggerType::KillAnyEnemy},
          {"KillAnyEnemyBattleLimit", QuestTriggerType::KillAnyEnemyBattleLimit},
          {"TakeSoftInBattleLimit", QuestTriggerType::TakeSoftInBattleLimit},
          {"TakeMetalInBattleLimit", QuestTriggerType::TakeMetalInBattleLimit},
          {"TakeSoftInMine", QuestTriggerType::TakeSoftInMine},
          {"TakeSoftAnySource", QuestTriggerType::TakeSoftAnySource},
          {"AdsView", QuestTriggerType::AdsView},
          {"UpgradeAnyMetaProperty", QuestTriggerType::UpgradeAnyMetaProperty},
          {"UpgradeMetaPropToLevel", QuestTriggerType::UpgradeMetaPropToLevel},
          {"KillBossEnemyBattleLimit", QuestTriggerType::KillBossEnemyBattleLimit},
          {"LoginIntoGameDay", QuestTriggerType::LoginIntoGameDay},
          {"LoginIntoGameEveryDay", QuestTriggerType::LoginIntoGameEveryDay},
          {"OpenMetaGroupProperty", QuestTriggerType::OpenMetaGroupProperty},
          {"UpgradeMetaPropInCategory", QuestTriggerType::UpgradeMetaPropInCategory},
          {"LabAnyUpgrade", QuestTriggerType::LabAnyUpgrade},
          {"UpgradeAnyHeroToLevel", QuestTriggerType::UpgradeAnyHeroToLevel},
          {"KillBossEnemy", QuestTriggerType::KillBossEnemy},
          {"TakeMetal", QuestTriggerType::TakeMetal},
          {"TakeSoft", QuestTriggerType::TakeSoft},
          {"TimeLimit", QuestTriggerType::TimeLimit},
          {"OneTime", QuestTriggerType::OneTime},
          {"KillAnyEnemyBattleMode", QuestTriggerType::KillAnyEnemyBattleMode},
          {"CompleteWaveBattleMode", QuestTriggerType::CompleteWaveBattleMode},
          {"CompleteWavesBattleLimitBattleMode", QuestTriggerType::CompleteWavesBattleLimitBattleMode},
          {"CompleteWavesBattleMode", QuestTriggerType::CompleteWavesBattleMode},
          {"KillBossEnemyBattleMode", QuestTriggerType::KillBossEnemyBattleMode},
          {"KillBossBattleLimitMode", QuestTriggerType::KillBossBattleLimitMode},
          {"KillAnyEnemyBattleLimitMode", QuestTriggerType::KillAnyEnemyBattleLimitMode},
          {"HardModeCompleteLocation", QuestTriggerType::HardModeCompleteLocation}};
}

// The numbers become one JSON list, and that list is the only level: {86400} is stored as
// [[86400]] and read as (*values)[0][0]. In the initializers a name such as values means the
// parameter, which hides the member. The main trigger type stays None.
TriggerData::TriggerData(std::string id, QuestTriggerType type, const std::vector<double>& values,
                         std::optional<std::vector<RewardPtr>> rewards)
    : id(std::move(id)),
      triggerType(type),
      values(std::vector<engine::Json>{engine::Write(values)}),
      rewards(std::move(rewards)) {}

namespace {

// Its quest is left out, whatever else it says.
bool IsOfLaterVersion(QuestTriggerType type) { return type > QuestTriggerType::HardModeCompleteLocation; }

// The others are numbers.
bool IsName(QuestTriggerType type, size_t place) {
  using enum QuestTriggerType;
  // Places count from 0 within one level. For UpgradeMetaPropToLevel, ["x", 5] is right: "x" at
  // place 0 is a name, and 5 at place 1 is checked as a number. UpgradeMetaPropInCategory has them
  // the other way round, as in [5, "x"].
  return type == OpenMetaGroupProperty || (type == UpgradeMetaPropToLevel && place == 0) ||
         (type == UpgradeMetaPropInCategory && place == 1);
}

}  // namespace

std::vector<std::string> TriggerData::FindFaults() const {
  engine::Reading reading;
  if (IsOfLaterVersion(triggerType)) return {};
  // Without "count" the loop has no rounds and nothing is reported here, as a condition may lack
  // it. The vector from value_or lives until the loop ends, so parts can point into it.
  for (const engine::Json& level : values.value_or(std::vector<engine::Json>())) {
    // A level that is a bare value is treated as a list of one, so 5 and [5] are checked alike.
    const auto parts = level.IsList() ? std::span(level.AsList()) : std::span(&level, 1);
    for (size_t place = 0; place < parts.size(); ++place) {
      if (!IsName(triggerType, place))
        engine::ExpectNumber(parts[place], false, engine::kMostNumber, reading);
    }
  }
  std::vector<std::string> faults;
  // The messages speak of a value only, so the member's name is put in front.
  for (const engine::Fault& fault : reading.faults) faults.push_back("\"count\": " + fault.message);
  return faults;
}

std::vector<std::string> AvailableTrigger::FindFaults() const {
  std::vector<std::string> faults;
  // Only tasks are checked, because conditions in triggers pay nothing and need no "rewards".
  for (const TriggerData& task : tasks) {
    if (IsOfLaterVersion(task.triggerType)) continue;
    // One task can give both faults. What counts is that the member is absent: an empty list
    // passes here.
    if (!task.values) faults.push_back("the task \"" + task.id + "\" lacks its \"count\"");
    if (!task.rewards) faults.push_back("the task \"" + task.id + "\" lacks its \"rewards\"");
  }
  return faults;
}

// The span points into this config's own vector, so it must not outlive the config or a change to
// that list.
std::span<const QuestData> QuestsConfig::GetQuests(QuestPeriodType period) const {
  switch (period) {
    case QuestPeriodType::Daily:
      return dailyQuests;
    case QuestPeriodType::Weekly:
      return weeklyQuests;
    case QuestPeriodType::Monthly:
      return monthlyQuests;
    case QuestPeriodType::OneTime:
      return achievementsQuests;
  }
  return {};
}

}  // namespace Tovaru::Game
