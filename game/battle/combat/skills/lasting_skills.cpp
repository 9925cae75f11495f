/*
 * Registers two actions whose results outlast them: a point on the ground, and a skill put on a
 * target's unit. Both build their blueprint once in OnCreated, and each Execute sets up new battle
 * entities from it. Values such as armor penetration and power are copied into the new entity at
 * that moment; upgrades are looked up through the root skill and the root invoker.
 */
#include "foundation/base/logger.h"
#include "game/battle/combat/movement/movement.h"
#include "game/battle/combat/projectiles/projectile.h"
#include "game/battle/combat/skills/declare.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/battle_records.h"
#include "game/battle/combat/units/entity_blueprints.h"
#include "game/battle/ecs/teardown.h"
#include "game/core/configs/main_config.h"

namespace Tovaru::Game::Components {

namespace {

bool IsDebug() {
  // Without a MainConfig debugging counts as off.
  const auto* config = FindThe<MainConfig>();
  return config && config->debugMode;
}

// The upgrades of a skill or, when it has none, those of its unit.
void ApplyUpgrades(std::string_view skillId, Entity entity, Entity rootInvoker, Entity rootSkill,
                   World& world) {
  // A container on the skill hides the unit's completely; the two are never merged.
  const auto* upgrades = rootSkill.TryGet<UpgradesEcsContainer>();
  if (!upgrades) upgrades = rootInvoker.TryGet<UpgradesEcsContainer>();
  if (upgrades) upgrades->SetupEntity(skillId, entity, world);
}

// Leaves something on the ground, at the first selected target or else at the unit itself.
class CreateFixedPointTask final : public ActionTask {
 public:
  // OnCreated hands data on unchecked, so the field has to be required.
  static void Fields(auto& self, auto& field) { field("fixedPoint", self.data, {.required = true}); }
  void OnCreated(const OverridesContainer& overrides) {
    blueprint = std::make_shared<FixedPointBlueprint>(data, overrides);
    isDebug = IsDebug();
  }

  bool Execute(Entity invoker, Entity skill, World& world) override {
    const Entity rootInvoker = GetRootInvoker(invoker);
    const auto selected = skill.Get<SelectedTargets>().Existing();
    const Vec3 place = GetPosition(selected.empty() ? invoker : selected[0]);

    // ParentSkill is the link that GetRootInvoker and GetRootSkill follow back from the point and
    // from what its skills make.
    Entity point = CreateEntity(world, EntityType::Battle).Replace(ParentSkill{skill});
    // The direct invoker gives armor penetration and critical chance, but the root invoker gives
    // the power. If a projectile leaves the point, its power is thus that of the unit behind the
    // projectile.
    point.Replace(ArmorPenetration(invoker.Get<ArmorPenetration>()))
        .Replace(CriticalChance(invoker.Get<CriticalChance>()))
        .Replace(Power(rootInvoker.Get<Power>()))
        .Replace(Invoker(skill.Get<Invoker>()))
        .Replace(DamageTypeInfo(skill.Get<DamageTypeInfo>()))
        .Replace(Position{place})
        .Replace(StartPosition{place});
    ReplaceSquadTag(point, invoker);
    // Has to come before the loop below, which walks the Skills that the point has after its
    // setup. Only the skill with the blueprint's id gets upgrades.
    blueprint->SetupEntity(point, world);
    point.Get<Skills>().ForEach([&](Entity inner) {
      if (inner.Get<Skill>().Id() == blueprint->SkillId())
        ApplyUpgrades(blueprint->SkillId(), inner, rootInvoker, GetRootSkill(skill), world);
    });
    if (isDebug) DebugUtils::Log("CreateFixedPointTask", "Create fixed point " + blueprint->SkillId());
    return true;
  }

