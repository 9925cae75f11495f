#pragma once
#include "game/bonuses/labs/lab_blueprint.h"

namespace Tovaru::Game::Components {

// One laboratory, and how far the player has come in it.
class LabInfo final : public LevelledInfo<LabPropertyView, ConditionLabTask, LabUpgradeLevelTask> {
 public:
  LabInfo(const LabPropertyView& data, const engine::Json& saveData);
  static void SetupEntity(const std::shared_ptr<LabInfo>& lab, Entity entity);
  engine::Json CreateSaveData() const;

  bool IsOpenLabGlobal() const { return isOpen; }
  void SetOpenLabState(bool open) { isOpen = open; }

  // The index of the highest level reached; -1 for none, -2 before the first check.
  int32_t LevelGlobalUpgrade() const { return std::min(level, MaxLevelUpgrades()); }
  bool IsSpent() const;         // the next level, or at the top the last one, has nothing left to give
  int32_t LevelsLeft() const {  // that are worth a research
    return IsSpent() ? 0 : MaxLevelUpgrades() - std::max(LevelGlobalUpgrade(), -1);
  }
  void RaiseLevelGlobalUpgrade(int32_t reached);  // never lowers it, and never closes
  void SetLevelGlobalUpgrade(int32_t wanted);     // for promo codes; it is open from level 0 on, else closed

 private:
  int32_t level = -2;  // as saved, which may be above today's last one
  bool isOpen = false;
};

// The building that all laboratories are in.
class MainLabInfo {
 public:
  MainLabInfo(const LabPropertiesConfig& config, const engine::Json* saveData);  // none for a new player
  MainLabInfo(const MainLabInfo&) = delete;
  engine::Json CreateSaveData() const;

  int32_t Id() const { return id; }
  const TasksContainer<ConditionLabTask>& ConditionsOpen() const { return conditionsOpen; }
  std::span<const SavedTasks::Entry> SaveComponents() const { return saved.All(); }
  bool IsOpenLabGlobal() const { return isOpen; }
  void SetOpenLabState(bool open) { isOpen = open; }

 private:
  int32_t id;
  SavedTasks saved;
  TasksContainer<ConditionLabTask> conditionsOpen;
  bool isOpen = false;
};

// Makes an entity a laboratory.
class LabContainer final : public LevelRun<LabInfo> {
 public:
  using LevelRun::LevelRun;
  const LabInfo& Lab() const { return *info; }

  bool StartExecutionOpenConditionsProcess(Entity lab) const;
  int32_t StartExecutionConditionsLevelProcess(Entity lab) const;  // the level up to which all are complete
  void GiveLastingRewards(Entity lab) const;                       // of all those levels
  void StartCancelProcess(Entity lab);
};

struct MainLabContainer {
  bool StartExecutionOpenConditionsProcess(Entity entity) const;
  std::shared_ptr<MainLabInfo> mainLab;
};

}  // namespace Tovaru::Game::Components
