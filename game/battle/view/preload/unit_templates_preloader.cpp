/*
 * Finds the templates of units and keeps pools of views copied from them. A preload adds everyone
 * who can be summoned, then loads the looks and after them the templates; a pool is made only when
 * GetPool is first asked for that kind and look. GetTemplate throws when something is wrong, which
 * fails a preload, while GetPool logs it and gives back nothing.
 */
#include "game/battle/view/preload/unit_templates_preloader.h"

#include "foundation/base/logger.h"
#include "game/battle/combat/summons/summons.h"
#include "game/battle/combat/units/looks.h"
#include "game/battle/view/animation/animation_actions.h"

namespace Tovaru::Game {

using namespace Components;

namespace {

// Goes from units to whom they summon, and on from there.
class SummonWalk {
 public:
  void ThroughSkillsOf(const UnitBlueprintData& unit) {
    for (const SkillBlueprintData* skill : unit.skills) {
      // Units can share a skill, and each is walked through only once.
      if (!skill || !seenSkills.insert(skill).second) continue;
      for (const ActionBlueprintData* actions : {skill->actionsOnExecute, skill->actionsOnCancel}) {
        if (actions) Through(actions->components);
      }
    }
  }
  UnitInfos found;

 private:
  void Through(const TaskList<ActionTask>& actions) {
    for (const auto& task : ActionTasksContainer(actions, {})) {
      if (const auto* summons = dynamic_cast<const ISummonsUnit*>(task.get())) Add(summons->SummonedKind());
      if (const auto* animation = dynamic_cast<const PlayAnimationTask*>(task.get())) {
        for (const auto& event : animation->Events()) Through(event->ActionsOnEvent());
      }
    }
  }

  void Add(const UnitBlueprintData* unit) {
    // The unit is noted before its skills are followed, which ends circles: when a slime summons a
    // slime, the second call stops here.
    if (!unit || !seenUnits.insert(unit).second) return;
    found.push_back(CreateUnitInfo(*unit, true));
    // Defenders are not summoned by a skill, so they have to be added from the slot. They come
    // right after their building and before anyone it summons.
    if (const auto* slot = unit->GetComponent<EquipSlotUnitRigComponent>()) Add(slot->rigData);
    ThroughSkillsOf(*unit);
  }

  std::set<const SkillBlueprintData*> seenSkills;
  std::set<const UnitBlueprintData*> seenUnits;
};

}  // namespace

UnitInfos UnitTemplatesPreloader::GetSummonedUnits(const UnitInfos& units) {
  SummonWalk walk;
  for (const auto& unit : units) {
    if (unit->blueprint.HasData()) walk.ThroughSkillsOf(unit->blueprint.Data());
  }
  // A member of a local is not moved by a plain return, so without the move the list would be
  // copied.
  return std::move(walk.found);
}

engine::Task<> UnitTemplatesPreloader::Preload(UnitInfos units) {
  // The walk is complete before the loop begins and has a list of its own, so units can grow here.
  for (auto& summoned : GetSummonedUnits(units)) units.push_back(std::move(summoned));
  co_await rigs.Preload(units);
  for (const auto& unit : units) co_await GetTemplate(unit);
}

engine::Task<engine::Ref<engine::Object>> UnitTemplatesPreloader::GetTemplate(UnitInfoPtr unit) {
  const RigData* look = rigs.GetRigData(*unit);
  if (!look) throw std::runtime_error("Rig " + unit->rigId + ", unitId " + unit->Id() + "  not found");
  // A look's own template goes before the common one of the configuration.
  const std::string address = look->templateOverride.empty() ? config.unitAsset : look->templateOverride;
  const auto pattern = co_await shelf.Load(address);
  // The pool takes this controller from every copy, so a template without one is turned down here,
  // before a pool is made from it.
  if (!pattern->Find<IUnitController>())
    throw std::runtime_error("The template " + address + " is not a unit's");
  co_return pattern;
}

engine::Task<engine::Ref<UnitViewPool>> UnitTemplatesPreloader::GetPool(UnitInfoPtr unit) {
  // The look is part of the key, so units of one kind with different looks never share views.
  const std::pair key(unit->Id(), rigs.GetRigData(*unit));
  if (const auto known = pools.find(key); known != pools.end()) co_return known->second.get();
  try {
    const auto pattern = co_await GetTemplate(unit);
    // Two callers can both find no pool and wait for the template. The first to return makes the
    // pool, and the second finds it here. Nothing is awaited between adding the entry and filling
    // it.
    auto& pool = pools[key];
    if (!pool) pool = CreatePool(pattern);
    co_return pool.get();
  } catch (const std::exception& error) {
    DebugUtils::Error("UnitTemplatesPreloader",
                      "Can't find template for " + unit->Id() + ": " + error.what());
    co_return nullptr;
  }
}

std::unique_ptr<UnitViewPool> UnitTemplatesPreloader::CreatePool(engine::Ref<engine::Object> pattern) const {
  // The callbacks hold references to the pattern and the container, not to this object. A copy of
  // the switched-off pattern becomes active in onGet.
  return std::make_unique<UnitViewPool>(UnitViewPool::Callbacks{
      .create = [pattern,
                 home = container] { return &engine::Copy(*pattern, home.Get()).Get<IUnitController>(); },
      .onGet = [](IUnitController& view) { view.SceneObject()->SetActive(true); },
      .onRelease =
          [home = container](IUnitController& view) {
            view.Disable();
            view.SceneObject()->SetActive(false);
            // The view may have been moved elsewhere while in use, so it is put back below the
            // container.
            view.SceneObject()->SetParent(home.Get());
          },
      .onDestroy = [](IUnitController& view) { view.SceneObject()->Destroy(); }});
}

size_t UnitTemplatesPreloader::CountViews() const {
  size_t count = 0;
  for (const auto& [key, pool] : pools) count += pool->CountAll();
  return count;
}

}  // namespace Tovaru::Game