 private:
  const FixedPointBlueprintData* data = nullptr;
  std::shared_ptr<const FixedPointBlueprint> blueprint;
  bool isDebug = false;
};

// Gives the units of the selected targets a skill that hurts them, such as a poison.
class CreateDotSkillToTargetTask final : public ActionTask {
 public:
  static void Fields(auto& self, auto& field) {
    field("blueprintData", self.data, {.required = true});
    field("activationConditions", self.activationConditions);
    field("limitAdded", self.limitAdded, {.min = 1});
  }
  void OnCreated(const OverridesContainer& overrides) {
    blueprint = std::make_shared<DoTBlueprint>(data, overrides);
    // Without activation conditions the pointer stays null, which Execute takes as allowed.
    if (activationConditions)
      conditions = ConditionBlueprint(activationConditions, overrides).CreateTasksContainer();
    isDebug = IsDebug();
  }

  bool Execute(Entity invoker, Entity skill, World& world) override {
    const bool isAllowed =
        !conditions || std::all_of(conditions->begin(), conditions->end(), [&](const auto& condition) {
          return condition->Check(invoker, skill, world);
        });
    // True although nothing was made: the skill goes on to its next action. False would keep it at
    // this one and ask again in the next frame.
    if (!isAllowed) return true;
    skill.Get<SelectedTargets>().ForEach([&](Entity target) {
      // A target may itself be something that a skill has made; the new skill then goes to the
      // unit behind it.
      const Entity unit = GetRootInvoker(target);
      if (!unit.Has<Skills>()) return;
      // Comes before the new skill is added, so that it is neither counted nor tagged itself.
      MakeRoom(unit);
      const Entity made = Create(unit, invoker, skill, world);
      // Who stands for long would else remember every poison that it ever had.
      unit.Get<Skills>().Remove({});
      unit.Get<Skills>().Add(SkillType::Passive, made);
      unit.Get<RelatedEntities>().Add(made);
      if (isDebug) {
        DebugUtils::Log("CreateDotSkillToTargetTask", "Create dot skill " + blueprint->SkillId() +
                                                          " target " + std::to_string(target.Id()));
      }
    });
    return true;
  }

 private:
  // Of those that the unit has, the oldest may stay; the newer ones go for the next one.
  void MakeRoom(Entity unit) const {
    const Skills::List* passive = unit.Get<Skills>().Find(SkillType::Passive);
    if (!passive) return;
    int32_t count = 0;
    // With limitAdded 2 and two poisons present, the first brings the count to 1 and stays, the
    // second brings it to 2 and is tagged. With 1, every one present is tagged. The walk is over a
    // copy, so a change to the unit's list cannot upset it.
    for (Entity each : Skills::List(*passive)) {
      const auto* skill = each.TryGet<Skill>();
      if (skill && skill->Id() == blueprint->SkillId() && ++count >= limitAdded) each.Add<LimitCountTag>();
    }
  }

  Entity Create(Entity unit, Entity invoker, Entity skill, World& world) const {
    // The skill at the start of the chain supplies the upgrades, even when a projectile's skill
    // runs this action.
    const Entity rootSkill = GetRootSkill(skill);
    Entity made = CreateEntity(world, EntityType::Battle);
    made.Replace(ArmorPenetration(invoker.Get<ArmorPenetration>()))
        .Replace(Power((rootSkill.Has<Power>() ? rootSkill : unit).Get<Power>()));
    ReplaceSquadTag(made, unit);
    blueprint->SetupSkill(unit, made, world);
    ApplyUpgrades(blueprint->SkillId(), made, GetRootInvoker(invoker), rootSkill, world);
    return made;
  }

  const DoTBlueprintData* data = nullptr;
  const ConditionBlueprintData* activationConditions = nullptr;
  int32_t limitAdded = 1;  // how many of its kind a unit may have
  std::shared_ptr<const DoTBlueprint> blueprint;
  std::shared_ptr<ConditionTasksContainer> conditions;
  bool isDebug = false;
};

}  // namespace
}  // namespace Tovaru::Game::Components

namespace Tovaru::Game {

void DeclareLastingSkills() {
  using namespace Components;
  // Configs choose a task by this name in "type"; the second name differs from that of its class.
  AddTask<CreateFixedPointTask>("CreateFixedPoint");
  AddTask<CreateDotSkillToTargetTask>("CreateSkillToTarget");
}

}  // namespace Tovaru::Game
