#pragma once
#include "engine/core/ref.h"
#include "engine/data/fields.h"
#include "game/api/names.h"

namespace engine {
class Object;
}
namespace engine::paths {
class Agent;
}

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

// What a view is given when it is bound to a unit: game/battle/view/units/unit_set_up.h.
struct UnitTempState;
struct AnimTempState;
class IReleaseAction;

// Walks a unit over the ground, around obstacles and past the others.
class IUnitMoveController {
 public:
  virtual ~IUnitMoveController() = default;
  virtual void InjectActivation(Entity entity, std::shared_ptr<UnitTempState> setUp) = 0;
  virtual void Disable() = 0;

  virtual void SetSpeed(float speed) = 0;
  virtual void SetMoveState(bool canMove) = 0;                    // false stops it where it stands
  virtual void SetTargetPosition(std::optional<Vec3> point) = 0;  // none: here
  virtual void Warp(std::optional<Vec3> point) = 0;               // is there at once, and stays
  virtual void Place(Vec3 position) = 0;  // moved from outside; from there it walks on, or stands
  virtual void SetDeathState(bool isDead) = 0;
  virtual void SetUnscaledState(bool state) = 0;  // walks by real time, whatever the battle's speed

  virtual const engine::paths::Agent* PathAgent() const = 0;  // none for those who never walk
  virtual Vec3 Position() const = 0;
  virtual Vec3 Velocity() const = 0;          // 0 while its speed is 0
  virtual float VelocityPercent() const = 0;  // of its speed, as a fraction
  virtual bool ReachedDestination() const = 0;
  virtual float Rotation() const = 0;            // degrees about the view axis; 0 faces up
  virtual float ViewRotation() const = 0;        // the same for the way its picture faces
  virtual Vec3 GetDirectionForView() const = 0;  // where its picture should face; 0 when it does not matter
};

// The unit's picture and its animations.
class IUnitViewController {
 public:
  virtual ~IUnitViewController() = default;

  virtual bool IsAllInit() const = 0;  // it wears its look and can be seen
  virtual std::string RigIdLast() const = 0;

  virtual std::optional<AnimationType> CurrentAnimationType() const = 0;
  virtual float GetAnimationDuration(AnimationType type) const = 0;  // seconds
  // Queues it. Forced, it cuts short what plays and waits. After one that does not loop the unit goes back to
  // its loop, unless that is to be ignored. A time scale below 0 is none.
  virtual void PlayAnimation(AnimationType type, int32_t repeatCount, float timeScale, bool subAnimation,
                             bool forceAnimation, bool ignoreLastLoopTrack) = 0;
  virtual void ResetAnimationState(bool subAnimation) = 0;  // ends what waits, or else what plays
  virtual bool TryResetCurrentAnimationState(AnimationType type) = 0;

  virtual engine::Object* RenderRoot() const = 0;  // holds its skeletons; effects on it go below this
  virtual engine::Rect GetSize() const = 0;        // what it covers of the world when it stands at rest
  virtual Color GetColor() const = 0;
  virtual void SetColor(Color color) = 0;
};

// What stands for the unit in the scene.
class IUnitController {
 public:
  virtual ~IUnitController() = default;
  virtual void InjectActivation(Entity entity, std::shared_ptr<UnitTempState> setUp,
                                std::shared_ptr<const AnimTempState> look) = 0;
  virtual void Disable() = 0;

  virtual IUnitMoveController* MoveController() const = 0;
  virtual IUnitViewController* ViewController() const = 0;  // may be none
  virtual IReleaseAction* ReleaseAction() const = 0;        // how it goes back; none while it is not bound
  virtual engine::Object* SceneObject() const = 0;
  virtual std::string Id() const = 0;  // of its kind of unit

  virtual void SetTarget(std::optional<Entity> target) = 0;  // it faces this while it stands
  virtual Vec3 DamageInfoPosition() const = 0;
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
