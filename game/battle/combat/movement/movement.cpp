/*
 * Carries the wishes of skills over to their units. MoveSystem runs an entity's move actions,
 * which leave their data on the skill; the StartMoveTag, StopMoveTag and MovePlan that
 * MoveToTargetSkillSystem derives from it are what UnitMoveSystem reads. That system picks one
 * leading skill, turns its wish into tags on the unit, and orders the mover about by these tags.
 * Last it copies the mover's place into Position, from which the next move actions measure.
 */
#include "game/battle/combat/movement/movement.h"

#include "game/battle/combat/movement/declare.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/ecs_component.h"
#include "game/battle/ecs/game_systems.h"

namespace Tovaru::Game::Components {

void Move::StartProcess(Entity invoker, Entity skill, World& world) const {
  if (!tasks) return;
  // Holds the list during the loop: should an action swap tasks by SetTasksContainer or
  // ResetToDefault, the list in use would otherwise be freed under it.
  const auto running = tasks;
  running->Reset(invoker, skill, world);
  for (const auto& task : *running) {
    if (!task->Execute(invoker, skill, world)) return;
  }
}

// startPoint must be set before, since the distance is measured from it.
void Pushed::SetEndPoint(Vec3 point) {
  endPoint = point;
  distance = Distance(*startPoint, point);
}

Vec3 GetPosition(Entity entity) {
  const auto* position = entity.TryGet<Position>();
  return position ? position->value : Vec3();
}

// Zero for whoever has no mover.
Vec3 GetVelocity(Entity unit) {
  const auto* controller = unit.TryGet<UnitController>();
  return controller && controller->move ? controller->move->Velocity() : Vec3();
}

InvokerMoveData DescribeInvoker(Entity invoker, Entity skill) {
  // The values follow the order of the fields in InvokerMoveData; isUseCastlePosition keeps its
  // default.
  return {ValueOf<Range>(skill), ValueOf<MovementSpeed>(invoker), GetPosition(invoker), GetVelocity(invoker)};
}

namespace {

// Goes where the skill's target is.
class MoveTask final : public ActionTask {
 public:
  bool Execute(Entity invoker, Entity skill, World&) override {
    if (!skill.IsAlive()) return false;
    const Entity target = GetTarget(skill);
    // Saying no ends the list for this frame, and the skill keeps the move data it had.
    if (target == Entity()) return false;
    // The new TargetMoveData has no movePosition and no isWayFirst, so a way of its own that was
    // set before is dropped.
    skill.Replace(DescribeInvoker(invoker, skill)).Replace(TargetMoveData{target, GetPosition(target)});
    return true;
  }
};

// Gives the skill, and so what it shoots, a speed of its own.
class SetSpeedMoveSkillAction final : public ActionTask {
 public:
  static void Fields(auto& self, auto& field) { field("speed", self.speed, {.min = 0}); }
  bool Execute(Entity, Entity skill, World&) override {
    // A skill without MovementSpeed is left alone, but the actions after this one still run.
    if (auto* own = skill.TryGet<MovementSpeed>()) own->ApplyEffect(ExactData(speed));
    return true;
  }

 private:
  float speed = 0;
};

}  // namespace
}  // namespace Tovaru::Game::Components

namespace Tovaru::Game::Systems {
namespace {

class MoveSystem final : public System {
 public:
  std::string_view Name() const override { return "MoveSystem"; }
  void Run() override {
    for (auto entity : walkers) {
      const Move& move = entity.Get<Move>();
      // Entities that are no units run their actions for skills that do not wait for range too.
      const bool isUnit = entity.Has<UnitTag>();
      entity.Get<Skills>().ForEach([&](Entity skill) {
        if (isUnit && !skill.Get<Skill>().waitsForRange) return;  // nothing to come nearer for
        TryForSkill(skill, [&] { move.StartProcess(entity, skill, *world); });
      });
    }
  }

