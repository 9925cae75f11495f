/*
 * Keeps how far the player has come in a laboratory and in the building around it, and runs the
 * checks that lead further. The container on an entity first asks for the opening conditions, then
 * climbs level by level, and stores both results in the info that it points to. The info writes
 * them to the save together with the progress of its tasks.
 */
#include "game/bonuses/labs/lab_info.h"

namespace Tovaru::Game::Components {
namespace {

constexpr const char* kIsOpenKey = "isOpenGLab";
constexpr const char* kLevelKey = "LabGlevel";
constexpr int32_t kUnchecked = -2;

// What has opened once stays open, and is not checked again.
template <class TInfo>
bool TryOpen(TInfo& info, Entity entity) {
  if (info.IsOpenLabGlobal()) return true;
  info.ConditionsOpen().Reset(entity, entity, *entity.GetWorld());
  info.SetOpenLabState(CheckAll(info.ConditionsOpen(), entity));
  return info.IsOpenLabGlobal();
}

}  // namespace

LabInfo::LabInfo(const LabPropertyView& data, const engine::Json& saveData) : LevelledInfo(data) {
  level = std::max(saveData[kLevelKey].AsInt(kUnchecked), kUnchecked);
  // A level from 0 on opens the laboratory even if the saved flag is missing.
  isOpen = saveData[kIsOpenKey].AsBool() || level >= 0;
  saved.Load(saveData);
}

void LabInfo::SetupEntity(const std::shared_ptr<LabInfo>& lab, Entity entity) {
  entity.Replace(LabContainer(lab));
  for (const auto& view : lab->Data().components) {
    if (view) view->Create(entity, lab);
  }
}

engine::Json LabInfo::CreateSaveData() const {
  return saved.Save().Set(kIsOpenKey, isOpen).Set(kLevelKey, level);
}

bool LabInfo::IsSpent() const {
  // From -2 or -1 this looks at level 0, from 1 at level 2, and from the top at the top level
  // again. The count is tested because all_of is true for an empty list.
  const Level* next = FindLevel(std::min(std::max(LevelGlobalUpgrade(), -1) + 1, MaxLevelUpgrades()));
  return next && next->rewards.Count() > 0 &&
         std::ranges::all_of(next->rewards, [](const auto& reward) { return reward->IsSpent(); });
}

void LabInfo::RaiseLevelGlobalUpgrade(int32_t reached) {
  // The cap is today's last level, so a saved level above it stays as it is and is not lowered.
  reached = std::min(reached, MaxLevelUpgrades());
  if (reached <= level) return;
  level = reached;
  isOpen = isOpen || level >= 0;
}

void LabInfo::SetLevelGlobalUpgrade(int32_t wanted) {
  level = std::clamp(wanted, kUnchecked, MaxLevelUpgrades());
  isOpen = level >= 0;
}

MainLabInfo::MainLabInfo(const LabPropertiesConfig& config, const engine::Json* saveData)
    : id(config.id), conditionsOpen(saved.Make(config.mainConditions, {})) {
  if (!saveData) return;
  // With a save, a building without conditions is open at once; for a new player it starts closed.
  isOpen = (*saveData)[kIsOpenKey].AsBool() || saved.All().empty();
  saved.Load(*saveData);
}

engine::Json MainLabInfo::CreateSaveData() const { return saved.Save().Set(kIsOpenKey, isOpen); }

bool LabContainer::StartExecutionOpenConditionsProcess(Entity lab) const { return TryOpen(*info, lab); }

// Levels that are reached are not asked again: one that a promo code gave was never paid.
int32_t LabContainer::StartExecutionConditionsLevelProcess(Entity lab) const {
  if (current) current->conditions.Reset(lab, lab, *lab.GetWorld());
  // Turns -2 into -1, which marks the laboratory as checked and lets the loop begin at level 0.
  info->RaiseLevelGlobalUpgrade(-1);
  while (const LabInfo::Level* next = info->FindLevel(info->LevelGlobalUpgrade() + 1)) {
    if (!CheckAll(next->conditions, lab)) break;
    info->RaiseLevelGlobalUpgrade(info->LevelGlobalUpgrade() + 1);
  }
  return info->LevelGlobalUpgrade();
}

void LabContainer::GiveLastingRewards(Entity lab) const {
  // Begins at level 0 on each call, so the lasting rewards of earlier levels are run again too.
  for (int32_t level = 0; level <= info->LevelGlobalUpgrade(); ++level) {
    for (const auto& reward : info->FindLevel(level)->rewards) {
      if (reward->IsLasting()) reward->TryRun(lab);
    }
  }
}

void LabContainer::StartCancelProcess(Entity lab) {
  // If the reward at index 1 of three is at work, two have begun, and they are cancelled from last
  // to first: 1, then 0.
  const size_t begun = current ? std::min(actionTaskIndex + 1, current->rewards.Count()) : 0;
  for (size_t i = begun; i > 0; --i) current->rewards.Item(i - 1).Cancel(lab);
  LeaveLevel(lab);
}

bool MainLabContainer::StartExecutionOpenConditionsProcess(Entity entity) const {
  return TryOpen(*mainLab, entity);
}

}  // namespace Tovaru::Game::Components
