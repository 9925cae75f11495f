#include "game/bonuses/labs/labs_upgrade_manager.h"

#include "game/bonuses/labs/lab_values.h"
#include "game/meta/upgrades/meta_state.h"

namespace Tovaru::Game {

using namespace Components;

LabsUpgradeManager::LabsUpgradeManager(const LabPropertiesConfig& config, MetaState& meta, World& world)
    : config(config), meta(meta), world(world), randomTimers(meta) {
  labs.Load(config.labProperties, meta.SavedLabs());
  LoadMainLab();
  CreateEntitiesCache();
  bag += meta.OnBeforeSave().Subscribe([this] { Save(); });
  bag += DI::Offer<ILabLevels>(this);
}

void LabsUpgradeManager::LoadMainLab() {
  try {
    const auto* node = meta.SavedMainLabs().Find(config.id);
    mainLab = std::make_shared<MainLabInfo>(config, node ? &node->data : nullptr);
  } catch (...) {
    engine::LogCaught("The main laboratory stays closed");
  }
}

void LabsUpgradeManager::Save() {
  labs.Save(meta.SavedLabs());
  if (mainLab) meta.SavedMainLabs()[config.id].data = mainLab->CreateSaveData();
}

void LabsUpgradeManager::CreateEntitiesCache() {
  labs.CreateEntities(world);
  for (const auto& lab : labs) lab.entity.Replace(IdMainLab{config.id});
  if (mainEntity.IsAlive()) mainEntity.Add<Destroy>();
  mainEntity = CreateEntity(world, EntityType::Const).Replace(MainLabContainer{mainLab});
}

float LabsUpgradeManager::GetUnitPropertyUpgradePercent(const UnitPropertyKey& key) const {
  float sum = 0;
  for (const auto& lab : labs) {
    const auto* values = lab.entity.TryGet<LabUpgradeValues>();
    if (!values) continue;
    if (const auto at = values->unitPropertyValues.find(key); at != values->unitPropertyValues.end())
      sum += at->second / 100;
  }
  return sum;
}

int32_t LabsUpgradeManager::GetUpgradeAvailableCount() const {
  return int32_t(std::count_if(labs.begin(), labs.end(), [](const Models<LabInfo>::Entry& lab) {
    return CanBeginResearch(lab.entity);
  }));
}

// From the models, as the quests of a new day are drawn before the first frame has reached the entities.
int32_t LabsUpgradeManager::LevelsLeftToResearch() const {
  if (!mainLab || !mainLab->IsOpenLabGlobal()) return 0;
  int32_t left = 0;
  for (const auto& [lab, entity] : labs) {
    if (lab->IsOpenLabGlobal() && entity.Has<LabViewValuesModel>())
      left += lab->MaxLevelUpgrades() - std::max(lab->LevelGlobalUpgrade(), -1);
  }
  return left;
}

}  // namespace Tovaru::Game