 private:
  Filter<Move, Skills> walkers{Exclude<StunnedTag, DeadTag>()};
};

// Types are tried by their number, from Base to Hidden, and the skills of a type in list order.
// One that is in range has no StartMoveTag as a rule and is passed over, so a later one can lead.
// The result is an empty entity when none asks.
Entity FindLeadingSkill(const Skills& skills) {
  for (int32_t type = int32_t(SkillType::Base); type <= int32_t(SkillType::Hidden); ++type) {
    const Skills::List* list = skills.Find(SkillType(type));
    if (!list) continue;
    auto at =
        std::find_if(list->begin(), list->end(), [](Entity skill) { return skill.Has<StartMoveTag>(); });
    if (at != list->end()) return *at;
  }
  return {};
}

// Makes units walk for their skills, and tells the world where they are.
class UnitMoveSystem final : public System {
 public:
  std::string_view Name() const override { return "UnitMoveSystem"; }
  void Run() override {
    // The order matters: the tags that Follow sets decide who is in toStop and toStart, and Start
    // sets no speed, so Walk has to come after it.
    for (auto unit : units)
      Follow(unit, IsResting(unit.Get<UnitController>()) ? Entity() : FindLeadingSkill(unit.Get<Skills>()));
    for (auto unit : toStop) Stop(unit, unit.Get<UnitController>());
    for (auto unit : toStart) Start(unit, unit.Get<UnitController>());
    for (auto unit : walking) {
      Walk(unit.Get<UnitController>(), unit.Get<MovementSpeed>().value,
           unit.Get<LeadingSkill>().skill.TryGet<MovePlan>());
    }
    for (auto unit : placed) ReadBack(unit.Get<UnitController>(), unit.Get<Position>());
  }

 private:
  // A resting agent counts as if no skill asked, so its unit stops even while a skill has its
  // StartMoveTag. Without a mover or an agent there is no rest.
  static bool IsResting(const UnitController& controller) {
    const auto* agent = controller.move ? controller.move->PathAgent() : nullptr;
    return agent && agent->IsResting();
  }

  static void Follow(Entity unit, Entity skill) {
    if (!skill.IsAlive()) {
      if (!unit.Has<IdleTag>()) unit.Remove<StartMoveTag>().Add<StopMoveTag>();
      return;
    }
    unit.Replace(LeadingSkill{skill});
    if (!unit.Has<MovingTag>()) unit.Add<StartMoveTag>().Remove<StopMoveTag>();
  }

  static void Stop(Entity unit, const UnitController& controller) {
    if (controller.move) {
      // Walk sets a speed again after the next start. The IdleTag below takes the unit out of
      // toStop, so this is done once for each halt.
      controller.move->SetSpeed(0);
      controller.move->SetMoveState(false);
    }
    unit.Add<IdleTag>().Remove<MovingTag>();
  }

  static void Start(Entity unit, const UnitController& controller) {
    if (controller.move) controller.move->SetMoveState(true);
    unit.Add<MovingTag>().Remove<IdleTag>();
  }

  // Told in every frame, so that who is slowed or has to go elsewhere does so at once.
  static void Walk(const UnitController& controller, float speed, const MovePlan* plan) {
    if (controller.move) controller.move->SetSpeed(speed);
    // A skill loses its plan when it leaves the filter of MoveToTargetSkillSystem; the mover then
    // gets its speed but no new destination.
    if (!plan) return;
    if (controller.move) controller.move->SetTargetPosition(plan->destination);
    if (controller.view) controller.view->SetTarget(plan->target);
  }

  static void ReadBack(const UnitController& controller, Position& position) {
    // The mover's place goes before the view's. With neither, Position stays as it is.
    if (controller.move) {
      position.value = controller.move->Position();
    } else if (controller.view) {
      position.value = controller.view->Position();
    }
  }

  Filter<Skills, UnitController, RenderedTag> units{Exclude<StunnedTag, DeadTag>()};
  Filter<UnitController, MovingTag, StopMoveTag> toStop{
      Exclude<IdleTag, StunnedTag, DeadTag, MoveDisabledTag>()};
  // MoveDisabledTag leaves the StartMoveTag in place, so a held unit sets off once that tag is
  // gone.
  Filter<UnitController, IdleTag, StartMoveTag> toStart{
      Exclude<MovingTag, StunnedTag, DeadTag, MoveDisabledTag>()};
  Filter<UnitController, MovementSpeed, MovingTag, LeadingSkill> walking{
      Exclude<StunnedTag, DeadTag, Components::Destroy>()};
  // DeadTag is not excluded, so the places of the dead are still read.
  Filter<UnitController, Position> placed{Exclude<StunnedTag, Components::Destroy>()};
};

}  // namespace
}  // namespace Tovaru::Game::Systems

namespace Tovaru::Game {

void DeclareWalking() {
  using namespace Systems;
  auto& systems = The<SystemTable>();
  systems.Add<MoveSystem>("MoveSystem");
  systems.Add<UnitMoveSystem>("UnitMoveSystem");
  // Battle data names actions by these strings in "type", so a changed name breaks the data that
  // uses it.
  AddTask<MoveTask>("Move");
  AddTask<SetSpeedMoveSkillAction>("SetSpeedMoveSkill");
  AddTag<StopMoveTag>("CannotMove");  // it stays where it is
}

}  // namespace Tovaru::Game
