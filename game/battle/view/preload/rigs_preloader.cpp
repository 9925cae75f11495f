/*
 * Finds out which looks a battle needs, loads them and keeps them by id. A preload gathers the
 * looks of its units, of the player's tower and of the castle and defenders of a battle in
 * progress, then asks for all of them. An id without a look gives null, which passes through the
 * list and ends as an empty result, so nothing filters it out on the way.
 */
#include "game/battle/view/preload/rigs_preloader.h"

#include "foundation/base/di.h"
#include "game/api/battle.h"
#include "game/battle/combat/units/looks.h"

namespace Tovaru::Game {

using namespace Components;

const RigData* RigsPreloader::GetRigData(const UnitInfo& unit) const {
  if (const RigData* own = GetRigData(unit.rigId)) return own;
  return unit.blueprint.HasData() ? GetRigData(DefaultRigIdOf(unit.blueprint.Data())) : nullptr;
}

engine::Task<std::shared_ptr<const RigInfo>> RigsPreloader::GetRigInfoAsync(const RigData* data) {
  if (!data) return {};
  const auto known = rigInfos.find(data->id);
  // A load that is still running has not failed, so those who ask meanwhile get the same task.
  // Only a failed one is replaced.
  if (known != rigInfos.end() && !known->second.HasFailed()) return known->second;
  return rigInfos[data->id] = Load(data);
}

engine::Task<std::shared_ptr<const RigInfo>> RigsPreloader::Load(const RigData* data) {
  // Stays empty when the configuration names no asset for it, and the look is then loaded without
  // one.
  engine::Ref<IClickTarget> clickTarget;
  if (!battleConfig.clickTargetAsset.empty()) {
    const auto pattern = co_await shelf.Load(battleConfig.clickTargetAsset);
    clickTarget = pattern->Find<IClickTarget>();
  }
  co_return co_await RigInfo::Load(data, &viewConfig, clickTarget, &shelf.Root());
}

std::vector<const RigData*> RigsPreloader::LooksOf(const UnitInfos& units) const {
  // The list may name a look twice; the second request gets the task of the first.
  std::vector<const RigData*> looks{GetRigData(PlayerTowerRigId())};
  const auto* state = FindThe<IGameState>();
  if (const BattleProgress* battle = state ? state->GetBattleInfo() : nullptr) {
    looks.push_back(GetRigData(battle->castleUnitRigId));
    looks.push_back(GetRigData(battle->castleRigId));
  }
  for (const auto& unit : units) {
    looks.push_back(GetRigData(*unit));
    if (!unit->blueprint.HasData()) continue;
    if (const auto* slot = unit->blueprint.Data().GetComponent<EquipSlotUnitRigComponent>())
      looks.push_back(GetRigData(slot->idRig));
  }
  return looks;
}

engine::Task<> RigsPreloader::Preload(UnitInfos units) {
  std::vector<engine::Task<std::shared_ptr<const RigInfo>>> loading;
  // All looks are asked for before the first wait, so that one slow load does not hold back the
  // start of the others.
  for (const RigData* look : LooksOf(units)) loading.push_back(GetRigInfoAsync(look));
  for (const auto& each : loading) co_await each;
}

}  // namespace Tovaru::Game
