#pragma once
#include "game/battle/ecs/entities.h"
#include "game/battle/ecs/tasks.h"

// How units walk. Each frame, a unit's move actions say where each skill that waits to be in range wants to
// be (InvokerMoveData, TargetMoveData). From this follows whether the skill is in range and where its unit
// has to go for it. The unit then walks for the first skill that asks.
namespace Tovaru::Game::Components {

constexpr float kDistanceError = 0.5f;  // what ranges and arrivals forgive

// The actions that an entity runs while it moves, once a frame for each of its skills.
struct Move {
  void Init(std::shared_ptr<MoveTasksContainer> list) { defaultTasks = tasks = std::move(list); }
  void SetTasksContainer(std::shared_ptr<MoveTasksContainer> list) {
    if (list) tasks = std::move(list);
  }
  void ResetToDefault() {
    if (defaultTasks) tasks = defaultTasks;
  }
  // Runs them up to the first one that says no. In the next frame they begin anew.
  void StartProcess(Entity invoker, Entity skill, World& world) const;

  std::shared_ptr<MoveTasksContainer> defaultTasks;  // may be none
  std::shared_ptr<MoveTasksContainer> tasks;
};

// ---- On a skill: where its move actions want it ----

struct InvokerMoveData {
  float range = 0;  // how near the invoker must come to the target point
  float speed = 0;  // above 0: it can walk
  Vec3 position;
  Vec3 velocity;
  bool isUseCastlePosition = false;
};

struct TargetMoveData {
  Entity entity;  // nobody when the skill aims at a place
  Vec3 targetPosition;
  std::optional<Vec3> movePosition;  // walks there instead of into range
  bool isWayFirst = false;           // and does so although the target is in range
};

struct InRangeTag {};  // its invoker stands near enough to use it

// The unit stands near enough to its target to use the skill.
class InRangeTask final : public ConditionTask {
 public:
  bool Check(Entity, Entity skill, World&) override { return skill.Has<InRangeTag>(); }
};

struct MovePlan {
  Entity target;
  Vec3 destination;  // where its unit has to walk
};

// ---- On a skill and on its unit ----

struct StartMoveTag {};  // wants to walk
struct StopMoveTag {};   // wants to stand

// ---- On a unit ----

struct MovingTag {};
struct IdleTag {};
struct MoveDisabledTag {};  // neither starts nor stops
struct LeadingSkill {       // the one for which it walks, or last did
  Entity skill;
};

struct PushToApply {  // the wish for a push
  float distance = 0;
  float speed = 0;
  Vec3 direction;
  float chance = 1;
};

struct Pushed {
  bool Complete() const { return progress >= distance; }
  void SetEndPoint(Vec3 point);  // after the start point

  std::optional<Vec3> startPoint, endPoint;  // none before its first step
  float distance = 0;
  float speed = 0;
  Vec3 direction;
  float progress = 0;  // how far it has come
};

// What every move action reads of the unit.
InvokerMoveData DescribeInvoker(Entity invoker, Entity skill);

Vec3 GetPosition(Entity entity);  // (0, 0, 0) when it has none
Vec3 GetVelocity(Entity unit);

}  // namespace Tovaru::Game::Components
