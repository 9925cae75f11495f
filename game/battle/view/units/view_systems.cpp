/*
 * Ties the lifetime of unit views to that of their entities: views are asked for, changed while
 * the unit lives, and released once it is marked Destroy. The systems don't call each other but
 * meet through components on the units, so adding or removing a component is what hands a unit on
 * or ends the work on it. The system types are private here, which is why DeclareUnitViews()
 * enters them in the system table.
 */
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/game_systems.h"
#include "game/battle/view/units/declare.h"
#include "game/battle/view/units/defenders.h"
#include "game/battle/view/units/unit_controller.h"
#include "game/battle/view/units/unit_movers.h"

namespace Tovaru::Game::Systems {
namespace {

// While one view is still being loaded, the next ones are asked for only now and then.
class CreateUnitViewSystem final : public System {
 public:
  std::string_view Name() const override { return "CreateUnitViewSystem"; }
  void Run() override {
    constexpr float kLongestWait = 0.2f;  // seconds, of all who wait together
    if (!views) return;
    for (Entity unit : units) {
      // The time is added once for each waiting unit, not once a frame. With five units and steps
      // of 0.03 s the sum is 0.15 after the first frame and 0.21 at the second unit of the next,
      // which is then let through. The main castle doesn't wait, but it too sets the sum back to
      // 0.
      waited += time->ScaledDeltaTime();
      if (waited <= kLongestWait && !unit.Has<MainCastleTag>() && !creation.IsDone()) continue;
      waited = 0;
      // The tag goes on before the view exists. As the filter excludes it, a unit whose view is
      // still loading isn't asked for again.
      creation = views->CreateView(unit.Add<RenderedTag>());
    }
  }

 private:
  Filter<UnitTag> units{Exclude<RenderedTag, Destroy>()};
  LazyInject<BattleUnitsController> views;
  LazyInject<ITimeManager> time;
  engine::Task<> creation;
  float waited = 0;
};

class DestroyUnitViewSystem final : public System {
 public:
  std::string_view Name() const override { return "DestroyUnitViewSystem"; }
  void Run() override {
    for (auto unit : leaving) {
      // A unit may have lost its view or have no release action. Its component is still removed
      // below, which takes it out of the filter, so a view is released once.
      if (IUnitController* view = unit.Get<UnitController>().view.Get(); view && view->ReleaseAction())
        view->ReleaseAction()->Release(*view);
      unit.Remove<UnitController>();
    }
  }

 private:
  Filter<UnitController, Destroy> leaving;
};

class UpdateSkinCollectionSystem final : public System {
 public:
  std::string_view Name() const override { return "UpdateSkinCollectionSystem"; }
  void Run() override {
    for (auto request : requests) {
      const auto action = request.Get<UpdateCustomSkin>().skinAction;
      request.Get<SelectedTargets>().ForEach([&](Entity target) {
        // A target skipped here isn't tried again later, because UpdateCustomSkin is declared
        // below as a one-frame component. The update runs on without being awaited.
        if (action && looks && !IsDead(target) && !target.Has<Destroy>())
          action->TryUpdateViewAsync(target, *looks).Forget();
      });
    }
  }

 private:
  Filter<UpdateCustomSkin, SelectedTargets> requests;
  LazyInject<ICastleLooks> looks;
};

class InjectGroupAnimationSystem final : public System {
 public:
  std::string_view Name() const override { return "InjectGroupAnimationSystem"; }
  void Run() override {
    for (auto unit : defenders) {
      const auto& group = unit.Get<InjectGroup>().group;
      // A failed join leaves the component in place, so it is tried again at the next run. The
      // filter also holds a unit back until it has its UnitController.
      if (group && group->TryJoin()) unit.Remove<InjectGroup>();
    }
  }

 private:
  Filter<InjectGroup, UnitController> defenders;
};

// Everybody takes a step, and their views with them.
class PathfinderSystem final : public System {
 public:
  std::string_view Name() const override { return "PathfinderSystem"; }
  void Run() override {
    if (walkers.IsEmpty() || !locations) return;
    // One step moves all agents, and it must come before the loop: views that followed first would
    // show the positions of the step before.
    locations->GetPathfinder().Step(time->ScaledDeltaTime(), time->DeltaTime());
    for (auto unit : walkers) {
      if (const auto& mover = unit.Get<WalkingView>().mover) mover->FollowAgent();
    }
  }

 private:
  Filter<WalkingView> walkers;
  LazyInject<ILocationsController> locations;
  LazyInject<ITimeManager> time;
};

}  // namespace
}  // namespace Tovaru::Game::Systems

namespace Tovaru::Game {

void DeclareUnitViews() {
  using namespace Systems;
  auto& systems = The<SystemTable>();
  systems.Add<UpdateSkinCollectionSystem>("UpdateSkinCollectionSystem");
  systems.Add<CreateUnitViewSystem>("CreateUnitViewSystem");
  systems.Add<InjectGroupAnimationSystem>("InjectGroupAnimationSystem");
  systems.Add<PathfinderSystem>("PathfinderSystem");
  systems.Add<DestroyUnitViewSystem>("DestroyUnitViewSystem");
  systems.AddOneFrame<SetColorTag>("SetColorTag");
  systems.AddOneFrame<UpdateCustomSkin>("UpdateCustomSkin");

  auto& types = The<engine::ComponentTypes>();
  types.Add<BattleUnitsController>("BattleUnitsController");
  // The strings leave out the namespaces, so types of the same name in Controllers and Animation
  // would be entered under one string.
  types.Add<Controllers::UnitController>("UnitController");
  types.Add<Controllers::CastleController>("CastleController");
  types.Add<Controllers::FadeShowUnitViewController>("FadeShowUnitViewController");
  types.Add<Controllers::FadeSpriteViewController>("FadeSpriteViewController");
  types.Add<Animation::UnitViewController>("UnitViewController");
  types.Add<UnitMoveController>("UnitMoveController");
  types.Add<UnitNotMoveController>("UnitNotMoveController");
  types.Add<UnitObstacle>("UnitObstacle");
  types.Add<UnitHealthController>("UnitHealthController");
  types.Add<UnitLifetimeController>("UnitLifetimeController");
}

}  // namespace Tovaru::Game
