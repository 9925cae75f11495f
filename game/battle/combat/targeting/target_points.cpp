/*
 * Turns a target into a place to aim at or a view to show, falling back on the invoker for
 * entities such as skills that have none of their own. GetTargetPosition looks only one invoker
 * up, while GetUnitView follows the whole chain.
 */
#include "game/battle/combat/targeting/target_points.h"

#include "game/battle/combat/units/view.h"

namespace Tovaru::Game::Components::TargetPointExtensions {

namespace {

const char* SkeletonPointOf(TargetPointType type) {
  switch (type) {
    case TargetPointType::Hit:
      return "body";
    case TargetPointType::Shot:
      return "arm";
    case TargetPointType::Head:
      return "head";
    default:
      // Root ends here, and the caller then takes the plain position.
      return nullptr;
  }
}

bool HasSkeleton(Entity entity) {
  const auto* data = entity.TryGet<SkeletonPointsData>();
  return data && data->points;
}

}  // namespace

Vec2 GetTargetPosition(Entity target, TargetPointType type) {
  const auto* invoker = target.TryGet<Invoker>();
  const Entity shown =
      !HasSkeleton(target) && invoker && HasSkeleton(invoker->entity) ? invoker->entity : target;
  const char* point = SkeletonPointOf(type);
  if (!point || !HasSkeleton(shown)) return GetDefaultPosition(shown).Flat();
  return shown.Get<SkeletonPointsData>().points->GetPosition(point);
}

Vec3 GetDefaultPosition(Entity target) {
  const auto* position = target.TryGet<Position>();
  if (!position) throw std::logic_error(ShortEntityName(target) + " is aimed at, but has no position");
  return position->value;
}

engine::Ref<IUnitController> GetUnitView(Entity target) {
  if (const auto* unit = target.TryGet<UnitController>()) return unit->view;
  const auto* invoker = target.TryGet<Invoker>();
  if (!invoker) throw std::logic_error(ShortEntityName(target) + " has no unit that could be shown");
  // A skill of an arrow leads to the arrow and then to its shooter.
  return GetUnitView(invoker->entity);
}

}  // namespace Tovaru::Game::Components::TargetPointExtensions
