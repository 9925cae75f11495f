/*
 * Gives units a view without graphics, so that battles can run in tests. One system makes a
 * HeadlessUnit for each new unit and places it behind the controller parts that the battle talks
 * to. The other moves everybody through the pathfinder, advances the animation clocks, completes
 * the event tasks that wait on them and marks the dead for removal when their animation is over.
 */
#include "game/battle/testing/headless_unit.h"

#include "foundation/base/di.h"
#include "game/api/battle.h"
#include "game/api/time_manager.h"
#include "game/battle/combat/effects/time_scale.h"
#include "game/battle/combat/units/identity.h"
#include "game/battle/ecs/game_systems.h"
#include "game/battle/testing/unseen_projectiles.h"
#include "game/battle/view/animation/animation_events.h"
#include "game/battle/view/declare.h"

namespace Tovaru::Game {

// Only Attack falls back to Idle by itself. Death has to stay the current animation, since
// HeadlessUnitSystem looks for a Death that has played before it removes the body.
void HeadlessUnit::Advance(float seconds) {
  animationTime += seconds * speed;
  if (animation == AnimationType::Attack && HasPlayed())
    PlayAnimation(AnimationType::Idle, 1, 1, false, true, true);
}

// Starts from zero even if the same animation is running. Fewer than one repeat counts as one, and
// a time scale of zero or less as 1, so the clock cannot stand still or run backwards.
void HeadlessUnit::PlayAnimation(AnimationType type, int32_t repeats, float timeScale, bool, bool, bool) {
  animation = type;
  animationTime = 0;
  repeatCount = std::max(repeats, 1);
  speed = timeScale > 0 ? timeScale : 1;
}

void HeadlessUnit::SetMoveState(bool canMove) {
  agent.canMove = canMove;
  if (!canMove) agent.Teleport(agent.Position());
}

// No point means staying here. A destination closer than 1e-5 to the present one gives no new
// order, so the same point can be set again every frame.
void HeadlessUnit::SetTargetPosition(std::optional<Vec3> point) {
  const Vec2 destination = point ? point->Flat() : agent.Position();
  if (Distance(destination, agent.Destination()) >= 1e-5f) agent.GoTo(destination);
}

void HeadlessUnit::Place(Vec3 position) {
  if (agent.canMove) {
    agent.Place(position.Flat());
  } else {
    agent.Teleport(position.Flat());
  }
}

// Works one way: false changes nothing, so it cannot undo a death.
void HeadlessUnit::SetDeathState(bool isDead) {
  if (!isDead) return;
  SetMoveState(false);
  agent.speed = 0;
  agent.avoids = 0;
  agent.layer = 0;
}

// Measured from the positive y axis: facing (0, 1) gives 0, and (1, 0) gives atan2(-1, 0), a
// quarter turn to the negative side.
float HeadlessUnit::Rotation() const {
  const Vec2 facing = Facing();
  return std::atan2(-facing.x, facing.y) / engine::kDegrees;
}

// Only a unit that may not move turns to its target. While it can walk, or if the target has no
// position or stands on the same spot, its heading counts.
Vec2 HeadlessUnit::Facing() const {
  const auto* place = target && !agent.canMove ? target->TryGet<Components::Position>() : nullptr;
  const Vec2 way = place ? (place->value.Flat() - agent.Position()).Normalized() : Vec2();
  return way == Vec2() ? agent.Heading() : way;
}

}  // namespace Tovaru::Game

namespace Tovaru::Game::Systems {
namespace {

// Owns the unit. UnitController and SkeletonPointsData hold bare pointers to it, so this component
// must stay as long as they are used.
struct HeadlessView {
  std::shared_ptr<HeadlessUnit> unit;
};

class CreateHeadlessUnitSystem final : public System {
 public:
  std::string_view Name() const override { return "CreateHeadlessUnitSystem"; }
  void Run() override {
    for (auto entity : units) {
      auto unit = std::make_shared<HeadlessUnit>(locations->GetPathfinder(), entity.Get<Position>().value);
      ChooseAvoidance(entity, unit->agent);
      // HeadlessView must come last in this chain: it moves the shared pointer away, and a get()
      // after that would give null.
      entity.Add<RenderedTag>()
          .Replace(UnitController{unit.get(), unit.get(), unit.get()})
          .Replace(SkeletonPointsData{unit.get()})
          .Replace(HeadlessView{std::move(unit)});
    }
  }

 private:
  static void ChooseAvoidance(Entity entity, engine::paths::Agent& agent) {
    const auto* avoidance = entity.TryGet<AvoidanceParameters>();
    agent.searchesAgain = avoidance && avoidance->isPerfect;
    // The interval is set only for agents that search again, and each unit gets exactly one of the
    // two tags.
    if (agent.searchesAgain) {
      agent.searchInterval = avoidance->repathRate;
      entity.Add<PerfectAvoidanceTag>();
    } else {
      entity.Add<NotPerfectAvoidanceTag>();
    }
  }

  // The loop adds UnitController, which this filter excludes, so a unit gets its view once.
  Filter<UnitTag, Position> units{Exclude<UnitController, Components::Destroy>()};
  LazyInject<ILocationsController> locations;
};

// Walks and animates everybody. Bodies go when they have played their death.
class HeadlessUnitSystem final : public System {
 public:
  std::string_view Name() const override { return "HeadlessUnitSystem"; }
  void Run() override {
    if (!locations) return;  // nobody can stand anywhere yet
    // Steps before the loop, so that event tasks are completed with the positions of this frame.
    locations->GetPathfinder().Step(time->ScaledDeltaTime(), time->DeltaTime());
    for (auto entity : units) {
      HeadlessUnit& unit = *entity.Get<HeadlessView>().unit;
      unit.Advance(GetAnimationStep(entity, time->ScaledDeltaTime()));
      RaiseEvents(entity, unit);
      if (unit.CurrentAnimationType() == AnimationType::Death && unit.HasPlayed())
        entity.Add<Components::Destroy>();
    }
  }

 private:
  // Whatever event is waited for comes, at the latest when its animation is over.
  static void RaiseEvents(Entity entity, const HeadlessUnit& unit) {
    const auto* listener = entity.TryGet<EventTaskListener>();
    if (!listener) return;
    for (const auto& task : listener->eventsTasks) {
      if (!task) continue;  // a test holds the unit up
      // A task whose animation is not playing is completed at once, so that nobody waits for an
      // event that cannot come. Otherwise it comes once half of kAnimationLength has passed.
      if (unit.CurrentAnimationType() != task->aniKey ||
          unit.AnimationTime() >= HeadlessUnit::kAnimationLength / 2)
        task->Complete(unit.Position());
    }
  }

  Filter<HeadlessView> units;
  LazyInject<ILocationsController> locations;
  LazyInject<ITimeManager> time;
};

}  // namespace
}  // namespace Tovaru::Game::Systems

namespace Tovaru::Game {

void DeclareHeadlessViews() {
  DeclareViewBlueprints();
  DeclareUnseenProjectiles();
  auto& systems = The<Systems::SystemTable>();
  // Both are added under names that differ from their own Name(), so look for these strings when
  // you search the schedule.
  systems.Add<Systems::CreateHeadlessUnitSystem>("CreateUnitViewSystem");
  systems.Add<Systems::HeadlessUnitSystem>("PathfinderSystem");
}

}  // namespace Tovaru::Game
