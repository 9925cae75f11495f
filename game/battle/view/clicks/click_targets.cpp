/*
 * Puts buttons over units that a skill has selected, and takes them away again. The action creates
 * an entity with a CreateTargetUIView as its wish; one system trades the wish for a button, the
 * next keeps the button over its target or marks the entity with Destroy, and the last gives the
 * button back to the container. The state of a button thus lies in the components of its entity,
 * and the systems pass it on by adding and removing them. A second action opens an alert.
 */
#include "foundation/base/logger.h"
#include "game/api/click_target.h"
#include "game/api/navigation.h"
#include "game/api/routes.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/game_systems.h"
#include "game/battle/view/clicks/declare.h"
#include "game/battle/view/preload/battle_preload.h"

// A unit that can be tapped has an entity of its own for that, which holds a button of the screen over it.
namespace Tovaru::Game::Components {
namespace {

// Its presence means that the entity still has a button to give back.
struct ClickTargetViewController {
  engine::Ref<IClickTarget> clickTarget;
};

// Makes the selected units tappable. The tap is told to the unit behind the skill.
class CreateUnitClickTargetAction final : public ActionTask {
 public:
  bool Execute(Entity invoker, Entity skill, World&) override {
    // Executions share one source until Cancel or Reset drops it, and the next one makes a new
    // source. Click entities that already exist are not touched by that.
    if (!creations) creations = std::make_shared<engine::CancelSource>();
    if (const auto* selected = skill.TryGet<SelectedTargets>(); selected && preload)
      selected->ForEach(
          [&](Entity target) { Create(&preload->Rigs(), invoker, target, creations->Token()).Forget(); });
    // Reports success at once, though the looks may still be loading and the entities follow
    // later.
    return true;
  }
  void Cancel(Entity, Entity, World&) override { creations = nullptr; }
  void Reset(Entity, Entity, World&) override { creations = nullptr; }

 private:
  static engine::Task<> Create(RigsPreloader* rigs, Entity invoker, Entity target,
                               engine::CancelToken token) {
    const auto* data = target.TryGet<UnitData>();
    if (!data || !data->unitInfo || !target.Has<Position>()) co_return;
    // Copied before the wait, so it may be out of date when the entity is made.
    // UpdateUIClickSystem then moves the button to where the target stands.
    const Position place = target.Get<Position>();
    const auto look = co_await rigs->GetRigInfoAsync(rigs->GetRigData(*data->unitInfo));
    // Skill, invoker and target may have changed during the wait, so what was true above is tested
    // again.
    if (!look || token.IsCancelled() || !invoker.IsAlive() || !target.IsAlive()) co_return;

    const Entity owner = GetRootInvoker(invoker);
    if (!owner.IsAlive()) co_return;
    const Entity click = CreateEntity(*owner.GetWorld(), EntityType::Battle);
    click.Replace(Invoker{owner}).Replace(place).Replace(CreateTargetUIView{look->clickTargetTemplate});
    // Update reads the target from here on each run, both to follow it and to notice its death.
    click.Get<Targets>().SetFixedTarget(target);
    // Ties the click entity to the unit that is told of the tap, not to the one that is tapped.
    owner.Get<RelatedEntities>().Add(click);
  }

  LazyInject<BattlePreloadManager> preload;
  std::shared_ptr<engine::CancelSource> creations;
};

// Opens the dog's offer.
class OpenDogMopsAlertAction final : public ActionTask {
 public:
  bool Execute(Entity, Entity, World&) override {
    // Does not wait for the alert. Without navigation nothing opens, and the task still counts as
    // done.
    if (navigation) navigation->Open(Managers::Router::RoutKeys::Alerts::dogMopsUpgradeInfoAlert).Forget();
    return true;
  }

 private:
  LazyInject<INavigation> navigation;
};

}  // namespace
}  // namespace Tovaru::Game::Components

namespace Tovaru::Game::Systems {
namespace {

// Without a battle screen the wishes wait.
class CreateUIClickSystem final : public System {
 public:
  std::string_view Name() const override { return "CreateUIClickSystem"; }
  void Run() override {
    if (wishes.IsEmpty() || !container) return;
    for (auto entity : wishes) {
      if (IClickTarget* button = container->CreateClickTarget(entity)) {
        // RenderedTag is added only when the container has really supplied a button.
        entity.Replace(ClickTargetViewController{button}).Add<RenderedTag>();
      } else {
        const auto& pattern = entity.Get<CreateTargetUIView>().pattern;
        DebugUtils::Error(Name(),
                          engine::Format("can't create clickTarget {0} template{1}", ShortEntityName(entity),
                                         pattern ? pattern->SceneComponent().GetObject().Name() : ""));
        entity.Add<Destroy>();
      }
      // Done after success and failure alike, so a wish is tried once and a failure is logged
      // once, not on each run.
      entity.Remove<CreateTargetUIView>();
    }
  }

 private:
  Filter<CreateTargetUIView> wishes{Exclude<Destroy>()};
  LazyInject<IClickTargetContainer> container;
};

class UpdateUIClickSystem final : public System {
 public:
  std::string_view Name() const override { return "UpdateUIClickSystem"; }
  void Run() override {
    for (auto entity : following) {
      const Entity target = GetTarget(entity);
      const auto* place = target.TryGet<Position>();
      const auto& button = entity.Get<ClickTargetViewController>().clickTarget;
      // The button goes when its target has no position, when it has itself disappeared, or when
      // the target is dead.
      if (place && button && !IsDead(target)) {  // a body fades for a while, and answers no tap
        button->UpdateCanvasPosition(place->value);
      } else {
        // Only marks the entity. The button is still held and is released by DestroyUIClickSystem,
        // so that an entity marked elsewhere takes the same way out.
        entity.Add<Destroy>();
      }
    }
  }

 private:
  Filter<ClickTargetViewController, Targets> following{Exclude<Destroy>()};
};

class DestroyUIClickSystem final : public System {
 public:
  std::string_view Name() const override { return "DestroyUIClickSystem"; }
  void Run() override {
    // Has to run while the marked entities still exist, since the button can be reached only
    // through them.
    for (auto entity : leaving) {
      const auto& button = entity.Get<ClickTargetViewController>().clickTarget;
      // The button or the container may be gone already, and then there is nothing to give back.
      if (button && container) container->ReleaseItem(*button);
      // Takes the entity out of this filter, so its button is not released a second time.
      entity.Remove<ClickTargetViewController>();
    }
  }

 private:
  Filter<ClickTargetViewController, Destroy> leaving;
  LazyInject<IClickTargetContainer> container;
};

}  // namespace
}  // namespace Tovaru::Game::Systems

namespace Tovaru::Game {

void DeclareClickActions() {
  using namespace Components;
  AddTask<CreateUnitClickTargetAction>("CreateUnitClickTarget");
  AddTask<OpenDogMopsAlertAction>("OpenDogMopsAlert");
}

void DeclareClickSystems() {
  using namespace Systems;
  auto& systems = The<SystemTable>();
  systems.Add<CreateUIClickSystem>("CreateUIClickSystem");
  systems.Add<UpdateUIClickSystem>("UpdateUIClickSystem");
  systems.Add<DestroyUIClickSystem>("DestroyUIClickSystem");
}

}  // namespace Tovaru::Game
