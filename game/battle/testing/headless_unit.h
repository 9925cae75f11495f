/*
 * Stands in for a unit's mover, controller, view and skeleton at once, so that the rules of battle
 * can run with nothing drawn. Movement is left to a path agent on the flat ground, and an
 * animation is just a clock, measured against one fixed length. Questions that need a real picture
 * get empty values, and commands for one do nothing. MoveController and ViewController hand back
 * this same object, so what is changed through one interface shows through the others.
 */
#pragma once
#include "engine/paths/agent.h"
#include "game/api/unit_view.h"

namespace Tovaru::Game {

// A unit without a picture, for tests of the rules.
class HeadlessUnit final : public engine::Referable,
                           public IUnitMoveController,
                           public IUnitController,
                           public IUnitViewController,
                           public ISkeletonPoints {
 public:
  // The agent moves in two dimensions, so the height of the given position is dropped here.
  HeadlessUnit(engine::paths::Pathfinder& ground, Vec3 position) : agent(ground, position.Flat()) {}
  void Advance(float seconds);  // its animation
  float AnimationTime() const { return animationTime; }
  // The length covers the repeats too: with repeatCount 3 the animation is over once animationTime
  // reaches 1.5 seconds.
  bool HasPlayed() const { return animationTime >= kAnimationLength * float(repeatCount); }

  static constexpr float kAnimationLength = 0.5f;  // seconds, of every animation; its event comes halfway

  void SetSpeed(float speed) override { agent.speed = speed; }
  void SetMoveState(bool canMove) override;
  void SetTargetPosition(std::optional<Vec3> point) override;
  void SetDeathState(bool isDead) override;
  void SetUnscaledState(bool state) override { agent.isUnscaled = state; }
  Vec3 Position() const override { return agent.Position(); }
  // Asks the speed first, so a unit whose speed is set to 0 reads as standing at once, whatever
  // velocity the agent still holds.
  Vec3 Velocity() const override { return agent.speed > 0 ? agent.Velocity() : Vec2(); }
  float Rotation() const override;
  float ViewRotation() const override { return viewRotation.value_or(Rotation()); }
  void Place(Vec3 position) override;

  void SetTarget(std::optional<Entity> next) override { target = next; }
  Vec3 HitPosition() const override { return Position(); }
  void SetPosition(Vec3 position) override { Place(position); }
  // Only a negative x mirrors the unit. Facing straight up or down has x of 0 and gives 1.
  float ScaleX() const override { return Facing().x < 0 ? -1.0f : 1.0f; }

  std::optional<AnimationType> CurrentAnimationType() const override { return animation; }
  void PlayAnimation(AnimationType type, int32_t repeats, float timeScale, bool subAnimation,
                     bool forceAnimation, bool ignoreLastLoopTrack) override;
  void SetColor(Color next) override { color = next; }

  // Whatever point is asked for, the answer is the unit's own position, since there are no bones
  // to look up.
  Vec2 GetPosition(std::string_view) const override { return agent.Position(); }

  // What only real views are asked.
  void InjectActivation(Entity, std::shared_ptr<UnitTempState>) override {}
  void InjectActivation(Entity, std::shared_ptr<UnitTempState>,
                        std::shared_ptr<const AnimTempState>) override {}
  void Disable() override {}
  // With no point given, the agent teleports to where it already stands.
  void Warp(std::optional<Vec3> point) override { agent.Teleport(point.value_or(Position()).Flat()); }
  const engine::paths::Agent* PathAgent() const override { return &agent; }
  // The divisor is kept at 0.01 or above, so a speed of 0 gives 0 / 0.01 = 0 and not a division by
  // zero. Moving at 1 with a speed of 2 gives 0.5.
  float VelocityPercent() const override { return Velocity().Length() / std::max(agent.speed, 0.01f); }
  bool ReachedDestination() const override { return agent.HasReached(); }
  Vec3 GetDirectionForView() const override { return Facing(); }
  // The interface asks a const unit for a controller that can change it, hence the cast. The
  // pointer is to the unit itself: the caller does not own it and must not keep it longer than the
  // unit lives.
  IUnitMoveController* MoveController() const override { return const_cast<HeadlessUnit*>(this); }
  IUnitViewController* ViewController() const override { return const_cast<HeadlessUnit*>(this); }
  IReleaseAction* ReleaseAction() const override { return nullptr; }
  engine::Object* SceneObject() const override { return nullptr; }
  std::string Id() const override { return {}; }
  Vec3 DamageInfoPosition() const override { return Position(); }
  bool IsAllInit() const override { return true; }
  std::string RigIdLast() const override { return {}; }
  float GetAnimationDuration(AnimationType) const override { return kAnimationLength; }
  void ResetAnimationState(bool) override {}
  // Nothing is reset; the answer only tells whether this type is the current one.
  bool TryResetCurrentAnimationState(AnimationType type) override { return type == animation; }
  engine::Object* RenderRoot() const override { return nullptr; }
  engine::Rect GetSize() const override { return {}; }
  Color GetColor() const override { return color; }

  engine::paths::Agent agent;
  std::optional<Entity> target;
  std::optional<float> viewRotation;  // of a picture that is not turned with the unit
  Color color;

 private:
  Vec2 Facing() const;  // its target while it stands, else where it goes

  AnimationType animation = AnimationType::Idle;
  float animationTime = 0;
  // Separate from agent.speed, which is how fast the unit walks and what SetSpeed changes.
  float speed = 1;  // of the animation
  int32_t repeatCount = 1;
};

// In place of the real views: units are there at once, and walk and play their animations by the clock.
void DeclareHeadlessViews();

}  // namespace Tovaru::Game
