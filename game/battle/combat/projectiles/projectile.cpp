/*
 * Flies projectiles. A move action aims the flight controller at the skill's target and sets its
 * speed; after that there are two ways. Ballistic and linear shots are set up once and then moved
 * by ProjectileMoveSystem. Accelerating and swinging shots take the SkillProjectile tag, which
 * shuts that system out, and are moved by their own action on each run. Circling shots are only
 * marked here, and standing shots only described.
 */
#include "game/battle/combat/projectiles/projectile.h"

#include "foundation/base/di.h"
#include "game/api/time_manager.h"
#include "game/battle/combat/movement/movement.h"
#include "game/battle/combat/projectiles/declare.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/identity.h"
#include "game/battle/ecs/game_systems.h"

namespace Tovaru::Game::Components {

engine::NameTable<CircleMovingType> EnumNames(CircleMovingType) {
  return {{"Left", CircleMovingType::Left}, {"Right", CircleMovingType::Right}};
}

// Null when there is no controller or its flight is unset, so callers have to check.
IProjectileMoveController* FindFlight(Entity projectile) {
  const auto* controller = projectile.TryGet<ProjectileController>();
  return controller ? controller->move.Get() : nullptr;
}

void DescribeStandingShot(Entity projectile, Entity skill, Entity target, bool isUseCastlePosition) {
  // Written to the skill, not to the projectile. Replace allows repeated calls, with which a
  // circling shot keeps its place up to date. The skill must have a Range and the projectile a
  // MovementSpeed.
  skill
      .Replace(InvokerMoveData{skill.Get<Range>().value,
                               projectile.Get<MovementSpeed>().value,
                               GetPosition(projectile),
                               {},
                               isUseCastlePosition})
      .Replace(TargetMoveData{target, GetPosition(target)});
}

namespace {

// The actions of a projectile's flight. Those that return false end the list for this frame.
class FlightTask : public ActionTask {
 protected:
  // Aims at the skill's target. False: there is nowhere to fly to, and the projectile goes.
  static bool Aim(Entity projectile, Entity skill, IProjectileMoveController& flight) {
    const Entity target = GetTarget(skill);
    if (target.IsAlive()) {
      flight.SetTarget(target);
    } else {
      // Not fatal by itself: a flight that was aimed before still has its destination and goes on.
      projectile.Add<ProjectileNotTargetTag>();
    }
    // Reached without a destination when no target was ever set, so the shot cannot fly.
    if (!flight.IsSetTargetTest()) projectile.Add<Destroy>();
    return flight.IsSetTargetTest();
  }

  // A projectile whose target is gone goes, too.
  static bool HasLostTarget(Entity projectile, const IProjectileMoveController& flight) {
    // A flight to a mere point has no entity to lose.
    const bool isLost = flight.IsSetTargetTest() && flight.IsEntityTarget() && !flight.IsEntityTargetAlive();
    if (isLost) projectile.Add<Destroy>();
    return isLost;
  }

  static void SetStraightFlight(Entity projectile, IProjectileMoveController& flight, float speedMod,
                                float acceleration) {
    flight.SetSpeedMod(speedMod);
    flight.SetSpeed(projectile.Get<MovementSpeed>().value);
    // The flight starts from where the projectile is now. Actions that call this on every run
    // thereby begin a new short stretch each time.
    flight.SetStartPosition(GetPosition(projectile));
    flight.SetAcceleration(acceleration);
  }

  // Such a projectile is moved by its own action from then on. True when it has just been taken over.
  static bool TakeOver(Entity projectile) {
    if (projectile.Has<SkillProjectile>()) return false;
    // ProjectileMoveSystem skips projectiles with this tag; without it they would be moved twice.
    projectile.Add<SkillProjectile>();
    return true;
  }
};

// Flies in an arc, and on to where its target was last.
class BallisticTask final : public FlightTask {
 public:
  static void Fields(auto& self, auto& field) {
    field("launchAngle", self.launchAngle);
    field("speedMod", self.speedMod);
  }
  bool Execute(Entity projectile, Entity skill, World&) override {
    auto* flight = FindFlight(projectile);
    // The tag shows that the flight is set up, so it is not aimed or launched again while the tag
    // is there.
    if (!skill.IsAlive() || projectile.Has<ProjectileMoveTag>() || !flight) return false;
    // There is no check for a lost target here, which is why the arc is flown to its end.
    if (!Aim(projectile, skill, *flight)) return false;
    flight->SetSpeed(projectile.Get<MovementSpeed>().value);
    flight->SetSpeedMod(speedMod);
    flight->SetLaunchAngle(launchAngle);
    projectile.Add<ProjectileMoveTag>();
    return true;
  }

