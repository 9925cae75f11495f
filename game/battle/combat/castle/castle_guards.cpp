#include "foundation/base/logger.h"
#include "game/battle/combat/castle/castle_moves.h"
#include "game/battle/combat/castle/declare.h"
#include "game/battle/combat/movement/ground.h"
#include "game/battle/combat/movement/movement.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/view.h"

namespace Tovaru::Game::Components {
namespace {

// Whom a guard of the player, or of the other side, could still have to fight.
template <class... With>
struct Opponents {
  bool Any(bool ofPlayer) const { return !(ofPlayer ? ai.IsEmpty() : players.IsEmpty()); }

  Filter<AITag, With...> ai{Exclude<DeadTag>()};
  Filter<PlayerTag, With...> players{Exclude<DeadTag>()};
};

// Fights around the castle and never goes far from it. Who hurts the guard makes it fall back for a while.
// When nobody is left to fight, it patrols.
class CastleGuardTask : public ActionTask {
 public:
  static void Fields(auto& self, auto& field) {
    field("radius", self.radius, {.min = 0});
    field("castleRadius", self.castleRadius, {.min = 0});
    field("isPlayer", self.isPlayer);
  }

  bool Execute(Entity invoker, Entity skill, World& world) final {
    const auto place = castle.Find(world);
    if (!place) return false;
    UpdateRetreat(invoker);
    if (!invoker.Has<UnitController>()) return false;

    const Entity target = GetTarget(skill);
    InvokerMoveData own = DescribeInvoker(invoker, skill);
    TargetMoveData goal{target, own.position, own.position};  // it stays where it is
    const Vec2 here = own.position.Flat();
    if (Fight(*place, own, goal)) {
      mayMoveOn = true;
      // Others may wait for the same enemy in the same place.
      if (goal.movePosition && IsNear(here, goal.movePosition->Flat())) goal.movePosition = own.position;
    } else if (!HasOpponents(world)) {
      Patrol(*place, here, goal);
    }
    if (retreat >= 0 && goal.movePosition) GoTo(Towards(*place, here, castleRadius), goal);
    FindWay(*place, here, goal);
    skill.Replace(own).Replace(goal);
    return true;
  }

 protected:
  struct Ring {
    float inner = 0, outer = 0;
  };

  // Sets the goal when there is somebody to fight. Without a place to go to, the guard takes all blows there.
  virtual bool Fight(Vec2 place, InvokerMoveData& own, TargetMoveData& goal) const = 0;
  virtual bool HasOpponents(World& world) const = 0;
  virtual Ring PatrolRing() const = 0;

  // Whether the target stands too far out to be followed.
  bool IsOutside(Vec2 place, Vec3 position, Vec3 target) const {
    return Distance(place, target.Flat()) >= radius &&
           Distance(position.Flat(), target.Flat()) > kDistanceError;
  }
  static bool IsNear(Vec2 here, Vec2 point) { return (here - point).LengthSquared() <= 4 * kDistanceError; }
  static Vec2 Towards(Vec2 place, Vec3 target, float distance) {
    return place + (target.Flat() - place).Normalized() * distance;
  }
  static void Aim(InvokerMoveData& own, TargetMoveData& goal) {
    goal.targetPosition = GetPosition(goal.entity);
    if (const auto* body = goal.entity.TryGet<ObjectRadius>()) own.range += body->radius;
  }

  float radius = 0;
  float castleRadius = 2;
  bool isPlayer = true;

 private:
  void UpdateRetreat(Entity invoker) {
    constexpr float kRetreat = 3;
    if (const auto* own = invoker.TryGet<Health>()) {
      if (own->currentValue < std::exchange(health, own->currentValue)) retreat = kRetreat;
    }
    if (retreat >= 0) retreat -= time.Delta();
  }

  // Goes to one place and rests there. Only a fight makes it choose another one.
  void Patrol(Vec2 place, Vec2 here, TargetMoveData& goal) {
    const auto [inner, outer] = PatrolRing();
    if (!patrolPoint) patrolPoint = ground.DrawPoint(place, inner, outer);
    if (!IsNear(here, *patrolPoint)) {
      GoTo(*patrolPoint, goal);
    } else if (mayMoveOn) {
      patrolPoint = ground.DrawPoint(place, inner, outer);
    }
    mayMoveOn = false;
  }

  static void GoTo(Vec2 point, TargetMoveData& goal) {
    goal.movePosition = point;
    goal.isWayFirst = true;
  }

