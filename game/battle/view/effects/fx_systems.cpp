/*
 * Drives effects and sounds from components that other code puts on entities. A request is used up
 * by removing its component or marking its entity, so it is not answered again on the next run.
 * The end of an effect takes two steps: something marks its entity with Destroy, then one of the
 * destroy systems gives its object back through ReleaseView. Effects that end by themselves have
 * already been released and pass through that step untouched.
 */
#include "engine/render/particles.h"
#include "foundation/base/logger.h"
#include "framework/router/rout_container.h"
#include "framework/ui/panels/core_screens.h"
#include "game/api/battle.h"
#include "game/api/routes.h"
#include "game/api/sound.h"
#include "game/battle/combat/damage/death.h"
#include "game/battle/combat/movement/movement.h"
#include "game/battle/combat/units/identity.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/combat/units/warm_up.h"
#include "game/battle/ecs/game_systems.h"
#include "game/battle/ecs/teardown.h"
#include "game/battle/view/effects/battle_vfx_controller.h"
#include "game/battle/view/effects/declare.h"
#include "game/battle/view/effects/spawn_effect.h"

namespace Tovaru::Game::Components {

bool FxConditionDestroyContainer::IsCompleted(World& world) const {
  // The dead are sorted out first, so no condition is asked about them. An empty list of
  // conditions counts as fulfilled, just like a missing one, and ends the effect at once.
  if (IsDead(target) || IsDead(invoker) || !conditions) return true;
  return std::all_of(conditions->begin(), conditions->end(),
                     [&](const auto& condition) { return condition->Check(target, skill, world); });
}

}  // namespace Tovaru::Game::Components

namespace Tovaru::Game::Systems {
namespace {

// Greets new units: the player's at once, enemies when they set out.
class SpawnEffectSystem final : public System {
 public:
  std::string_view Name() const override { return "SpawnEffectSystem"; }
  void Run() override {
    for (auto unit : enemies) Greet(unit, "SpawnEnemyEffect");
    for (auto unit : players) Greet(unit, "SpawnPlayerEffect");
  }

 private:
  void Greet(Entity unit, const char* tag) {
    const auto& controller = unit.Get<UnitController>();
    // The place comes from the move controller. A unit without one gets a log entry instead of an
    // effect, and still loses UnitSpawnEffect below, so it is not tried again on every run.
    if (controller.move) {
      StartEffect(unit.Get<UnitSpawnEffect>().task, controller.move->Position(), world, waits.Token())
          .Forget();
    } else {
      DebugUtils::Log(tag,
                      engine::Format("unit {0} entity {1} just lost MoveController",
                                     controller.view ? controller.view->Id() : "", ShortEntityName(unit)));
    }
    unit.Remove<UnitSpawnEffect>();
  }

  // Task and position are taken by value, because Greet removes the unit's component while this
  // still waits. The effect appears where the unit stood when greeted: one walking at 2 a second
  // is already 0.4 further on.
  static engine::Task<> StartEffect(SpawnEffectTask task, Vec3 position, World* world,
                                    engine::CancelToken token) {
    co_await engine::Delay(0.2f, std::move(token));
    task.Execute(position, *world);
  }

  Filter<UnitSpawnEffect, UnitController, PlayerTag> players{Exclude<Components::Destroy>()};
  // MovingTag is what holds enemies back: their UnitSpawnEffect stays on them unanswered until
  // they have it.
  Filter<UnitSpawnEffect, UnitController, AITag, MovingTag> enemies{Exclude<Components::Destroy>()};
  engine::CancelSource waits;
};

class FxLifecycleSystem final : public System {
 public:
  std::string_view Name() const override { return "FxLifecycleSystem"; }
  void Run() override {
    // Handles of effects that are gone are dropped, or the list of a skill that keeps making
    // effects would grow without end.
    for (auto skill : creators)
      std::erase_if(skill.Get<CreatedFx>().assets, [](Entity effect) { return !effect.IsAlive(); });
    for (auto effect : speedsToChange) UpdateSpeed(effect);
    for (auto unit : fallen) ShowDeath(unit);
  }

 private:
  static void UpdateSpeed(Entity effect) {
    const auto& controller = effect.Get<FxView>().controller;
    // The request stays on the entity in this case and is tried again. It also waits while there
    // is no FxView, as the filter asks for both.
    if (!controller) return;
    for (const auto& emitter : controller->Particles()) {
      // This builds on the present speed: 2 with a multiplier of 1.5 becomes 3, and a later 0.5
      // makes it 1.5. The component must go afterwards, or every run would multiply again.
      if (emitter) emitter->SetSpeed(emitter->Speed() * effect.Get<ChangeFxSpeed>().multiplier);
    }
    effect.Remove<ChangeFxSpeed>();
  }

  void ShowDeath(Entity unit) const {
    const auto* preset =
        effects ? effects->Presets().Find<DeathFXPreset>(unit.Get<DeathFXAsset>().preset) : nullptr;
    // The effect gets an entity of its own at the unit's place, so it does not depend on the dead
    // unit's entity. Without a preset nothing is shown, and the request is dropped all the same.
    if (preset)
      ShowEffectAt(CreateEntity(*world, EntityType::Battle), preset->death.Pick(),
                   unit.Get<Position>().value);
    unit.Remove<DeathFXAsset>();
  }

