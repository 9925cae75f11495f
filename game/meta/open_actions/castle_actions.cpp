/*
 * Changes how the player's castle looks and times those changes. The actions that touch the world
 * look up the living buildings of one kind, then either post an entity that asks for a skin or
 * call the castle looks directly. Rigs go into the player's state, which later decides whether a
 * loaded look is still wanted.
 */
#include "game/meta/open_actions/castle_actions.h"

#include "engine/core/wait.h"
#include "game/api/battle_flow.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/identity.h"
#include "game/battle/ecs/game_systems.h"
#include "game/meta/upgrades/upgrade_events.h"

namespace Tovaru::Game {

namespace {

std::vector<Entity> LivingBuildings(Building kind) {
  using namespace Components;
  struct Buildings {
    Filter<CastleTag, PlayerTag> living{Exclude<DeadTag>()};
  };
  std::vector<Entity> found;
  auto* game = FindThe<Systems::IGameController>();
  if (!game) return found;
  for (Entity each : game->GetWorld().Shared<Buildings>().living) {
    // Whatever lacks MainCastleTag counts as a tower.
    if (kind == (each.Has<MainCastleTag>() ? Building::MainCastle : Building::Tower)) found.push_back(each);
  }
  return found;
}

engine::Task<> WaitInBattleTime(float seconds, engine::CancelToken token) {
  co_await engine::Delay(seconds, token);
}

}  // namespace

engine::Task<> LookAction::Execute(bool) {
  if (rigId.empty()) return {};
  Note(Look());
  for (Entity each : LivingBuildings(building)) {
    // The request shares ownership of this action, so the action must itself be held by a
    // shared_ptr, as Make returns it.
    Components::PostBattleEntity()
        .Replace(Components::UpdateCustomSkin{shared_from_this()})
        .Replace(Components::SelectedTargets{{each}});
  }
  return {};
}

engine::Task<bool> LookAction::TryUpdateViewAsync(Entity target, ICastleLooks& looks) {
  // With no current look, isWanted would compare against an empty id and refuse, so this one is
  // noted first.
  if (Look().Current().Get().empty()) Execute(false).Forget();
  // Asked again after the load: of two looks that load at once, the slower one must not win.
  auto isWanted = [player = player, building = building, id = rigId] {
    return player && !id.empty() && player->LookOf(building).Current().Get() == id;
  };
  return isWanted() ? looks.ChangeLook(target, rigId, isWanted) : engine::Task<bool>::Done(false);
}

engine::Task<> SpawnVFXEffectSkinAction::Execute(bool) {
  auto* looks = FindThe<ICastleLooks>();
  if (!looks) return {};
  for (Entity each : LivingBuildings(targetType)) {
    if (const auto* position = each.TryGet<Components::Position>())
      looks->SpawnEffect(vfxPreset, position->value, The<Systems::IGameController>().GetWorld());
  }
  return {};
}

engine::Task<> TimerSkinAction::Execute(bool isAsyncAvailable) {
  if (!isAsyncAvailable) return {};
  // Made on the first wait and shared by later ones. After Undo has dropped it, the next run gets
  // a new source.
  if (!waits) waits = std::make_shared<engine::CancelSource>();
  return WaitInBattleTime(time, waits->Token());
}

namespace Upgrade {

engine::Task<> SetPlayerCastleSlotAction::Execute(bool) {
  // A battle is told only if there is one; the player's state keeps the rig either way.
  if (auto* battle = FindThe<IBattleFlow>()) battle->SetCastleUnitRigId(rigId);
  player->SetCastleUnitRig(rigId);
  return {};
}

engine::Task<> SetPlayerCastleSlotAction::UpdateView(Entity target) {
  const engine::CancelToken token = player->BeginDefendersUpdate();
  auto* looks = FindThe<ICastleLooks>();
  return looks ? looks->ChangeDefenders(target, unitBlueprint, token) : engine::Task<>();
}

}  // namespace Upgrade
}  // namespace Tovaru::Game
