#include "foundation/base/logger.h"
#include "game/battle/combat/movement/declare.h"
#include "game/battle/combat/movement/ground.h"
#include "game/battle/combat/movement/movement.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/game_systems.h"

namespace Tovaru::Game::Components {
namespace {

// Comes near enough to the skill's target. Without one the unit stays where it is.
class MoveToTargetTask final : public ActionTask {
 public:
  bool Execute(Entity invoker, Entity skill, World&) override {
    const Entity target = GetTarget(skill);
    if (!invoker.Has<UnitController>()) return false;
    InvokerMoveData own = DescribeInvoker(invoker, skill);
    TargetMoveData goal{target, own.position};
    if (target.IsAlive()) {
      goal.targetPosition = GetPosition(target);
      if (const auto* body = target.TryGet<ObjectRadius>()) own.range += body->radius;
    }
    skill.Replace(own).Replace(goal);
    return true;
  }
};

}  // namespace
}  // namespace Tovaru::Game::Components

namespace Tovaru::Game::Systems {
namespace {

using engine::paths::Spot;

// Finds out which skills are in range, and where units have to walk for the others. All distances are those
// between nodes of the ground, so that small steps change nothing.
class MoveToTargetSkillSystem final : public System {
 public:
  std::string_view Name() const override { return "MoveToTargetSkillSystem"; }
  void Init() override { ListenTo(skills); }

  void OnEntityAdded(Entity skill) override {
    const Entity invoker = skill.Get<Invoker>().entity;
    if (!invoker.Has<Position>()) {
      DebugUtils::Error(Name(), "Set invoker " + ShortEntityName(invoker) + " position before execution");
      return;
    }
    const auto here = ground.FindSpot(GetPosition(invoker));
    skill.Replace(here ? MovePlan{{}, here->center} : MovePlan());
  }
  void OnEntityRemoved(Entity skill) override { skill.Remove<MovePlan>(); }

  void Run() override {
    for (auto skill : planned) {
      const Entity invoker = skill.Get<Invoker>().entity;
      if (invoker.Has<StunnedTag>() || IsDead(invoker)) continue;
      Plan(skill, invoker, skill.Get<InvokerMoveData>(), skill.Get<TargetMoveData>(), skill.Get<MovePlan>());
    }
  }

 private:
  struct Attack {
    std::optional<Spot> from;
    bool isInRange = true;
  };

  void Plan(Entity skill, Entity invoker, const InvokerMoveData& own, const TargetMoveData& goal,
            MovePlan& plan) const {
    const auto here = ground.FindSpot(own.position);
    if (!here) return;  // the last plan holds
    const bool hasOwnWay = goal.movePosition && invoker.IsAlive();
    const auto [attack, isInRange] = FindAttack(*here, invoker, own, goal);
    const auto way = hasOwnWay ? ground.FindSpot(*goal.movePosition) : attack;
    if (!attack || !way) return;

    plan = {goal.entity, hasOwnWay ? goal.movePosition->Flat() : attack->center};
    const bool isThere = here->node == attack->node;
    if (isThere && isInRange) {
      skill.Add<InRangeTag>();
    } else {
      skill.Remove<InRangeTag>();
    }
    if ((!isThere || goal.isWayFirst) && here->node != way->node) {
      skill.Remove<StopMoveTag>().Add<StartMoveTag>();
    } else {
      skill.Remove<StartMoveTag>().Add<StopMoveTag>();
    }
  }

  // From where the skill reaches its target: from here, or from somewhere on the straight way there.
  Attack FindAttack(const Spot& here, Entity invoker, const InvokerMoveData& own,
                    const TargetMoveData& goal) const {
    if (goal.entity == invoker && !goal.movePosition) return {here};
    const auto there = ground.FindSpot(goal.targetPosition);
    if (!there || !invoker.IsAlive()) return {there};
    const Vec2 way = there->center - here.center;
    const float distance = way.Length();
    if (own.range >= distance - kDistanceError) return {here};
    return {FirstFreeSpot(here.center, way, distance - own.range), false};
  }

  // From so far along the way on. The place nearest to a blocked one may be out of range, and who went there
  // would wait for ever.
  std::optional<Spot> FirstFreeSpot(Vec2 from, Vec2 way, float along) const {
    constexpr float kStride = 0.25f;
    for (;; along += kStride) {
      const Vec2 wanted = from + way.Normalized() * along;
      const auto spot = ground.FindSpot(wanted);
      if (!spot || Distance(spot->point, wanted) < kStride / 8 || !(along < way.Length())) return spot;
    }
  }

  Filter<Skill, Invoker> skills;
  Filter<TargetMoveData, InvokerMoveData, MovePlan, Invoker, Skill> planned;
  Ground ground;
};

}  // namespace
}  // namespace Tovaru::Game::Systems

namespace Tovaru::Game {

void DeclareMoveToTarget() {
  using namespace Systems;
  The<SystemTable>().Add<MoveToTargetSkillSystem>("MoveToTargetSkillSystem");
  AddTask<MoveToTargetTask>("MoveToTarget");
  AddTask<InRangeTask>("InRange");
}

}  // namespace Tovaru::Game
