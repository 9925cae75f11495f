#pragma once
#include "engine/core/ref.h"
#include "engine/data/fields.h"
#include "game/api/names.h"

namespace Tovaru::Game {

enum class AnimationType : int32_t { None = 0, Idle = 1, Run = 2, Attack = 3, Death = 4 };
inline engine::NameTable<AnimationType> EnumNames(AnimationType) {
  return {{"None", AnimationType::None},
          {"Idle", AnimationType::Idle},
          {"Run", AnimationType::Run},
          {"Attack", AnimationType::Attack},
          {"Death", AnimationType::Death}};
}

// An action that plays an animation, so that others can fit the animation's length to the skill's cooldown.
class IPlaysAnimation {
 public:
  virtual ~IPlaysAnimation() = default;
  virtual AnimationType AniKey() const = 0;
};

// Walks a unit over the ground, around obstacles and past the others.
class IUnitMoveController {
 public:
  virtual ~IUnitMoveController() = default;
  virtual void SetSpeed(float speed) = 0;
  virtual void SetMoveState(bool canMove) = 0;                    // false stops it where it stands
  virtual void SetTargetPosition(std::optional<Vec3> point) = 0;  // none: here
  virtual void SetDeathState(bool isDead) = 0;
  virtual void SetUnscaledState(bool state) = 0;  // walks by real time, whatever the battle's speed

  virtual Vec3 Position() const = 0;
  virtual Vec3 Velocity() const = 0;       // 0 while its speed is 0
  virtual float Rotation() const = 0;      // degrees about the view axis; 0 faces up
  virtual float ViewRotation() const = 0;  // the same for the way its picture faces
  virtual void Place(Vec3 position) = 0;   // moved from outside; from there it walks on, or stands
};

// The unit's picture and its animations.
class IUnitViewController {
 public:
  virtual ~IUnitViewController() = default;
  virtual std::optional<AnimationType> CurrentAnimationType() const = 0;
  virtual void PlayAnimation(AnimationType type, int32_t repeatCount, float timeScale, bool subAnimation,
                             bool forceAnimation, bool ignoreLastLoopTrack) = 0;
  virtual void SetColor(Color color) = 0;
};

// What stands for the unit in the scene.
class IUnitController {
 public:
  virtual ~IUnitController() = default;
  virtual void SetTarget(std::optional<Entity> target) = 0;  // it faces this while it stands
  virtual Vec3 HitPosition() const = 0;
  virtual Vec3 Position() const = 0;
  virtual void SetPosition(Vec3 position) = 0;
  virtual float ScaleX() const = 0;  // negative when it is mirrored
};

// Named points of a unit's skeleton: "body", "arm", "head".
class ISkeletonPoints {
 public:
  virtual ~ISkeletonPoints() = default;
  virtual Vec2 GetPosition(std::string_view key) const = 0;
};

// Flies a projectile's picture.
class IProjectileMoveController {
 public:
  virtual ~IProjectileMoveController() = default;
  virtual void SetTarget(Entity target) = 0;
  virtual void SetSpeed(float speed) = 0;
  virtual void SetSpeedMod(float mod) = 0;
  virtual void SetLaunchAngle(float degrees) = 0;  // 0: straight on
  virtual void SetStartPosition(Vec3 point) = 0;
  virtual void SetAcceleration(float acceleration) = 0;
  virtual void UpdatePosition() = 0;  // flies for one frame
  virtual void SetPosition(Vec3 point) = 0;
  virtual void SetPositionWithAge(Vec3 point, float age) = 0;  // has reached when the age is 1

  virtual Vec3 Position() const = 0;
  virtual bool Reached() const = 0;
  virtual bool IsSetTargetTest() const = 0;      // was given a target
  virtual bool IsEntityTarget() const = 0;       // which was an entity then
  virtual bool IsEntityTargetAlive() const = 0;  // and still is
};

class IProjectileViewController {
 public:
  virtual ~IProjectileViewController() = default;
  virtual void UpdateRootPosition() = 0;
  virtual void UpdateRootRotation() = 0;
  virtual void UpdateScale() = 0;
  virtual void SetRotation(float degrees) = 0;
  virtual void SetActiveRender(bool isShown) = 0;
};

}  // namespace Tovaru::Game
