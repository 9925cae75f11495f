/*
 * Gets ready what a battle will show. The manager loads effects, unit views, damage numbers and
 * the screens' own things together, and when all of that is there rehearses the units' skills in
 * the game's world. Its preloaders share one shelf, so a template that several need is loaded
 * once. The controller creates the manager and offers it to the rest of the game.
 */
#include "game/battle/view/preload/battle_preload.h"

#include "foundation/base/logger.h"
#include "game/battle/combat/projectiles/projectile.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/ecs/game_systems.h"
#include "game/battle/view/animation/animation_actions.h"
#include "game/core/asset_config.h"

namespace Tovaru::Game {

using namespace Components;

namespace {

// Runs the animations and shots of units once on entities that are thrown away, so that the battle's first
// ones find all that they need made, and what is wrong with them shows before it begins.
class BlueprintsPreloader {
 public:
  explicit BlueprintsPreloader(World& world) : world(world) {}

  void PreloadSkills(const UnitBlueprintData& unit) {
    for (const SkillBlueprintData* skill : unit.skills) {
      if (!skill) continue;
      for (const ActionBlueprintData* actions : {skill->actionsOnExecute, skill->actionsOnCancel}) {
        if (actions) PreloadActions(actions->components);
      }
    }
  }

 private:
  void PreloadActions(const TaskList<ActionTask>& actions) {
    for (const auto& action : actions) {
      // The registered name decides what is rehearsed, and the cast below relies on it. Actions of
      // other types are not run.
      const auto* type = action ? The<engine::TypeTable<ActionComponent>>().Of(*action) : nullptr;
      if (type && type->name == "PlayAnimation")
        PreloadAnimation(static_cast<PlayAnimationTask&>(*action->Create({})));
      if (type && type->name == "CreateProjectile") Rehearse(*action->Create({}), 1);
    }
  }

  void PreloadAnimation(const PlayAnimationTask& animation) {
    for (const auto& event : animation.Events()) {
      // An event can hold actions with animations and shots of their own, so this goes down
      // through all levels.
      PreloadActions(event->ActionsOnEvent());
      Rehearse(*event, 2);  // begins to wait, and looks whether it has come
    }
  }

  void Rehearse(ActionTask& task, int32_t runs) {
    const Entity invoker = CreateEntity(world, EntityType::Battle).Add<UnitController>();
    const Entity skill = CreateEntity(world, EntityType::Battle);
    const auto ending = engine::Subscription::Do([&] {
      for (auto made : Filter<Invoker, ProjectileTag>(world)) {
        if (made.Get<Invoker>().entity == invoker) made.Add<Destroy>();
      }
      invoker.Destroy();
      skill.Destroy();
    });
    skill.Replace(Invoker{invoker}).Replace(SelectedTargets{{invoker}});
    for (; runs > 0; --runs) task.Execute(invoker, skill, world);
  }

  World& world;
};

}  // namespace

engine::Task<> DamageInfoPreloader::Preload() {
  for (const DamageInfoPreset& preset : config.damageInfoPresets) {
    // What was loaded before is skipped, so a repeated preload goes on where a failed one stopped.
    if (!preset.enabled || templates.contains(preset.id)) continue;
    const auto pattern = co_await shelf.Load(preset.asset);
    // If another preload has put the same id here during the wait, emplace keeps the first one.
    templates.emplace(preset.id, pattern);
  }
}

engine::Object* DamageInfoPreloader::GetTemplate(const DamageInfoKey& key) const {
  const auto at = templates.find(key);
  return at == templates.end() ? nullptr : at->second.Get();
}

// The later members take references to the earlier ones, so the shelf must stay declared first and
// the rigs before the unit views.
BattlePreloadManager::BattlePreloadManager(engine::Object& container)
    : shelf(container),
      rigs(shelf, AssetConfig<BattleConfig>(), AssetConfig<UnitsViewConfig>()),
      unitsView(container, shelf, rigs, AssetConfig<BattleConfig>()),
      vfx(shelf, AssetConfig<PrepoolConfig>(), AssetConfig<BattleConfig>(), AssetConfig<FXConfig>()),
      damageInfos(shelf, AssetConfig<BattleConfig>()) {}

engine::Task<> BattlePreloadManager::Preload(UnitInfos units) {
  // The unit views get a copy of the list, because the rehearsal below still needs it.
  std::vector<engine::Task<>> loading{vfx.Preload(), unitsView.Preload(units), damageInfos.Preload()};
  if (auto* screens = FindThe<IBattleScreensPreload>()) loading.push_back(screens->Preload());
  co_await engine::All(std::move(loading));

  BlueprintsPreloader blueprints(The<Systems::IGameController>().GetWorld());
  // Only the units that were handed in are rehearsed. Those they summon are added inside the unit
  // views' preload and do not show up in this list.
  for (const auto& unit : units) {
    if (unit->blueprint.HasData()) blueprints.PreloadSkills(unit->blueprint.Data());
  }
}

void BattlePreloadController::Init() {
  // The pointer that is offered leads into the optional, so it is good only as long as this
  // controller lives and the manager is not replaced.
  bag += DI::Offer<BattlePreloadManager>(&manager.emplace(container ? *container : GetObject()));
  DebugUtils::Log("BattlePreloadManager", "Initialized");
}

}  // namespace Tovaru::Game
