/*
 * Turns the type in a task's data into a live task object. One constant table pairs each type it
 * knows with a maker function and the default TaskKind for that type; CreateProgressTrigger scans
 * it, adjusts a copy of the kind for the period and calls the maker. The makers are instances of
 * one template, so a class such as StorylineKillTask serves several rows that differ in enemies,
 * text key or flags. To support another type, add a row; the lookup itself needs no change.
 */
#include "game/quests/tasks/task_kinds.h"

#include "foundation/base/logger.h"
#include "game/quests/tasks/battle_tasks.h"
#include "game/quests/tasks/day_tasks.h"
#include "game/quests/tasks/hub_tasks.h"

namespace Tovaru::Game::Quests {

namespace {

using Maker = std::unique_ptr<ProgressQuestsTrigger> (*)(const TriggerData&, IQuestHost&, TaskKind);

// The task and what else its constructor takes.
template <class T, auto... own>
std::unique_ptr<ProgressQuestsTrigger> A(const TriggerData& data, IQuestHost& host, TaskKind kind) {
  // Tasks derived from DaysTask are built from data and host alone, so the kind in their row, with
  // the isFeat set for them, is dropped here. Other tasks get the kind and after it the values in
  // own, in the order the row lists them: A<CurrencyTask, kGold, kMine> ends its constructor call
  // with kGold, kMine.
  if constexpr (std::is_base_of_v<DaysTask, T>) {
    return ProgressQuestsTrigger::Make<T>(data, host);
  } else {
    return ProgressQuestsTrigger::Make<T>(data, host, kind, own...);
  }
}

// The maker is a plain function pointer, which lets the whole table be constexpr; what differs
// between rows of one class is therefore fixed in the template arguments of A or carried by kind.
struct TaskRow {
  QuestTriggerType type;
  Maker make;
  TaskKind kind;
};

using enum QuestTriggerType;
using enum Enemies;
// The currency named Battle is the one that the text keys below call metal.
constexpr CurrencyType kGold = CurrencyType::Soft, kMetal = CurrencyType::Battle;

// clang-format off
constexpr TaskRow kTaskRows[] = {
  {BattleLimit, A<StartBattleCountTask>, {"", "control"}},

  {KillAnyEnemy, A<StorylineKillTask, All>, {"9_Quests/QUEST_KILL_ANY_ENEMY_DESC_2", "control"}},
  {KillAnyEnemyBattleLimit, A<StorylineKillTask, All>,
   {"9_Quests/QUEST_KILL_ANY_ENEMY_BATTLE_LIMIT_DESC_2", "kill_control", kLimit}},
  {KillBossEnemy, A<StorylineKillTask, Bosses>, {"9_Quests/QUEST_KILL_BOSS_DESC_2", "kill_control"}},
  {KillBossEnemyBattleLimit, A<StorylineKillTask, Bosses>,
   {"9_Quests/QUEST_KILL_BOSS_IN_BATTLE_LIMIT_DESC_2", "kill_control", kLimit}},

  {KillAnyEnemyBattleMode, A<ModeKillTask, All>,
   {"9_Quests/QUEST_KILL_ANY_ENEMY_BATTLE_MODE_2", "control", kMode}},
  {KillAnyEnemyBattleLimitMode, A<ModeKillTask, All>,
   {"9_Quests/QUEST_KILL_ANY_ENEMY_BATTLE_LIMIT_MODE_2", "control", kLimit | kMode}},
  {KillBossEnemyBattleMode, A<ModeKillTask, Bosses>,
   {"9_Quests/QUEST_KILL_BOSS_BATTLE_MODE_2", "control", kMode}},
  {KillBossBattleLimitMode, A<ModeKillTask, Bosses>,
   {"9_Quests/QUEST_KILL_BOSS_BATTLE_LIMIIT_MODE_2", "control", kLimit | kMode}},
  {CompleteWaveBattleMode, A<BestWaveTask>, {"9_Quests/QUEST_COMPLETE_WAVE_BATTLE_MODE_3", "control", kMode}},
  {CompleteWavesBattleMode, A<TotalWavesTask>, {"9_Quests/QUEST_COMPLETE_WAVES_MODE_3", "control", kMode}},
  {CompleteWavesBattleLimitBattleMode, A<TotalWavesTask>,
   {"9_Quests/QUEST_COMPLETE_WAVES_BATTLE_LIMIT_MODE_3", "waves_control", kLimit | kMode}},
  {HardModeCompleteLocation, A<PassLocationTask>, {"9_Quests/QUEST_HARDMODE_COMPLETE_LOCATION", "control", kMode}},

  {TakeSoft, A<CurrencyTask, kGold, kBattles>, {"9_Quests/QUEST_TAKE_GOLD_DESC", "take_control"}},
  {TakeMetal, A<CurrencyTask, kMetal, kBattles>, {"9_Quests/QUEST_TAKE_METAL_DESC", "take_control"}},
  {TakeSoftInBattleLimit, A<CurrencyTask, kGold, kBattles>,
   {"9_Quests/QUEST_TAKE_GOLD_IN_BATTLE_LIMIT_DESC", "take_control", kLimit}},
  {TakeMetalInBattleLimit, A<CurrencyTask, kMetal, kBattles>,
   {"9_Quests/QUEST_TAKE_METAL_IN_BATTLE_LIMIT_DESC", "take_control", kLimit}},
  {TakeSoftInMine, A<CurrencyTask, kGold, kMine>, {"9_Quests/QUEST_TAKE_SOFT_IN_MINE", "take_control"}},
  {TakeSoftAnySource, A<CurrencyTask, kGold, kBattles | kMine>,
   {"9_Quests/QUEST_TAKE_SOFT_ANY_SOURCE_IN_MINE", "take_control"}},

  {AdsView, A<AdsViewTask>, {"9_Quests/QUEST_ADS_VIEW_DESC", "take_control"}},
  {LabAnyUpgrade, A<LabUpgradesTask>, {"9_Quests/QUEST_LAB_ANY_UPGRADE_QUEST", "control"}},
  {UpgradeAnyMetaProperty, A<AnyUpgradesTask>, {"9_Quests/QUEST_UPGRADE_ANY_META_PROP_DESC", "control"}},
  {UpgradeMetaPropInCategory, A<CategoryUpgradesTask>, {"9_Quests/QUEST_UPGRADE_META_PROP_IN_CATEGORY", "control"}},
  {UpgradeMetaPropToLevel, A<PropertyLevelTask>, {"9_Quests/QUEST_UPGRADE_META_PROP_TO_LEVEL_DESC", "control"}},
  {OpenMetaGroupProperty, A<OpenGroupTask>, {"9_Quests/QUEST_OPEN_META_GROUP_PROPERTY", "isOpen"}},
  {UpgradeAnyHeroToLevel, A<HeroLevelTask>, {"9_Quests/QUEST_UPGRADE_ANY_HERO_TO_LEVEL", "control"}},

  {LoginIntoGameDay, A<StartGameDayQuestTrigger>, {}},
  {LoginIntoGameEveryDay, A<StartGameEveryDayQuestTrigger>, {}},
};
// clang-format on

}  // namespace

std::unique_ptr<ProgressQuestsTrigger> CreateProgressTrigger(const TriggerData& data, IQuestHost& host,
                                                             QuestPeriodType period) {
  // The first row with the type wins, so a second row for the same type would never be reached.
  for (const TaskRow& row : kTaskRows) {
    if (row.type != data.triggerType) continue;
    // A copy, because the table is constant and isFeat depends on the caller: the same type is a
    // feat when it is offered as OneTime and not when it is Daily.
    TaskKind kind = row.kind;
    kind.isFeat = period == QuestPeriodType::OneTime;
    return row.make(data, host, kind);
  }
  // Reached only when the loop found no row. The caller gets null and has to check for it before
  // using the task.
  DebugUtils::Error(data.id, engine::Format("There are no tasks of \"quest_type\" {0}", data.triggerType));
  return nullptr;
}

}  // namespace Tovaru::Game::Quests