  void FindWay(Vec2 place, Vec2 here, TargetMoveData& goal) const {
    const Vec2 end =
        goal.movePosition ? KeepNear(place, goal.movePosition->Flat()) : goal.targetPosition.Flat();
    const Vec2 next = PassCastle(place, here, end);
    if (goal.movePosition || next != end) goal.movePosition = next;
  }

  // Who wants to get behind the castle goes along its wall, a part of the way at a time.
  Vec2 PassCastle(Vec2 place, Vec2 here, Vec2 end) const {
    constexpr float kPart = engine::kPi / 8;
    const Vec2 from = here - place, to = end - place;
    const float turn = std::atan2(Cross(from, to), Dot(from, to));
    if (std::abs(turn) <= 2 * kPart) return end;
    const float angle = std::atan2(from.y, from.x) + std::copysign(kPart, turn);
    return place + Vec2{std::cos(angle), std::sin(angle)} * std::max(from.Length(), castleRadius);
  }

  Vec2 KeepNear(Vec2 place, Vec2 point) const {
    const float outer = PatrolRing().outer;
    if (castleRadius > outer) DebugUtils::Error("CastleGuardTask", "innerRadius < outerRadius");
    const float distance = Distance(place, point);
    if (distance > outer) return Towards(place, point, outer);
    return distance < castleRadius ? Towards(place, point, castleRadius) : point;
  }

  CastlePlace castle;
  PausableTime time;
  Ground ground;
  float health = -1;   // in the last frame
  float retreat = -1;  // seconds left of it; below 0 when there is none
  bool mayMoveOn = false;
  std::optional<Vec2> patrolPoint;
};

// Walks up to opponents inside its radius. Those outside it awaits on the way there, and hurt by them it
// falls back to the castle.
class EngagingGuardTask final : public CastleGuardTask {
  bool Fight(Vec2 place, InvokerMoveData& own, TargetMoveData& goal) const override {
    if (!(isPlayer ? goal.entity.Has<AITag>() : goal.entity.Has<PlayerTag>())) return false;
    const float range = own.range;
    Aim(own, goal);
    goal.movePosition.reset();
    if (IsOutside(place, own.position, goal.targetPosition))
      goal.movePosition = Towards(place, goal.targetPosition, radius < range ? radius : radius - range);
    return true;
  }
  bool HasOpponents(World& world) const override {
    return world.Shared<Opponents<RenderedTag>>().Any(isPlayer);
  }
  Ring PatrolRing() const override { return {radius, radius + 2}; }
};

// Shoots what comes into its range. For targets outside its radius it goes as far as that, and whenever it is
// hurt it falls back to the castle.
class HoldingGuardTask final : public CastleGuardTask {
  bool Fight(Vec2 place, InvokerMoveData& own, TargetMoveData& goal) const override {
    if (!goal.entity.IsAlive()) return false;
    const float range = own.range;
    Aim(own, goal);
    if (IsOutside(place, own.position, goal.targetPosition))
      goal.movePosition = Towards(place, goal.targetPosition, DistanceOut(place, own.position, goal, range));
    return true;
  }
  float DistanceOut(Vec2 place, Vec3 position, const TargetMoveData& goal, float range) const {
    const Vec2 target = goal.targetPosition.Flat();
    const float away = Distance(target, position.Flat());
    const bool isSameSide = Quadrant(target - place) == Quadrant(position.Flat() - place);
    return isSameSide || away - range < radius ? std::min(radius, away) : away - range;
  }
  static int Quadrant(Vec2 way) {  // against the clock, each with the axis where it begins
    if (way.x <= 0 && way.y > 0) return 1;
    if (way.x < 0 && way.y <= 0) return 2;
    return way.x >= 0 && way.y < 0 ? 3 : 0;
  }
  bool HasOpponents(World& world) const override { return world.Shared<Opponents<>>().Any(isPlayer); }
  Ring PatrolRing() const override { return {castleRadius, radius}; }
};

}  // namespace
}  // namespace Tovaru::Game::Components

namespace Tovaru::Game {

void DeclareCastleGuards() {
  using namespace Components;
  AddTask<EngagingGuardTask>("MoveToTargetLimitRadiusByCastle");
  AddTask<HoldingGuardTask>("MoveToTargetByRangeLimitRadiusByCastle");
}

}  // namespace Tovaru::Game
