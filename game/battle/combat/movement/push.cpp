/*
 * Throws units away in two stages. The tasks only put a PushToApply on a target, with distance,
 * speed, direction and chance. PushEffectSystem takes these requests up, drops those that cannot
 * work or fail their chance, and makes a Pushed of the rest, which it moves on by the scaled frame
 * time until the way is done. While Pushed is there, neither task asks for another push.
 */
#include "foundation/base/di.h"
#include "game/api/time_manager.h"
#include "game/battle/combat/movement/declare.h"
#include "game/battle/combat/movement/ground.h"
#include "game/battle/combat/movement/movement.h"
#include "game/battle/combat/movement/positions.h"
#include "game/battle/combat/skills/chance.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/game_systems.h"

namespace Tovaru::Game::Components {
namespace {

// Pushes those whom the skill works on back to the edge of its range.
class PushTask final : public ActionTask {
 public:
  static void Fields(auto& self, auto& field) {
    field("chance", self.chance, {.min = 0, .max = 1});
    field("distance", self.distance, {.min = 0});
    field("speed", self.speed, {.min = 0});
  }
  bool Execute(Entity invoker, Entity skill, World&) override {
    const float range = skill.Get<Range>().value;
    for (Entity target : FindTargets(invoker, skill)) {
      if (target.Has<Pushed>()) continue;
      const Vec3 way = GetPosition(target) - GetPosition(invoker);
      const float away = way.Flat().Length();
      // Who is nearer is thrown further: with range 5, a target at 2 gets 3 and one at 4 gets 1.
      // Beyond the range nothing happens.
      if (away <= range) target.Replace(PushToApply{range - away, speed, way.Normalized(), chance});
    }
    return true;
  }

 private:
  // The targets selected for this skill go first. If none of them exists, those of the invoker's
  // base skill are taken, and without these the list is empty.
  static std::vector<Entity> FindTargets(Entity invoker, Entity skill) {
    const auto* selected = skill.TryGet<SelectedTargets>();
    std::vector<Entity> found = selected ? selected->Existing() : std::vector<Entity>();
    if (!found.empty()) return found;
    const auto* skills = invoker.TryGet<Skills>();
    const auto* targets = skills ? skills->BaseSkill().TryGet<Targets>() : nullptr;
    return targets ? SelectedTargets{targets->All()}.Existing() : found;
  }

  float chance = 1;
  float distance = 0;  // files may say one, but the skill's range decides
  float speed = 0;
};

// Pushes those who are on their way back against it.
class PushDirectionTask final : public ActionTask {
 public:
  static void Fields(auto& self, auto& field) { field("speed", self.speed, {.min = 0}); }
  bool Execute(Entity, Entity skill, World&) override {
    const auto* selected = skill.TryGet<SelectedTargets>();
    // Nobody to push is no failure, so the actions after this one still run.
    if (!selected) return true;
    selected->ForEach([&](Entity target) {
      const Entity unit = GetRootInvoker(target);
      const auto* controller = unit.TryGet<UnitController>();
      const auto* walking = unit.TryGet<MovementSpeed>();
      // What counts is a speed above 0, not whether the unit is walking now: one that has halted
      // is pushed by its last rotation.
      if (target.Has<Pushed>() || !controller || !controller->move || !walking || !(walking->value > 0))
        return;
      // Rotation 0 looks along +y and 90 along -x. Who looks along -x gets 270 degrees here, and
      // (-sin, cos) of that is (1, 0), straight back.
      const float angle = (controller->move->Rotation() + 180) * engine::kDegrees;
      target.Replace(PushToApply{skill.Get<Range>().value, speed, {-std::sin(angle), std::cos(angle)}, 1});
    });
    return true;
  }

 private:
  float speed = 0;
};

}  // namespace
}  // namespace Tovaru::Game::Components

namespace Tovaru::Game::Systems {
namespace {

// Throws units over the ground, quickly at first, then slower.
class PushEffectSystem final : public System {
 public:
  std::string_view Name() const override { return "PushEffectSystem"; }
  void Run() override {
    for (auto entity : requests) {
      // A copy, because the component is removed before its values are used. It goes whatever
      // comes of it, so a request gets one throw of the chance.
      const PushToApply push = entity.Get<PushToApply>();
      entity.Remove<PushToApply>();
      if (!CanBePushed(entity, push) || !Chance{push.chance}.Check()) continue;
      const auto* resist = entity.TryGet<PushResist>();
      // Despite its name percent is a factor on the distance: 0.5 halves the way, 0 leaves none.
      const float distance = push.distance * (resist ? resist->percent : 1);
      entity.Replace(Pushed{.distance = distance, .speed = push.speed, .direction = push.direction});
    }
    // Comes after the requests, so that a new push takes its first step in the same frame.
    for (auto unit : pushed) {
      const auto& move = unit.Get<UnitController>().move;
      if (!move || Step(unit.Get<Pushed>(), unit.Get<Position>().value, *move)) unit.Remove<Pushed>();
    }
  }

 private:
  // Others would be held where they are for ever.
  static bool CanBePushed(Entity entity, const PushToApply& push) {
    // Without speed progress would stay at 0, and without a mover there is nothing to place, so
    // Pushed would be of no use.
    const auto* controller = entity.TryGet<UnitController>();
    return push.speed > 0 && entity.Has<UnitTag>() && controller && controller->move;
  }

  // Whether the unit has arrived.
  bool Step(Pushed& push, Vec3 position, IUnitMoveController& move) const {
    // The way is fixed at the first step, from where the unit stands then, and not when the push
    // was asked for.
    if (!push.endPoint) {
      push.startPoint = position;
      push.SetEndPoint(position + push.direction * push.distance);
    }
    push.progress += time->ScaledDeltaTime() * push.speed;
    // Tested before the division below, so a distance of 0 ends here at once.
    if (push.Complete()) {
      // Only the end is brought to walkable ground; on the way there the unit may pass over places
      // where it could not stand.
      move.Place(ground.Snap(*push.endPoint));
      return true;
    }
    const float share = push.progress / push.distance;
    // share * (2 - share) runs from 0 to 1 and flattens towards the end: half of the time covers
    // 0.75 of the way. The whole push still takes distance / speed.
    move.Place(engine::Lerp(*push.startPoint, *push.endPoint, share * (2 - share)));
    return false;
  }

  Filter<PushToApply> requests;
  Filter<Pushed, UnitController, UnitTag> pushed;
  LazyInject<ITimeManager> time;
  Ground ground;
};

}  // namespace
}  // namespace Tovaru::Game::Systems

namespace Tovaru::Game {

void DeclarePush() {
  using namespace Systems;
  The<SystemTable>().Add<PushEffectSystem>("PushEffectSystem");
  AddTask<PushTask>("Push");
  AddTask<PushDirectionTask>("PushDirection");
}

}  // namespace Tovaru::Game
