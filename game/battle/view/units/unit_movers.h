#pragma once
#include "game/battle/view/units/unit_set_up.h"

namespace Tovaru::Game {

// Walks a unit over the ground of the location, and tells its picture where to look.
class UnitMoveController final : public engine::Component, public IUnitMoveController {
 public:
  void InjectActivation(Entity unit, std::shared_ptr<UnitTempState> setUp) override;
  void Disable() override;
  void FollowAgent();  // puts its object where it has walked to

  void SetSpeed(float speed) override;
  void SetMoveState(bool canMove) override;
  void SetTargetPosition(std::optional<Vec3> point) override;
  void Warp(std::optional<Vec3> point) override;
  void Place(Vec3 position) override;
  void SetDeathState(bool isDead) override;
  void SetUnscaledState(bool isOn) override;

  const engine::paths::Agent* PathAgent() const override { return agent ? &*agent : nullptr; }
  Vec3 Position() const override { return agent ? agent->Position() : GetObject().Position(); }
  Vec3 Velocity() const override { return Stands() ? Vec2() : agent->Velocity(); }
  float VelocityPercent() const override;
  bool ReachedDestination() const override { return !agent || agent->HasReached(); }
  float Rotation() const override;
  float ViewRotation() const override;
  Vec3 GetDirectionForView() const override;

  static void Fields(auto& self, auto& field) {
    field("shape", self.shape);
    field("restDirection", self.restDirection);
  }

 private:
  bool Stands() const { return !agent || state->speed == 0; }
  Vec2 Heading() const { return agent ? agent->Heading() : Vec2{0, 1}; }
  bool TakeDestination(std::optional<Vec3> point);  // false when that is where it goes already
  void ChooseAvoidance();
  std::optional<Vec2> WayToTarget(Entity owner) const;

  engine::paths::AgentShape shape;  // a unit with a wider body takes more room
  Vec2 restDirection;  // where it looks while it stands and has nobody to fight; none: as it did last

  LazyInject<ILocationsController> locations;
  Entity entity;
  std::shared_ptr<UnitTempState> state;
  std::optional<engine::paths::Agent> agent;  // while it is bound
  mutable std::optional<Vec2> directionCache;
  mutable Vec2 groupFacing{0, 1};  // stays while the group has no target
};

// For buildings and those who stand on them: it answers the same questions, and does nothing that it is told.
class UnitNotMoveController final : public engine::Component, public IUnitMoveController {
 public:
  void InjectActivation(Entity unit, std::shared_ptr<UnitTempState>) override { entity = unit; }
  void Disable() override { entity = {}; }

  void SetSpeed(float) override {}
  void SetMoveState(bool) override {}
  void SetTargetPosition(std::optional<Vec3>) override {}
  void Warp(std::optional<Vec3>) override {}
  void Place(Vec3) override {}
  void SetDeathState(bool) override {}
  void SetUnscaledState(bool) override {}

  const engine::paths::Agent* PathAgent() const override { return nullptr; }
  Vec3 Position() const override { return GetObject().Position().Flat(); }
  Vec3 Velocity() const override { return {}; }
  float VelocityPercent() const override { return 0; }
  bool ReachedDestination() const override { return true; }
  float Rotation() const override { return ViewRotation(); }
  float ViewRotation() const override;
  Vec3 GetDirectionForView() const override;

  void CheckSpeedMoveEntity() const;  // tells the makers of a unit that has a speed, but cannot walk

  static void Fields(auto& self, auto& field) { field("restDirection", self.restDirection); }

 private:
  static constexpr Vec2 kNoTurn{1, 0};  // along an axis, so its picture keeps the facing that it has

  Vec2 restDirection = kNoTurn;  // where it looks while there is nobody to shoot at
  Entity entity;
};

// A round place under a building, which those who walk go around.
class UnitObstacle final : public engine::Component {
 public:
  void OnLateFrame() override;
  void OnDeactivated() override { agent.reset(); }

  static void Fields(auto& self, auto& field) { field("radius", self.radius, {.min = 0}); }

 private:
  float radius = 1;
  LazyInject<ILocationsController> locations;
  std::optional<engine::paths::Agent> agent;
};

namespace Components {
struct WalkingView {  // on a unit that the pathfinder moves
  engine::Ref<UnitMoveController> mover;
};
}  // namespace Components

}  // namespace Tovaru::Game
