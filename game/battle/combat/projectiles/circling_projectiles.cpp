/*
 * Keeps projectiles evenly spread on a ring and turns them every frame that time runs. Speed,
 * radius and centre are shared by the whole ring, so one projectile's reading of them moves the
 * others too. Each run places first, if the number of projectiles changed or an earlier placing
 * failed, and then turns, refreshing power and position. Projectiles whose owner is gone are
 * marked for destruction along the way.
 */
#include "foundation/base/di.h"
#include "game/api/time_manager.h"
#include "game/battle/combat/damage/damage.h"
#include "game/battle/combat/movement/movement.h"
#include "game/battle/combat/projectiles/ballistics.h"
#include "game/battle/combat/projectiles/declare.h"
#include "game/battle/combat/projectiles/projectile.h"
#include "game/battle/combat/skills/skill.h"
#include "game/battle/combat/units/identity.h"
#include "game/battle/ecs/game_systems.h"

namespace Tovaru::Game::Systems {
namespace {

// Spreads projectiles evenly on a circle around the main castle, and turns them.
class ProjectileCircleMoveSystem final : public System {
 public:
  std::string_view Name() const override { return "ProjectileCircleMoveSystem"; }
  void Run() override {
    const int32_t present = int32_t(circling.Count());
    // A joining or leaving projectile spreads the ring anew: four stand 90 degrees apart, five 72.
    if (present != count || present == 0) {
      count = present;
      placed = 0;
    }
    // Place returns before it counts when there is no radius, so placing is tried again on later
    // frames until a castle with a range is there.
    if (placed < count) PlaceAll();
    if (time->ScaledDeltaTime() == 0) return;
    for (auto projectile : circling) Turn(projectile, projectile.Get<CircleMoveComponent>());
  }

 private:
  void PlaceAll() {
    // Hidden while they jump to their new places.
    Show(false);
    for (auto projectile : circling) Place(projectile);
    Show(true);
  }

  void Show(bool isShown) {
    for (auto projectile : circling) {
      if (const auto& view = projectile.Get<ProjectileController>().view) view->SetActiveRender(isShown);
    }
  }

  // Without a range there is no circle yet.
  void Place(Entity projectile) {
    if (const Entity castle = castles.Last(); castle.IsAlive()) {
      radius = RangeOf(castle);
      center = GetPosition(castle).Flat();
    }
    if (radius == 0) return;
    // Counting up first gives 90, 180, 270 and 360 degrees for four projectiles.
    const float angle = float(++placed) * 2 * engine::kPi / float(count);
    MoveTo(projectile, BallisticUtils::GetRadiusPoint(center, radius, angle));
  }

  void Turn(Entity projectile, const CircleMoveComponent& circle) {
    const Entity root = GetRootInvoker(projectile);
    const auto& owner = projectile.Get<Invoker>().entity;
    if (IsDead(root) || !owner.IsAlive()) {
      // The skill belongs to the projectile's circling and has to go with it.
      if (circle.skill.IsAlive()) circle.skill.Add<Components::Destroy>();
      projectile.Add<Components::Destroy>();
      return;
    }
    ReadSpeed(projectile, root);
    // Read again every frame, so a change of the source's power reaches projectiles already in
    // flight.
    TakePower(projectile, UsesCastle(circle.skill) ? castles.Last() : root);
    const Vec2 from = GetPosition(projectile).Flat();
    // The number behind movingType scales the step and so decides the sense of turning.
    const float degrees = speed * time->ScaledDeltaTime() * float(circle.movingType);
    // The new point is computed from the angle alone, which puts the projectile back on the ring
    // if the radius changed.
    const Vec2 to = BallisticUtils::GetRadiusMovePoint(center, from, radius, degrees);
    if (const auto& view = projectile.Get<ProjectileController>().view)
      view->SetRotation(BallisticUtils::GetVectorsAngle(from, to));
    MoveTo(projectile, to);
  }

  // All of them circle at one speed: that of a castle's skill or, without one, of the only skill there is.
  void ReadSpeed(Entity projectile, Entity root) {
    const bool isCastle = root.Has<CastleTag>();
    // Follows the castle's range without a new placing.
    if (isCastle) radius = RangeOf(root);
    const auto* shot = projectile.TryGet<SkillProjectile>();
    const auto* own = shot ? shot->skill.TryGet<MovementSpeed>() : nullptr;
    if (own && (isCastle || (speed == 0 && count == 1))) speed = own->value;
  }

  static bool UsesCastle(Entity skill) {
    const auto* data = skill.TryGet<InvokerMoveData>();
    return data && data->isUseCastlePosition;
  }

  static void TakePower(Entity projectile, Entity source) {
    // With no source left, the projectile keeps its last power.
    if (!source.IsAlive()) return;
    Power power = source.Get<Power>();
    // Changes the copy, not the source: 200 power at 30 percent gives the projectile 60.
    if (const auto* percent = projectile.TryGet<Percent>())
      power.ApplyEffect(ExactData(power.value / 100 * percent->value));
    projectile.Replace(power);
  }

  static float RangeOf(Entity castle) {
    const auto* skills = castle.TryGet<Skills>();
    const auto* range = skills ? skills->BaseSkill().TryGet<Range>() : nullptr;
    return range ? range->value : 0;
  }

  static void MoveTo(Entity projectile, Vec2 point) {
    projectile.Replace(Position{point});
    // The flight controller keeps a position of its own, which must agree with the component.
    if (const auto& move = projectile.Get<ProjectileController>().move) move->SetPosition(point);
  }

  Filter<CircleMoveComponent, ProjectileController> circling;
  Filter<MainCastleTag> castles;
  LazyInject<ITimeManager> time;
  float speed = 0;  // degrees a second
  float radius = 0;
  Vec2 center;
  int32_t count = 0;   // as last seen
  int32_t placed = 0;  // of them
};

}  // namespace
}  // namespace Tovaru::Game::Systems

namespace Tovaru::Game {

void DeclareCirclingProjectiles() {
  The<Systems::SystemTable>().Add<Systems::ProjectileCircleMoveSystem>("ProjectileCircleMoveSystem");
}

}  // namespace Tovaru::Game
