/*
 * Gives unit entities their views and changes how they look later on. A unit with a SkeletonAsset
 * is waiting for a view: SpawnRigViewUnit loads its rig, takes a view from the pool of its record,
 * and puts a UnitController in place of the asset. CreateView wraps this with a second try and
 * removes units that still have nothing to show. Units can die during any of the waits, so what
 * was read before a wait is checked or read again after it. Castles and their defenders change
 * looks through the same object, as ICastleLooks.
 */
#include "game/battle/view/units/battle_units_controller.h"

#include "foundation/base/logger.h"
#include "game/battle/combat/units/battle_records.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/teardown.h"
#include "game/battle/view/animation/base_state.h"
#include "game/battle/view/effects/spawn_effect.h"
#include "game/battle/view/preload/battle_preload.h"
#include "game/battle/view/units/defenders.h"
#include "game/battle/view/units/unit_controller.h"

namespace Tovaru::Game {

using namespace Components;

namespace {

constexpr const char* kUnitsTag = "BattleUnitsController";

std::shared_ptr<const UnitInfo> RecordOf(Entity unit) {
  const auto* data = unit.TryGet<UnitData>();
  return data ? data->unitInfo : nullptr;
}

IUnitController* ViewOf(Entity unit) {
  const auto* controller = unit.TryGet<UnitController>();
  return controller ? controller->view.Get() : nullptr;
}

}  // namespace

void BattleUnitsController::Init() {
  // Views are hung under this container, so it has to be settled before others can find the
  // controller through the offers below.
  if (!unitsContainer) unitsContainer = &GetObject();
  bag += DI::Offer<BattleUnitsController>(this);
  bag += DI::Offer<ICastleLooks>(this);
}

Entity BattleUnitsController::Spawn(World& world, UnitInfoPtr unitInfo, Vec3 position, EntityType type) {
  // Makes only the entity, with its record and place waiting in UnitSpawn; a view comes later.
  return CreateEntity(world, type).Replace(UnitSpawn{std::move(unitInfo), position});
}

// ---- Giving a view ----

engine::Task<> BattleUnitsController::CreateView(Entity entity) {
  constexpr int32_t kTries = 2;
  const engine::Ref<BattleUnitsController> self = this;
  // Success shows by the SkeletonAsset being gone, which ends the loop. A result of none leaves
  // the asset in place and so uses up a try, just as an exception does.
  for (int32_t i = 0; i < kTries && entity.Has<SkeletonAsset>(); ++i) {
    try {
      co_await SpawnRigViewUnit(entity);
    } catch (const std::exception& error) {
      DebugUtils::Error(kUnitsTag, error.what());
    }
    if (!self) co_return;
  }
  // A unit that died meanwhile, or has a view after all, is no failure.
  if (!entity.IsAlive() || entity.Has<UnitController>()) co_return;
  const auto record = RecordOf(entity);
  DebugUtils::Error(kUnitsTag, "The unit " + (record ? record->Id() : ShortEntityName(entity)) +
                                   " has no look that could be shown, and leaves the field");
  entity.Add<Components::Destroy>();
}

engine::Task<engine::Ref<IUnitController>> BattleUnitsController::SpawnRigViewUnit(Entity entity) {
  const engine::Ref<BattleUnitsController> self = this;
  const auto record = RecordOf(entity);
  if (!record || !entity.Has<SkeletonAsset>()) co_return nullptr;
  // Copied, because the component may be gone after the waits below, and the error message still
  // needs the id.
  const std::string rigId = entity.Get<SkeletonAsset>().rigId;
  const auto look = co_await preload->Rigs().GetRigInfoAsync(preload->Rigs().GetRigData(rigId));
  // Checked after each wait: the controller may have gone with its scene, and the unit may have
  // died.
  if (!self || !entity.IsAlive()) co_return nullptr;
  const auto pool = co_await preload->UnitsView().GetPool(record);
  if (!self || !entity.IsAlive()) co_return nullptr;
  if (!look || !pool) {
    DebugUtils::Error(kUnitsTag, engine::Format("Unit {0} id {1}, rigData = {2} not found",
                                                record->blueprint.Data().title, record->Id(), rigId));
    co_return nullptr;
  }

  const auto dress = CreateAnimTempState(look, record->isPlayer);
  // There is no wait from here on, so the unit cannot go between taking the view and tying it to
  // the entity.
  IUnitController& view = pool->Get();
  view.SceneObject()->SetParent(unitsContainer.Get());
  // Placed before it is activated, so that it does not start out where its last user left it.
  view.SceneObject()->SetPosition(entity.Get<Position>().value);
  view.InjectActivation(entity, MakeSetUp(view, record->Id(), pool), dress);
  entity.Remove<SkeletonAsset>().Replace(UnitController::Of(view));
  // Comes after the UnitController is set, since defenders take their place from the building's
  // view.
  if (entity.Has<GroupRigObject>()) Defenders::Attach(entity, *this);
  co_return &view;
}

std::shared_ptr<UnitTempState> BattleUnitsController::MakeSetUp(IUnitController& view, const std::string& id,
                                                                engine::Ref<UnitViewPool> pool) {
  auto setUp = std::make_shared<UnitTempState>();
  setUp->unitController = &view;
  setUp->id = id;
  // The set-up carries the pool along, so the view can go back to the one that it came from.
  setUp->releaseAction = std::make_shared<PoolRelease>(std::move(pool));
  return setUp;
}

std::shared_ptr<const AnimTempState> BattleUnitsController::CreateAnimTempState(
    std::shared_ptr<const RigInfo> look, bool isPlayer) {
  if (!look) return nullptr;
  return std::make_shared<AnimTempState>(
      AnimTempState{&Animation::GetInitializer(look->data.useCastleInitializer), look,
                    look->GetSkinName(SkinType::Default, isPlayer)});
}

// ---- Another look ----

// The view stays one of its pool, whose template it was made from.
engine::Task<bool> BattleUnitsController::ChangeLook(Entity unit, std::string rigId,
                                                     std::function<bool()> isWanted) {
  if (!ViewOf(unit)) co_return false;
  const auto look = co_await preload->Rigs().GetRigInfoAsync(preload->Rigs().GetRigData(rigId));
  const auto record = RecordOf(unit);
  // Read anew after the wait, in which the unit may have lost its view or got another. The
  // caller's isWanted is asked last, when the new look is at hand and nothing has been changed
  // yet.
  IUnitController* view = ViewOf(unit);
  if (!look || !record || !view || IsDead(unit) || (isWanted && !isWanted())) co_return false;
  // Written only when the change is certain; after a result of false the record still names the
  // old rig.
  record->rigId = std::move(rigId);
  view->SceneObject()->Get<Controllers::UnitController>().ChangeLook(
      CreateAnimTempState(look, unit.Has<PlayerTag>()));
  co_return true;
}

engine::Task<> BattleUnitsController::ChangeDefenders(Entity standing, const UnitBlueprintData* defenders,
                                                      engine::CancelToken token) {
  const engine::Ref<BattleUnitsController> self = this;
  const auto* controller = standing.TryGet<UnitController>();
  if (!controller || !standing.Has<GroupUnits>()) co_return;
  // Held as a reference that is checked in each round, so the waiting ends if the picture goes
  // before it is ready.
  const engine::Ref<IUnitViewController> view = controller->animation;
  while (standing.IsAlive() && view && !view->IsAllInit()) co_await engine::NextFrame(token);
  if (!self || !view || !standing.IsAlive()) co_return;
  // The group is on both the building and its defenders, so either may be passed in; the Defenders
  // object itself is found on the main entity, the building.
  if (Defenders* own = Defenders::Of(standing.Get<GroupUnits>().mainEntity))
    co_await own->Activate(self, defenders);
}

void BattleUnitsController::SpawnEffect(const std::string& preset, Vec3 position, World& world) {
  SpawnEffectTask{preset}.Execute(position, world);
}

}  // namespace Tovaru::Game
