#include "game/battle/view/declare.h"

#include "foundation/base/di.h"
#include "game/api/battle.h"
#include "game/api/time_manager.h"
#include "game/battle/combat/effects/time_scale.h"
#include "game/battle/combat/projectiles/projectile.h"
#include "game/battle/combat/units/identity.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/game_systems.h"
#include "game/battle/ecs/tasks.h"
#include "game/battle/view/headless_unit.h"
#include "game/battle/view/projectile_flight.h"

namespace Tovaru::Game::Components {
namespace {

struct HeadlessView {
  std::shared_ptr<HeadlessUnit> unit;
};

class HeadlessProjectile final : public ProjectileFlight, public IProjectileViewController {
 public:
  using ProjectileFlight::ProjectileFlight;
  void UpdateRootPosition() override {}
  void UpdateRootRotation() override {}
  void UpdateScale() override {}
  void SetRotation(float) override {}
  void SetActiveRender(bool) override {}
};
struct HeadlessProjectileView {
  std::shared_ptr<HeadlessProjectile> projectile;
};

// Plays an animation, and runs the actions that wait for its event.
class PlayAnimationTask final : public ActionTask, public IPlaysAnimation {
 public:
  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("aniType", self.aniType);
    field("repeatCount", self.repeatCount, {.min = 1});
    field("timeScale", self.timeScale);
    field("actionsOnEvent", self.actionsOnEvent, {.key = ""});
  }
  void OnCreated(const OverridesContainer& overrides) {
    tasks = TasksContainer<ActionTask>(actionsOnEvent, overrides);
  }
  AnimationType AniKey() const override { return aniType; }

  bool Execute(Entity invoker, Entity skill, World& world) override {
    const auto* view = invoker.TryGet<HeadlessView>();
    if (!view) return true;
    if (!std::exchange(isPlaying, true)) {
      view->unit->PlayAnimation(aniType, repeatCount, timeScale, false, true, false);
      if (tasks.Count() > 0) ++invoker.Get<EventTaskListener>().waiting;
    }
    if (tasks.Count() == 0) return true;
    const bool isTime = view->unit->CurrentAnimationType() != aniType ||
                        view->unit->AnimationTime() >= HeadlessUnit::kAnimationLength / 2;
    if (!isTime) return false;
    invoker.Replace(AniEventInfo{view->unit->Position()});
    for (const auto& task : tasks) task->Execute(invoker, skill, world);
    invoker.Remove<AniEventInfo>();
    --invoker.Get<EventTaskListener>().waiting;
    return true;
  }
  void Cancel(Entity invoker, Entity skill, World& world) override {
    if (isPlaying && tasks.Count() > 0) {
      if (auto* listener = invoker.TryGet<EventTaskListener>())
        listener->waiting = std::max(listener->waiting - 1, 0);
    }
    for (const auto& task : tasks) task->Cancel(invoker, skill, world);
    isPlaying = false;
  }
  void Reset(Entity invoker, Entity skill, World& world) override {
    isPlaying = false;
    tasks.Reset(invoker, skill, world);
  }

 private:
  AnimationType aniType = AnimationType::None;
  int32_t repeatCount = 1;
  float timeScale = -1;
  TaskList<ActionTask> actionsOnEvent;
  TasksContainer<ActionTask> tasks;
  bool isPlaying = false;
};

}  // namespace
}  // namespace Tovaru::Game::Components

namespace Tovaru::Game::Systems {
namespace {

class CreateHeadlessUnitSystem final : public System {
 public:
  std::string_view Name() const override { return "CreateHeadlessUnitSystem"; }
  void Run() override {
    for (auto entity : units) {
      auto unit = std::make_shared<HeadlessUnit>(locations->GetPathfinder(), entity.Get<Position>().value);
      ChooseAvoidance(entity, unit->agent);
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
    if (agent.searchesAgain) {
      agent.searchInterval = avoidance->repathRate;
      entity.Add<PerfectAvoidanceTag>();
    } else {
      entity.Add<NotPerfectAvoidanceTag>();
    }
  }

  Filter<UnitTag, Position> units{Exclude<UnitController, Components::Destroy>()};
  LazyInject<ILocationsController> locations;
};

class CreateHeadlessProjectileSystem final : public System {
 public:
  std::string_view Name() const override { return "CreateHeadlessProjectileSystem"; }
  void Run() override {
    for (auto entity : flying) CreateView(entity, entity.Get<Position>().value);
    for (auto entity : circling) CreateView(entity, entity.Get<Position>().value);
  }

 private:
  static void CreateView(Entity entity, Vec3 position) {
    auto made = std::make_shared<HeadlessProjectile>(position);
    entity.Replace(ProjectileController{made.get(), made.get()})
        .Replace(HeadlessProjectileView{std::move(made)});
  }
  Filter<Position, ProjectileTag> flying{Exclude<ProjectileController, Components::Destroy>()};
  Filter<Position, SkillProjectile> circling{Exclude<ProjectileController, Components::Destroy>()};
};

// Walks and animates everybody. Bodies go when they have played their death.
class HeadlessUnitSystem final : public System {
 public:
  std::string_view Name() const override { return "HeadlessUnitSystem"; }
  void Run() override {
    if (!locations) return;  // nobody can stand anywhere yet
    locations->GetPathfinder().Step(time->ScaledDeltaTime(), time->DeltaTime());
    for (auto entity : units) {
      HeadlessUnit& unit = *entity.Get<HeadlessView>().unit;
      unit.Advance(GetAnimationStep(entity, time->ScaledDeltaTime()));
      if (unit.CurrentAnimationType() == AnimationType::Death && unit.HasPlayed())
        entity.Add<Components::Destroy>();
    }
  }

 private:
  Filter<HeadlessView> units;
  LazyInject<ILocationsController> locations;
  LazyInject<ITimeManager> time;
};

}  // namespace
}  // namespace Tovaru::Game::Systems

namespace Tovaru::Game {

void DeclareHeadlessViews() {
  using namespace Systems;
  auto& systems = The<SystemTable>();
  systems.Add<CreateHeadlessUnitSystem>("CreateUnitViewSystem");
  systems.Add<CreateHeadlessProjectileSystem>("CreateProjectileViewSystem");
  systems.Add<HeadlessUnitSystem>("RunStateSystem");
  AddTask<PlayAnimationTask>("PlayAnimation");
}

}  // namespace Tovaru::Game
