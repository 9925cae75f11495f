/*
 * Moves units with agents of the pathfinder and works out which way their pictures look. A walking
 * mover has an agent only between InjectActivation and Disable; orders change the agent and the
 * shared state together, and FollowAgent carries the result over to the object. A walking unit
 * looks along its heading, a standing one towards its target or those of its skills. Movers that
 * stand for good use the same target search without an agent, and obstacles keep a locked agent
 * where their object is.
 */
#include "game/battle/view/units/unit_movers.h"

#include "foundation/base/logger.h"
#include "game/battle/combat/stats/stats.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/battle_records.h"

namespace Tovaru::Game {

using namespace Components;

namespace {

constexpr int32_t kLivingLayer = 1, kDeadLayer = 4;

// Counts from straight up, with left as positive: {0, 1} gives 0, {-1, 0} gives 90 and {1, 0}
// gives -90.
float DegreesOf(Vec2 way) { return std::atan2(-way.x, way.y) / engine::kDegrees; }

// Defenders use the skills of their building.
Entity SkillOwnerOf(Entity unit) {
  const auto* group = unit.TryGet<GroupUnits>();
  return group ? group->mainEntity : unit;
}

// The skill that a unit is busy with, if that has targets.
Entity AimingSkillOf(Entity owner) {
  const auto* skills = owner.TryGet<Skills>();
  if (!skills) return {};
  const Entity current = skills->current.entity;
  // The current skill goes first; otherwise the first executing skill that has targets is taken.
  if (current.Has<SkipAnimationTag>() && current.Has<Targets>()) return current;
  Entity found;
  skills->ForEach([&](Entity skill) {
    if (found == Entity() && skill.Has<ExecutingTag>() && skill.Has<Targets>()) found = skill;
  });
  return found;
}

// Gives an empty entity when none has a position, so callers test the result before they use it.
Entity FirstPlaced(const std::vector<Entity>& entities) {
  const auto at =
      std::find_if(entities.begin(), entities.end(), [](Entity each) { return each.Has<Position>(); });
  return at == entities.end() ? Entity() : *at;
}

Entity BestTargetOf(Entity skill) {
  const auto* targets = skill.TryGet<Targets>();
  if (!targets) return {};
  const Entity best = FirstPlaced(targets->Best(1));
  // The best target may have no position, and then the first of all targets that has one will do.
  return best.IsAlive() ? best : FirstPlaced(targets->All());
}

// Then it is only between two blows, and should not look away.
bool HasFoe(Entity owner) {
  const auto* skills = owner.TryGet<Skills>();
  return skills && BestTargetOf(skills->BaseSkill()).IsAlive();
}

// A building aims at enemies long before it can reach them; its defenders would mostly show their backs.
bool IsFoeFar(Entity building) {
  constexpr float kWatched = 2;  // beyond its range
  const auto* skills = building.TryGet<Skills>();
  // BestTargetOf gives only entities with a position, so the foe's can be read once it is known to
  // be alive. With a range of 5, a foe at 7.5 is far and one at 6.5 is not.
  const Entity shot = skills ? skills->BaseSkill() : Entity(), foe = BestTargetOf(shot);
  return foe.IsAlive() && building.Has<Position>() &&
         Distance(building.Get<Position>().value, foe.Get<Position>().value) >
             ValueOf<Range>(shot) + kWatched;
}

// None for oneself, and for who is nowhere.
std::optional<Vec2> WayTo(Entity target, Entity self, Vec3 from) {
  const auto* place = target == self ? nullptr : target.TryGet<Position>();
  if (!place) return std::nullopt;
  return (place->value - from).Flat().Normalized();
}

}  // namespace

// ---- Walking ----

void UnitMoveController::InjectActivation(Entity unit, std::shared_ptr<UnitTempState> setUp) {
  entity = unit;
  state = std::move(setUp);
  // The goal starts where the object stands, so the unit stays there until it is sent somewhere.
  state->targetPosition = GetObject().Position().Flat();
  agent.emplace(locations->GetPathfinder(), state->targetPosition.Flat(), shape);
  agent->layer = kLivingLayer;
  if (const auto* body = unit.TryGet<ObjectRadius>())
    agent->shape.radius = std::max(shape.radius, body->radius);
  if (unit.IsAlive()) {
    unit.Replace(WalkingView{this});
    ChooseAvoidance();
  }
  // Needs the agent, and also sets its priority from the skill that the unit has now.
  SetMoveState(true);
}

void UnitMoveController::ChooseAvoidance() {
  const auto* avoidance = entity.TryGet<AvoidanceParameters>();
  agent->searchesAgain = avoidance && avoidance->isPerfect;
  if (agent->searchesAgain) {
    agent->searchInterval = avoidance->repathRate;
    entity.Add<PerfectAvoidanceTag>();
  } else {
    entity.Add<NotPerfectAvoidanceTag>();
  }
}

void UnitMoveController::Disable() {
  std::exchange(entity, {}).Remove<WalkingView>();
  agent.reset();
  // Otherwise the next unit in this view would begin by looking where the last one did.
  directionCache.reset();
  groupFacing = {0, 1};
}

void UnitMoveController::FollowAgent() {
  engine::Object& object = GetObject();
  if (agent && agent->Position() != object.Position().Flat())
    object.SetPosition({agent->Position(), object.Depth()});
}

void UnitMoveController::SetSpeed(float speed) {
  if (agent) agent->speed = state->speed = speed;
}

// Who has to come near to strike is given more room by the others.
void UnitMoveController::SetMoveState(bool canMove) {
  if (!agent) return;
  agent->canMove = canMove;
  agent->isLocked = !canMove;
  if (!canMove) {
    // Forgets the old goal. TakeDestination turns down a goal that is already set, so without this
    // a stopped unit could not be sent to the same point again.
    state->targetPosition = agent->Position();
    agent->Teleport(agent->Position());
    agent->priority = 1;
    return;
  }
  // The shorter the reach, the higher the priority: a range of 5 gives 0.1, a range of 1 gives
  // 0.5, and from 0.5 downwards it is 1. Without a range the priority stays as it is.
  const auto* skills = entity.TryGet<Skills>();
  if (const auto* range = skills ? skills->current.entity.TryGet<Range>() : nullptr)
    agent->priority = range->value > 0 ? std::min(0.5f / range->value, 1.0f) : 1;
}

bool UnitMoveController::TakeDestination(std::optional<Vec3> point) {
  // The limit is on the squared length, so points less than 0.00001 apart count as the same goal.
  // No point means the place where the agent is now, and is accepted.
  if (!agent || (point && (*point - state->targetPosition).LengthSquared() < 1e-10f)) return false;
  state->targetPosition = point.value_or(agent->Position());
  return true;
}

void UnitMoveController::SetTargetPosition(std::optional<Vec3> point) {
  if (TakeDestination(point)) agent->GoTo(state->targetPosition.Flat());
}

void UnitMoveController::Warp(std::optional<Vec3> point) {
  if (!TakeDestination(point)) return;
  agent->Teleport(state->targetPosition.Flat());
  FollowAgent();
}

void UnitMoveController::Place(Vec3 position) {
  if (!agent) return;
  // A unit that is held gets the place as its new goal as well; one that may move is put there and
  // keeps the goal that it had.
  if (!agent->canMove) return Warp(position);
  agent->Place(position.Flat());
  FollowAgent();
}

void UnitMoveController::SetDeathState(bool isDead) {
  // There is no way back from here: the living layer returns only with the next InjectActivation.
  if (!isDead || !agent) return;
  agent->layer = kDeadLayer;
  SetMoveState(false);
  SetSpeed(0);
}

void UnitMoveController::SetUnscaledState(bool isOn) {
  if (agent) agent->isUnscaled = isOn;
}

float UnitMoveController::VelocityPercent() const {
  // The floor keeps a tiny speed from blowing up the share. At a speed of 2, moving at 1 gives
  // 0.5.
  return Stands() ? 0 : Velocity().Length() / std::max(state->speed, 0.01f);
}

// ---- Facing ----

std::optional<Vec2> UnitMoveController::WayToTarget(Entity owner) const {
  return state && state->target ? WayTo(*state->target, owner, Position()) : std::nullopt;
}

float UnitMoveController::Rotation() const {
  Vec2 facing = Heading();
  if (Stands() && entity.Has<GroupUnits>()) {
    const Entity owner = SkillOwnerOf(entity);
    if (const auto* skills = owner.TryGet<Skills>()) {
      // The base skill comes last, so its target wins over that of the current skill. If neither
      // has one, the group keeps its facing.
      for (Entity skill : {skills->current.entity, skills->BaseSkill()})
        groupFacing = WayTo(BestTargetOf(skill), owner, Position()).value_or(groupFacing);
    }
    facing = groupFacing;
  } else if (Stands()) {
    facing = WayToTarget(entity).value_or(facing);
  }
  // Only a unit that still has the starting heading and nobody to look at gets -90, which is the
  // angle of {1, 0}.
  constexpr Vec2 kUnturned{0, 1};
  // Pictures begin facing right.
  return facing == kUnturned && Heading() == kUnturned ? -90 : DegreesOf(facing);
}

float UnitMoveController::ViewRotation() const {
  // Uses the last direction that GetDirectionForView stored, and searches only while there is
  // none. A new target shows here only after that method has been asked again.
  return DegreesOf(directionCache ? *directionCache : GetDirectionForView().Flat());
}

Vec3 UnitMoveController::GetDirectionForView() const {
  const Entity owner = SkillOwnerOf(entity);
  if (!Stands() || !owner.Has<Skills>()) return directionCache.emplace(Heading());

  // The target that the unit was given goes first while it lives, then what the busy skill has
  // selected, then that skill's best target.
  auto way = state->target && !IsDead(*state->target) ? WayToTarget(owner) : std::nullopt;
  if (!way) {
    const Entity skill = AimingSkillOf(owner);
    const auto* selected = skill.TryGet<SelectedTargets>();
    way = WayTo(selected ? FirstPlaced(selected->entities) : BestTargetOf(skill), owner, Position());
  }
  if (way) return directionCache.emplace(*way);
  // Neither answer is stored, so ViewRotation keeps the last real direction. With a foe about, the
  // zero vector asks for no turn.
  return HasFoe(owner) ? Vec2() : restDirection;
}

// ---- Standing for good ----

float UnitNotMoveController::ViewRotation() const { return DegreesOf(GetDirectionForView().Flat()); }

Vec3 UnitNotMoveController::GetDirectionForView() const {
  const Entity owner = SkillOwnerOf(entity);
  if (owner != entity && IsFoeFar(owner)) return restDirection;
  // The empty entity stands for oneself here, so an empty target gives no way at all.
  if (const auto way = WayTo(BestTargetOf(AimingSkillOf(owner)), {}, Position())) return *way;
  return HasFoe(owner) ? kNoTurn : restDirection;
}

void UnitNotMoveController::CheckSpeedMoveEntity() const {
  const auto* speed = entity.TryGet<MovementSpeed>();
  if (speed && speed->value != 0) DebugUtils::Exception("set speed = 0");
}

void UnitObstacle::OnLateFrame() {
  if (!locations) return;
  const Vec2 place = GetObject().Position().Flat();
  // Made on the first frame that has locations, and again after a deactivation has dropped it.
  if (!agent) agent.emplace(locations->GetPathfinder(), place, engine::paths::AgentShape{.radius = radius});
  agent->isLocked = true;
  // Repeated in each frame, so the blocked place follows the object if that is moved.
  agent->Teleport(place);
}

}  // namespace Tovaru::Game
