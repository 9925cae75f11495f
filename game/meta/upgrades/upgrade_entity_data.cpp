/*
 * Carries the value of a property to the component that can take it. An entry ties a unit
 * blueprint, and perhaps one of its skills, to a component; Apply picks the component and lets it
 * write to the entity. The variant for skills first swaps the unit for the entity of its skill.
 */
#include "game/meta/upgrades/upgrade_entity_data.h"

namespace Tovaru::Game {

engine::NameTable<ActionType> EnumNames(ActionType) {
  using enum ActionType;
  return {{"None", None},
          {"Trigger", Trigger},
          {"Condition", Condition},
          {"Execute", Execute},
          {"Cancel", Cancel}};
}

const Blueprints::UnitBlueprint* UpgradeEntityData::Blueprint() const {
  // Built on the first call and kept, so this const method writes to the entry; first calls from
  // two threads would have to be kept apart.
  if (blueprint && !unitBlueprint) unitBlueprint.emplace(blueprint);
  return unitBlueprint ? &*unitBlueprint : nullptr;
}

const Blueprints::SkillBlueprint* UpgradeEntityData::Skill() const {
  if (!blueprint || !skill) return nullptr;
  for (const auto& each : Blueprint()->Skills()) {
    if (each && each->Id() == skill->id) return &*each;
  }
  return nullptr;
}

Entity UpgradeEntityData::FindSkill(Entity unit) const {
  const auto* wanted = Skill();
  const auto* skills = unit.TryGet<Components::Skills>();
  const auto* ofType = wanted && skills ? skills->Find(wanted->Type()) : nullptr;
  if (!ofType) return {};
  for (Entity each : *ofType) {
    const auto* carried = each.TryGet<Components::Skill>();
    if (carried && carried->Id() == wanted->Id()) return each;
  }
  return {};
}

const Blueprints::Component* UpgradeEntityData::ComponentData() const {
  // Fields reads componentData into one of the four, chosen by actionType. With none set the
  // result is null, which Apply answers with false.
  if (trigger) return trigger.get();
  if (condition) return condition.get();
  if (action) return action.get();
  return stat.get();
}

bool UpgradeEntityData::Apply(Entity entity, float value) const {
  const Blueprints::Component* component = ComponentData();
  return blueprint && component && component->Apply(entity, value);
}

bool UpgradeSkillData::Apply(Entity entity, float value) const {
  // Checked before the fallback below, so a skill that its blueprint does not have cannot end up
  // as a value on the unit.
  if (!Skill()) return false;
  const Entity carried = FindSkill(entity);
  return UpgradeEntityData::Apply(carried.IsAlive() ? carried : entity, value);
}

}  // namespace Tovaru::Game