 private:
  float launchAngle = 0;  // degrees
  float speedMod = 1;
};

// Flies straight to the target's place.
class LinearTask final : public FlightTask {
 public:
  static void Fields(auto& self, auto& field) {
    field("acceleration", self.acceleration);
    field("speedMod", self.speedMod);
  }
  bool Execute(Entity projectile, Entity skill, World&) override {
    auto* flight = FindFlight(projectile);
    // The lost target is looked for before the tag, so that it is noticed in mid-flight too and
    // not just at the launch.
    if (!flight || HasLostTarget(projectile, *flight) || projectile.Has<ProjectileMoveTag>()) return false;
    if (!Aim(projectile, skill, *flight)) return false;
    SetStraightFlight(projectile, *flight, speedMod, acceleration);
    // Takes the first step at once; later ones come from ProjectileMoveSystem.
    flight->UpdatePosition();
    projectile.Add<ProjectileMoveTag>();
    return true;
  }

 private:
  float acceleration = 0;
  float speedMod = 1;
};

// Gets faster in steps.
class LinearAccelerationAction final : public FlightTask {
 public:
  static void Fields(auto& self, auto& field) {
    field("accelerationMax", self.accelerationMax);
    field("frameStepCount", self.frameStepCount);
    field("stepCountMax", self.stepCountMax);
  }
  void OnCreated(const OverridesContainer&) {
    frameStepCount = std::max(frameStepCount, 0);
    // The number of steps is a divisor in Accelerate, so it is at least 1.
    stepCountMax = std::max(stepCountMax, 1);
  }
  bool Execute(Entity projectile, Entity skill, World&) override {
    // The first run only takes the projectile over; flying starts with the next.
    if (TakeOver(projectile)) return true;
    auto* flight = FindFlight(projectile);
    if (!flight || !Aim(projectile, skill, *flight) || HasLostTarget(projectile, *flight)) return false;
    if (flight->Reached()) return false;
    // Comes after the checks, so runs without flight do not count towards the next step.
    Accelerate();
    SetStraightFlight(projectile, *flight, 1, acceleration);
    flight->UpdatePosition();
    projectile.Add<ProjectileMoveTag>();
    return true;
  }
  void Cancel(Entity, Entity, World&) override {
    // The counters live in the task and not on the projectile, so they must be cleared before
    // another flight.
    currentStep = currentFrame = 0;
    acceleration = 0;
  }

 private:
  void Accelerate() {
    // With a maximum of 6 in 3 steps and 2 frames between them, the third, fifth and seventh calls
    // give 2, 4 and 6. After that the cap holds it at 6, and a negative maximum yields 0.
    if (currentFrame >= frameStepCount && currentStep <= stepCountMax) {
      const float next = acceleration + accelerationMax / float(stepCountMax);
      acceleration = std::max(0.0f, std::min(next, accelerationMax));
      ++currentStep;
      currentFrame = 0;
    }
    ++currentFrame;
  }
  float accelerationMax = 0;
  int32_t frameStepCount = 0;  // frames from one step to the next
  int32_t stepCountMax = 0;
  int32_t currentFrame = 0;
  int32_t currentStep = 0;
  float acceleration = 0;
};

// Swings up and down once on its way.
class LinearSinLimitTask final : public FlightTask {
 public:
  static void Fields(auto& self, auto& field) {
    field("acceleration", self.acceleration);
    field("speedMod", self.speedMod);
    field("amplitude", self.amplitude);
  }
  bool Execute(Entity projectile, Entity skill, World&) override {
    if (TakeOver(projectile)) return true;
    auto* flight = FindFlight(projectile);
    if (!flight || HasLostTarget(projectile, *flight) || !Aim(projectile, skill, *flight)) return false;
    // While time stands still nothing is set up or moved.
    if (flight->Reached() || clock->ScaledDeltaTime() == 0) return false;
    SetStraightFlight(projectile, *flight, speedMod, acceleration);
    // Fixed on the first flying run, so a target that walks away does not bend the path. Cancel
    // clears it for the next shot.
    if (!way) way = {GetPosition(projectile).Flat(), GetPosition(GetTarget(skill)).Flat()};
    Fly(*flight, projectile.Get<MovementSpeed>().value);
    projectile.Add<ProjectileMoveTag>();
    return true;
  }
  void Cancel(Entity, Entity, World&) override {
    time = 0;
    way.reset();
  }

