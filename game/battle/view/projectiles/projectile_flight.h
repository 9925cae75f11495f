#pragma once
#include "engine/core/ref.h"
#include "foundation/base/di.h"
#include "game/api/time_manager.h"
#include "game/api/unit_view.h"

namespace Tovaru::Game {

// Where a projectile is on its way. The way is found anew in every frame, so that it bends towards a target
// that moves.
class ProjectileFlight : public IProjectileMoveController {
 public:
  explicit ProjectileFlight(Vec3 start = {}) : start(start), position(start) {}

  void SetTarget(Entity target) override;
  void SetSpeed(float next) override { speed = next; }
  void SetSpeedMod(float mod) override { speedMod = mod; }
  void SetLaunchAngle(float degrees) override { launchAngle = degrees; }
  void SetStartPosition(Vec3 point) override { start = point; }
  void SetAcceleration(float next) override { acceleration = next; }
  void UpdatePosition() override;
  void SetPosition(Vec3 point) override { position = point; }
  void SetPositionWithAge(Vec3 point, float progress) override;

  Vec3 Position() const override { return position; }
  Vec3 Velocity() const { return velocity + pull * std::min(age, maxAge); }
  float Age() const { return age; }
  float Progress() const { return maxAge > 0 ? std::min(age / maxAge, 1.0f) : 0; }  // of its way
  bool Reached() const override { return age != 0 && age >= maxAge; }
  bool IsSetTargetTest() const override { return hasTarget; }
  bool IsEntityTarget() const override { return isEntityTarget; }
  bool IsEntityTargetAlive() const override { return target.IsAlive(); }

 private:
  void LookAtTarget();
  void FlyStraight(Vec3 step);
  bool FlyInArc(Vec3 step);  // false: there is no arc to the target

  LazyInject<ITimeManager> time;
  Entity target;
  engine::Ref<IUnitMoveController> targetMove;
  engine::Ref<IUnitController> targetView;
  Vec3 aim;
  Vec3 targetVelocity;
  Vec3 start, position;
  Vec3 velocity;  // at the start
  Vec3 pull;      // by how much that changes in a second
  float speed = 0;
  float speedMod = 0;
  float launchAngle = 0;
  float acceleration = 0;
  float age = 0;  // seconds
  float maxAge = 0;
  bool hasTarget = false;
  bool isEntityTarget = false;
};

}  // namespace Tovaru::Game
