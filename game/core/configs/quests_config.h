#pragma once
#include "game/core/configs/rewards.h"

// All quests: "quests_config".
namespace Tovaru::Game {

enum class QuestPeriodType : int32_t { Daily = 0, Weekly = 1, Monthly = 2, OneTime = 3 };

// The key of the period's name; "" for any other number.
std::string_view GetLocalizeKey(QuestPeriodType period);

enum class MainAvailableTriggerType : int32_t { None = 0, CheckLocationDailyQuest = 1 };

enum class QuestTriggerType : int32_t {
  None = 0,                                 // no task has this type
  BattleLimit = 1,                          // holds while fewer battles have begun; no task has this type
  KillAnyEnemy = 2,                         // kill enemies
  KillAnyEnemyBattleLimit = 3,              // kill enemies within some battles
  TakeSoftInBattleLimit = 4,                // earn gold within some battles
  TakeMetalInBattleLimit = 5,               // earn iron within some battles
  TakeSoftInMine = 6,                       // collect gold from the mine
  TakeSoftAnySource = 7,                    // earn gold in battles or collect it from the mine
  AdsView = 8,                              // take extra rewards
  UpgradeAnyMetaProperty = 9,               // buy levels of any property of the castle
  UpgradeMetaPropToLevel = 10,              // buy levels of one property
  KillBossEnemyBattleLimit = 11,            // kill bosses within some battles
  LoginIntoGameDay = 12,                    // come back on some days
  LoginIntoGameEveryDay = 13,               // come back for some days in a row, counted in half days
  OpenMetaGroupProperty = 14,               // open a group of properties
  UpgradeMetaPropInCategory = 15,           // buy levels of properties on one tab of the castle
  LabAnyUpgrade = 16,                       // finish researches
  UpgradeAnyHeroToLevel = 17,               // raise any hero to a level
  KillBossEnemy = 18,                       // kill bosses
  TakeMetal = 19,                           // earn iron in battles
  TakeSoft = 20,                            // earn gold in battles
  TimeLimit = 21,                           // no task has this type
  OneTime = 22,                             // no task has this type
  KillAnyEnemyBattleMode = 23,              // kill enemies in a mode
  CompleteWaveBattleMode = 24,              // reach a wave in a mode
  CompleteWavesBattleLimitBattleMode = 25,  // beat waves in a mode, within some battles
  CompleteWavesBattleMode = 26,             // beat waves in a mode
  KillBossEnemyBattleMode = 27,             // kill bosses in a mode
  KillBossBattleLimitMode = 28,             // kill bosses in a mode, within some battles
  KillAnyEnemyBattleLimitMode = 29,         // kill enemies in a mode, within some battles
  HardModeCompleteLocation = 30             // complete a location in a mode
};

// Files may also name the two by their words.
engine::NameTable<MainAvailableTriggerType> EnumNames(MainAvailableTriggerType);
engine::NameTable<QuestTriggerType> EnumNames(QuestTriggerType);

// A task, or a condition for one.
struct TriggerData {
  std::vector<std::string> FindFaults() const;  // words in "count" where a number belongs

  std::string id;
  QuestTriggerType triggerType{};
  MainAvailableTriggerType mainTriggerType{};
  std::optional<std::vector<engine::Json>> values;  // one for each level: a number or word, or a list of them
  std::optional<std::vector<RewardPtr>> rewards;    // one for each level

  TriggerData() = default;
  // One that code makes: with one level, which has these values.
  TriggerData(std::string id, QuestTriggerType type, const std::vector<double>& values,
              std::optional<std::vector<RewardPtr>> rewards = {});

  static void Fields(auto& self, auto& field) {
    field("id", self.id, {.required = true});
    field("quest_type", self.triggerType);
    field("main_trigger_type", self.mainTriggerType);
    field("count", self.values);
    field("rewards", self.rewards);
  }
};

struct AvailableTrigger {
  std::vector<std::string> FindFaults() const;  // a task that asks for nothing, or pays nothing

  std::vector<TriggerData> triggers;  // conditions for all of the tasks
  std::vector<TriggerData> tasks;     // each is a quest of its own

  static void Fields(auto& self, auto& field) {
    field("triggers", self.triggers);
    field("tasks", self.tasks, {.required = true});
  }
};

struct QuestData {
  std::string id;  // its own within its period
  AvailableTrigger availableTriggers;

  static void Fields(auto& self, auto& field) {
    field("id", self.id, {.required = true});
    field("available_triggers", self.availableTriggers, {.required = true});
  }
};

struct QuestsParameters {
  double takeCountDaily = 0;  // how many the player gets at a time
  double takeCountWeekly = 0;
  double takeCountMonthly = 0;
  int64_t adsTimeReset = 0;           // seconds between two resets by ad
  int32_t conditionOpenLocation = 0;  // from here on there are quests
  RewardPtr dailyAdditionalReward;    // comes with that of every daily quest

  static void Fields(auto& self, auto& field) {
    field("take_count_daily", self.takeCountDaily, {.required = true, .min = 0});
    field("take_count_weekly", self.takeCountWeekly, {.required = true, .min = 0});
    field("take_count_monthly", self.takeCountMonthly, {.required = true, .min = 0});
    field("ads_time_reset", self.adsTimeReset, {.min = 0});
    field("condition_open_location", self.conditionOpenLocation);
    field("daily_additional_reward", self.dailyAdditionalReward);
  }
};

struct QuestsConfig {
  QuestsParameters parameters;
  std::vector<QuestData> dailyQuests, weeklyQuests, monthlyQuests;
  std::vector<QuestData> achievementsQuests;  // of the period OneTime

  std::span<const QuestData> GetQuests(QuestPeriodType period) const;  // empty for any other number

  static void Fields(auto& self, auto& field) {
    field("quests_parameters", self.parameters, {.required = true});
    field("daily_quests", self.dailyQuests);
    field("weekly_quests", self.weeklyQuests);
    field("monthly_quests", self.monthlyQuests);
    field("achievements_quests", self.achievementsQuests);
  }
};

}  // namespace Tovaru::Game