 private:
  struct Way {
    Vec2 from, to;
  };
  void Fly(IProjectileMoveController& flight, float speed) {
    const float distance = Distance(way->from, way->to);
    // The distance is a divisor below, so a shot with no way to go is put at its end with age 1.
    if (distance <= 1e-5f) {  // shot on the spot
      flight.SetPositionWithAge(way->to, 1);
      return;
    }
    const Vec2 direction = (way->to - way->from) / distance;
    // One full wave fits the way. Over 10 units at speed 5 it is highest after 0.5 seconds,
    // crosses the line at 1, is lowest at 1.5 and ends on the line at 2.
    const float swing = std::sin(time * 2 * engine::kPi * speed / distance) * amplitude;
    // The swing is added to y whatever the direction of flight, not at right angles to it.
    const Vec2 flown = direction * (time * speed) + Vec2{0, swing};
    // Moved on after the position is worked out, so the first one is the start itself.
    time += clock->DeltaTime();
    flight.SetPositionWithAge(way->from + flown, flown.LengthSquared() / (distance * distance));
  }
  LazyInject<ITimeManager> clock;
  float acceleration = 0;
  float speedMod = 1;
  float amplitude = 1.4f;
  float time = 0;  // flown, in real seconds
  std::optional<Way> way;
};

// Circles around the main castle.
class CircleTask final : public ActionTask {
 public:
  static void Fields(auto& self, auto& field) {
    field("movingType", self.movingType);
    field("usePositionCastle", self.usePositionCastle);
  }
  bool Execute(Entity projectile, Entity skill, World&) override {
    if (!skill.IsAlive()) return false;
    // Attached once; ProjectileCircleMoveSystem does the turning from this record.
    if (!projectile.Has<ProjectileMoveTag>())
      projectile.Replace(CircleMoveComponent{projectile, skill, movingType}).Add<ProjectileMoveTag>();
    const Entity target = GetTarget(skill);
    // Repeated on each run, since both the projectile and its target may have moved.
    if (target != Entity()) DescribeStandingShot(projectile, skill, target, usePositionCastle);
    return false;
  }

 private:
  CircleMovingType movingType = CircleMovingType::Right;
  bool usePositionCastle = false;
};

}  // namespace
}  // namespace Tovaru::Game::Components

namespace Tovaru::Game::Systems {
namespace {

// Moves the shots that no action of their own moves.
class ProjectileMoveSystem final : public System {
 public:
  std::string_view Name() const override { return "ProjectileMoveSystem"; }
  void Run() override {
    for (auto projectile : flying) {
      const auto& controller = projectile.Get<ProjectileController>();
      // Without a flight there is no new position to show or copy.
      if (!controller.move) continue;
      controller.move->UpdatePosition();
      if (controller.view) {
        controller.view->UpdateRootPosition();
        controller.view->UpdateRootRotation();
        controller.view->UpdateScale();
      }
      // Copied after the step, so whoever reads Position finds this frame's place and not the last
      // one.
      projectile.Get<Position>().value = controller.move->Position();
    }
  }

 private:
  Filter<ProjectileController, Position> flying{Exclude<SkillProjectile>()};
};

}  // namespace
}  // namespace Tovaru::Game::Systems

namespace Tovaru::Game {

void DeclareProjectileRecords() {
  using namespace Components;
  // Tasks are registered under the names that the move actions in battle data use, such as Linear.
  The<Systems::SystemTable>().Add<Systems::ProjectileMoveSystem>("ProjectileMoveSystem");
  AddTask<BallisticTask>("Ballistic");
  AddTask<LinearTask>("Linear");
  AddTask<LinearAccelerationAction>("LinearAcceleration");
  AddTask<LinearSinLimitTask>("LinearSinLimit");
  AddTask<CircleTask>("Circle");
}

}  // namespace Tovaru::Game
