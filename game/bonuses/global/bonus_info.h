#pragma once
#include "game/bonuses/global/bonus_blueprint.h"

namespace Tovaru::Game::Components {

// One global bonus. It keeps no level: that is on its entity, and its conditions save what they need.
class GBonusInfo final : public LevelledInfo<BonusPropertyView, ConditionBonusTask, BonusUpgradeLevelTask> {
 public:
  GBonusInfo(const BonusPropertyView& data, const engine::Json& saveData);
  static void SetupEntity(const std::shared_ptr<GBonusInfo>& bonus, Entity entity);
  engine::Json CreateSaveData() const { return saved.Save(); }

  const TasksContainer<ConditionBonusTask>& CancelCondition() const { return cancelCondition; }
  template <class T>
  T* GetCancelCondition() const {
    return FindTask<T>(cancelCondition);
  }

 private:
  TasksContainer<ConditionBonusTask> cancelCondition;
};

// Makes an entity a bonus.
class GBonusContainer final : public LevelRun<GBonusInfo> {
 public:
  using LevelRun::LevelRun;
  const GBonusInfo& Bonus() const { return *info; }

  bool StartCheckPrepareToActivate() const;  // it may be shown while it is closed; this checks nothing
  bool StartExecutionCheckActivateProcess(Entity bonus) const;
  bool StartCheckCancelToActivate(Entity bonus) const;  // true keeps it open

  // The highest level that has no conditions or one that holds; -1 without such a level.
  int32_t StartExecutionConditionsLevelProcess(Entity bonus) const;
  bool RewardCheckCancelContainer(int32_t level, Entity bonus) const;  // all its conditions hold

  void StartCancelRewardProcess(Entity bonus);  // takes back what the current level gave
  void CancelConditions(Entity bonus) const;    // those of all three kinds
};

}  // namespace Tovaru::Game::Components
