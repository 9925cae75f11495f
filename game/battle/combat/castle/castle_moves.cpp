#include "game/battle/combat/castle/castle_moves.h"

#include "engine/core/random.h"
#include "game/battle/combat/castle/declare.h"
#include "game/battle/combat/movement/ground.h"
#include "game/battle/combat/movement/movement.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/blueprint_store.h"

namespace Tovaru::Game::Components {

namespace {
struct MainCastles {
  Filter<MainCastleTag, Position> all;
};
}  // namespace

std::optional<Vec2> CastlePlace::Find(World& world) {
  if (found) return found;
  const Entity castle = world.Shared<MainCastles>().all.First();
  if (castle.IsAlive()) found = GetPosition(castle).Flat();
  return found;
}

namespace {

// Slides the unit out of the castle within a second. From then on its other actions lead it.
class MoveFromCastleTask final : public ActionTask {
 public:
  static void Fields(auto& self, auto& field) {
    field("isPlayer", self.isPlayer);
    field("radius", self.castleRadius, {.min = 0});
    field("angle", self.angle);
    field("otherMove", self.otherMove, {.required = true, .key = ""});
  }
  void OnCreated(const OverridesContainer& overrides) {
    moveTask = MoveBlueprint(otherMove, overrides).CreateTasksContainer();
  }

  bool Execute(Entity invoker, Entity skill, World& world) override {
    const auto* controller = invoker.TryGet<UnitController>();
    if (isOut || !controller) {
      for (const auto& task : *moveTask) task->Execute(invoker, skill, world);
      return true;
    }
    const auto place = castle.Find(world);
    if (!place) {
      const auto spawnPoint = locations ? locations->CastleSpawnPoint() : std::nullopt;
      if (spawnPoint && controller->view) controller->view->SetPosition(*spawnPoint);
      return false;
    }
    const Vec2 exit =
        *place + Vec2{std::sin(angle * engine::kDegrees), -std::cos(angle * engine::kDegrees)} * castleRadius;
    passed += time.Delta();
    if (controller->view) controller->view->SetPosition(engine::Lerp(*place, exit, engine::Clamp01(passed)));

    InvokerMoveData own = DescribeInvoker(invoker, skill);
    own.range = 0;
    skill.Replace(own).Replace(TargetMoveData{{}, exit, exit});
    isOut = Distance(own.position.Flat(), exit) <= kDistanceError;
    return true;
  }

  void Cancel(Entity invoker, Entity skill, World& world) override {
    if (!isOut) return;
    for (const auto& task : *moveTask) task->Cancel(invoker, skill, world);
  }

 private:
  bool isPlayer = false;  // files say it, but the way is the same for both sides
  float castleRadius = 0;
  float angle = 0;  // degrees to the right of straight down, so that each hero has a place of his own
  const MoveBlueprintData* otherMove = nullptr;

  std::shared_ptr<MoveTasksContainer> moveTask;
  CastlePlace castle;
  PausableTime time;
  LazyInject<ILocationsController> locations;
  float passed = 0;  // seconds since it set out
  bool isOut = false;
};

// Goes from one place to the next: near somebody whom the skill could aim at and the player sees, else near
// where the unit first stood.
class MoveRandomPointsAction final : public ActionTask {
 public:
  static void Fields(auto& self, auto& field) { field("countTargets", self.countTargets, {.min = 0}); }
  bool Execute(Entity invoker, Entity skill, World&) override {
    InvokerMoveData own = DescribeInvoker(invoker, skill);
    if (const auto* speed = skill.TryGet<MovementSpeed>()) own.speed = speed->value;
    if (!start) start = own.position;
    if (!next || Distance(own.position.Flat(), next->point.Flat()) < kNear) next = ChooseNext(invoker, skill);
    skill.Replace(own).Replace(TargetMoveData{next->entity, next->point, next->point, true});
    return true;
  }

 private:
  struct Goal {
    Entity entity;
    Vec3 point;
  };
  static constexpr float kNear = 3;

  Goal ChooseNext(Entity invoker, Entity skill) const {
    const std::vector<Entity> seen =
        invoker.Has<UnitController>() ? FindVisible(skill.Get<Targets>()) : std::vector<Entity>();
    if (seen.empty()) return {invoker, ground.DrawPoint(start->Flat(), 2, 5)};
    auto& random = The<engine::Random>();
    const Entity chosen = seen[size_t(random.Range(0, int32_t(seen.size())))];
    const float x = random.Range(-kNear, kNear), y = random.Range(-kNear, kNear);
    return {chosen, ground.Snap(GetPosition(chosen) + Vec3(x, y))};
  }
  std::vector<Entity> FindVisible(const Targets& targets) const {
    std::vector<Entity> visible = targets.All();
    std::erase_if(visible,
                  [&](Entity entity) { return !entity.Has<Position>() || !IsVisible(GetPosition(entity)); });
    return visible;
  }
  bool IsVisible(Vec3 point) const { return !cameras || cameras->IsVisible(point, {1.5f, 1.5f, 0.5f}); }

  int32_t countTargets = 0;  // files may say it, but it changes nothing about the way
  std::optional<Vec3> start;
  std::optional<Goal> next;
  Ground ground;
  LazyInject<ICamerasController> cameras;
};

// Walks around the castle, by an angle at a time.
class MoveRandomPointsByCastleAction final : public ActionTask {
 public:
  static void Fields(auto& self, auto& field) {
    field("minRadius", self.minRadius, {.min = 0});
    field("maxRadius", self.maxRadius, {.min = 0});
    field("angleStep", self.angleStep);
    field("isPlayer", self.isPlayer);
  }
  bool Execute(Entity invoker, Entity skill, World& world) override {
    if (!invoker.Has<UnitController>()) return false;
    const InvokerMoveData own = DescribeInvoker(invoker, skill);
    const Vec2 here = own.position.Flat();
    if (!next || Distance(here, *next) <= kNear) next = ChooseNext(here, castle.Find(world));
    skill.Replace(own).Replace(TargetMoveData{invoker, *next, *next, true});
    return true;
  }

 private:
  static constexpr float kNear = 3;

  Vec2 ChooseNext(Vec2 here, std::optional<Vec2> place) const {
    if (!place) return here;
    const Vec2 out = here - *place;
    return ground.DrawPoint(*place, minRadius, maxRadius,
                            std::atan2(out.y, out.x) + angleStep * engine::kDegrees);
  }

  float minRadius = 0;
  float maxRadius = 0;
  float angleStep = 0;    // degrees
  bool isPlayer = false;  // files say it, but the way is the same for both sides
  CastlePlace castle;
  std::optional<Vec2> next;
  Ground ground;
};

}  // namespace
}  // namespace Tovaru::Game::Components

namespace Tovaru::Game {

void DeclareCastleMoves() {
  using namespace Components;
  AddTask<MoveFromCastleTask>("MoveFromCastle");
  AddTask<MoveRandomPointsAction>("MoveRandomPoints");
  AddTask<MoveRandomPointsByCastleAction>("MoveRandomPointsByCastle");
}

}  // namespace Tovaru::Game