  Filter<CreatedFx> creators;
  Filter<FxView, ChangeFxSpeed> speedsToChange;
  Filter<DeathFXAsset, DeadTag, Position> fallen;
  LazyInject<BattleVfxController> effects;
};

// Only marks effects and leaves their objects alone. FXWithConditionDestroySystem gives those
// back, and so also handles marks that were set elsewhere, as when the effect's object was hidden.
class FXWithConditionSystem final : public System {
 public:
  std::string_view Name() const override { return "FXWithConditionSystem"; }
  void Run() override {
    for (auto effect : playing) {
      // A copy, so that conditions which change the world while being checked cannot take it away
      // in the middle of the call.
      const FxConditionDestroyContainer end = effect.Get<FxConditionDestroyContainer>();
      // Nothing can be asked about those who are gone.
      if (!end.target.IsAlive() || !end.skill.IsAlive() || end.IsCompleted(*world))
        effect.Add<Components::Destroy>();
    }
  }

 private:
  Filter<FxView, FxConditionDestroyContainer> playing{Exclude<Components::Destroy>()};
};

void ReleaseView(Entity effect) {
  const auto* view = effect.TryGet<FxView>();
  // ReleaseAsset can remove FxView from this very entity, so the pointer must not be used after
  // the call. An entity without a view is simply passed over.
  if (view && view->controller) view->controller->ReleaseAsset();
}

class FXWithConditionDestroySystem final : public System {
 public:
  std::string_view Name() const override { return "FXWithConditionDestroySystem"; }
  void Run() override {
    for (auto effect : ending) {
      ReleaseView(effect);
      // Copied after the release, and again before foreign code runs. The conditions are reset
      // whatever ended the effect, be it their own fulfilment, a death or a mark from elsewhere.
      const FxConditionDestroyContainer end = effect.Get<FxConditionDestroyContainer>();
      if (end.conditions) end.conditions->Reset(end.target, end.skill, *world);  // they may keep timers
    }
  }

 private:
  Filter<FxConditionDestroyContainer, Components::Destroy> ending;
};

class FxSimpleDestroySystem final : public System {
 public:
  std::string_view Name() const override { return "FxSimpleDestroySystem"; }
  void Run() override {
    for (auto effect : ending) ReleaseView(effect);
  }

 private:
  Filter<FxSimpleViewController, Components::Destroy> ending;
};

class SfxSystem final : public System {
 public:
  std::string_view Name() const override { return "SfxSystem"; }
  void Run() override {
    for (auto request : requests) {
      Play(request.Get<CreateSfx>().preset);
      // A request's entity is given up along with it, while a fallen unit below loses only its
      // component. Both happen even if the sound was not heard, so it is lost and not played
      // later.
      request.Add<Components::Destroy>();
    }
    for (auto unit : fallen) {
      Play(unit.Get<DeathSfxAsset>().preset);
      unit.Remove<DeathSfxAsset>();
    }
  }

 private:
  void Play(const SfxKey& preset) const {
    if (sounds && !IsWarmingUp(*world) && IsHeard()) sounds->Play(preset, SfxSource::World);
  }
  // The castle behind the hub is heard only where it is seen whole: shots under a chest or a chat tire.
  bool IsHeard() const {
    // Battles and demos are heard whatever page is open. If the router or the battle manager is
    // missing, the sound is let through as well.
    if (!router || !battles || battles->IsBattle() || battles->IsDemo()) return true;
    const auto* screens = GameCore::Features::Screens::CoreScreens();
    const Managers::Router::RoutRef& page = router->CurrentRout().Get();
    // A missing page means silence, but missing screens count as no open panel. On the hub's
    // battle page a shot is heard until a panel opens, and on another page not at all.
    return page && page->Data()->identifier == Managers::Router::RoutKeys::Hub::hubBattlePage &&
           !(screens && screens->IsAnyPanelOpened());
  }

  Filter<CreateSfx> requests;
  Filter<DeathSfxAsset, DeadTag> fallen;
  LazyInject<ISfxManager> sounds;
  LazyInject<IBattleManager> battles;
  LazyInject<Managers::Router::IRouter> router;
};

}  // namespace
}  // namespace Tovaru::Game::Systems

namespace Tovaru::Game {

void DeclareFxSystems() {
  using namespace Systems;
  auto& systems = The<SystemTable>();
  systems.Add<SpawnEffectSystem>("SpawnEffectSystem");
  systems.Add<FxLifecycleSystem>("FxLifecycleSystem");
  systems.Add<FXWithConditionSystem>("FXWithConditionSystem");
  systems.Add<FXWithConditionDestroySystem>("FXWithConditionDestroySystem");
  systems.Add<FxSimpleDestroySystem>("FxSimpleDestroySystem");
  systems.Add<SfxSystem>("SfxSystem");
  systems.AddOneFrame<Components::CreateSfx>("CreateSfx");
}

}  // namespace Tovaru::Game
