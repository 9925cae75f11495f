#pragma once
#include "game/api/lab_levels.h"
#include "game/api/upgrades.h"
#include "game/bonuses/labs/lab_components.h"
#include "game/bonuses/labs/lab_info.h"
#include "game/bonuses/labs/random_upgrade_timers.h"
#include "game/meta/currencies/purchase.h"

namespace Tovaru::Game {

class MetaCurrencyManager;

// Owns the laboratories, keeps them in the save, sells their researches, and adds up what they give.
class LabsUpgradeManager final : public ILabsUpgradeManager, public ILabLevels {
 public:
  LabsUpgradeManager(const LabPropertiesConfig& config, MetaState& meta, World& world);

  const LabPropertiesConfig& Config() const { return config; }
  const Models<Components::LabInfo>& Labs() const { return labs; }
  Components::MainLabInfo* MainLab() const { return mainLab.get(); }  // none when its data is unusable
  void CreateEntitiesCache();

  PurchaseCheck CheckResearch(Entity lab) const;
  bool BeginResearch(Entity lab);
  PurchaseCheck CheckAcceleration(Entity lab) const;
  bool EndResearch(Entity lab);     // before its time
  bool HasRoomForResearch() const;  // not as many run as may

  float GetUnitPropertyUpgradePercent(const UnitPropertyKey& key) const override;
  bool IsAvailableLabButton() const override { return mainEntity.Has<Components::MainLabOpenTag>(); }
  bool HasOpenAnyLab() const override { return labs.AnyHas<Components::LabOpenTag>(); }
  int32_t GetUpgradeAvailableCount() const override;
  int32_t LevelsLeftToResearch() const override;

 private:
  void LoadMainLab();
  void Save();
  bool Pay(const PurchaseCheck& check);

  const LabPropertiesConfig& config;
  MetaState& meta;
  World& world;
  RandomUpgradeTimers randomTimers;  // before the laboratories, whose triggers load into it
  Models<Components::LabInfo> labs;
  std::shared_ptr<Components::MainLabInfo> mainLab;
  Entity mainEntity;
  LazyInject<MetaCurrencyManager> money;
  engine::Bag bag;
};

}  // namespace Tovaru::Game
