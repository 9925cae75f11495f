#pragma once
#include "game/api/lab_levels.h"
#include "game/api/upgrades.h"
#include "game/bonuses/labs/lab_components.h"
#include "game/bonuses/labs/lab_info.h"
#include "game/bonuses/labs/random_upgrade_timers.h"

namespace Tovaru::Game {

// Owns the laboratories, keeps them in the save, and adds up what they give.
class LabsUpgradeManager final : public ILabsUpgradeManager, public ILabLevels {
 public:
  LabsUpgradeManager(const LabPropertiesConfig& config, MetaState& meta, World& world);

  const LabPropertiesConfig& Config() const { return config; }
  const Models<Components::LabInfo>& Labs() const { return labs; }
  Components::MainLabInfo* MainLab() const { return mainLab.get(); }  // none when its data is unusable
  void CreateEntitiesCache();

  float GetUnitPropertyUpgradePercent(const UnitPropertyKey& key) const override;
  bool IsAvailableLabButton() const override { return mainEntity.Has<Components::MainLabOpenTag>(); }
  bool HasOpenAnyLab() const override { return labs.AnyHas<Components::LabOpenTag>(); }
  int32_t GetUpgradeAvailableCount() const override;
  int32_t LevelsLeftToResearch() const override;

 private:
  void LoadMainLab();
  void Save();

  const LabPropertiesConfig& config;
  MetaState& meta;
  World& world;
  RandomUpgradeTimers randomTimers;  // before the laboratories, whose triggers load into it
  Models<Components::LabInfo> labs;
  std::shared_ptr<Components::MainLabInfo> mainLab;
  Entity mainEntity;
  engine::Bag bag;
};

}  // namespace Tovaru::Game
