#pragma once
#include "game/core/configs/rewards.h"

// All quests: "quests_config".
namespace Tovaru::Game {

enum class QuestPeriodType : int32_t { Daily = 0, Weekly = 1, Monthly = 2, OneTime = 3 };

// The key of the period's name; "" for any other number.
std::string_view GetLocalizeKey(QuestPeriodType period);

enum class MainAvailableTriggerType : int32_t { None = 0, CheckLocationDailyQuest = 1 };

enum class QuestTriggerType : int32_t {
  None = 0,
  BattleLimit = 1,
  KillAnyEnemy = 2,
  KillAnyEnemyBattleLimit = 3,
  TakeSoftInBattleLimit = 4,
  TakeMetalInBattleLimit = 5,
  TakeSoftInMine = 6,
  TakeSoftAnySource = 7,
  AdsView = 8,
  UpgradeAnyMetaProperty = 9,
  UpgradeMetaPropToLevel = 10,
  KillBossEnemyBattleLimit = 11,
  LoginIntoGameDay = 12,
  LoginIntoGameEveryDay = 13,
  OpenMetaGroupProperty = 14,
  UpgradeMetaPropInCategory = 15,
  LabAnyUpgrade = 16,
  UpgradeAnyHeroToLevel = 17,
  KillBossEnemy = 18,
  TakeMetal = 19,
  TakeSoft = 20,
  TimeLimit = 21,
  OneTime = 22,
  KillAnyEnemyBattleMode = 23,
  CompleteWaveBattleMode = 24,
  CompleteWavesBattleLimitBattleMode = 25,
  CompleteWavesBattleMode = 26,
  KillBossEnemyBattleMode = 27,
  KillBossBattleLimitMode = 28,
  KillAnyEnemyBattleLimitMode = 29,
  HardModeCompleteLocation = 30
};

// Files may also name the two by their words.
engine::NameTable<MainAvailableTriggerType> EnumNames(MainAvailableTriggerType);
engine::NameTable<QuestTriggerType> EnumNames(QuestTriggerType);

// A task, or a condition for one.
struct TriggerData {
  std::string id;
  QuestTriggerType triggerType{};
  MainAvailableTriggerType mainTriggerType{};
  std::optional<std::vector<engine::Json>> values;  // one for each level: a number or word, or a list of them
  std::optional<std::vector<RewardPtr>> rewards;    // one for each level

  TriggerData() = default;
  // One that code makes: with one level, which has these values.
  TriggerData(std::string id, QuestTriggerType type, const std::vector<double>& values,
              std::optional<std::vector<RewardPtr>> rewards = {});

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("id", self.id, {.required = true});
    field("quest_type", self.triggerType);
    field("main_trigger_type", self.mainTriggerType);
    field("count", self.values);
    field("rewards", self.rewards);
  }
};

struct AvailableTrigger {
  std::vector<TriggerData> triggers;  // conditions for all of the tasks
  std::vector<TriggerData> tasks;     // each is a quest of its own

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("triggers", self.triggers);
    field("tasks", self.tasks, {.required = true});
  }
};

struct QuestData {
  std::string id;  // its own within its period
  AvailableTrigger availableTriggers;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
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

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("take_count_daily", self.takeCountDaily, {.min = 0});
    field("take_count_weekly", self.takeCountWeekly, {.min = 0});
    field("take_count_monthly", self.takeCountMonthly, {.min = 0});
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

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("quests_parameters", self.parameters, {.required = true});
    field("daily_quests", self.dailyQuests);
    field("weekly_quests", self.weeklyQuests);
    field("monthly_quests", self.monthlyQuests);
    field("achievements_quests", self.achievementsQuests);
  }
};

}  // namespace Tovaru::Game
