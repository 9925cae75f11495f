/*
 * Turns unit and skill data into live entities. A UnitBlueprint is built from its data once, with
 * a SkillBlueprint for each filled slot, and can then set up many entities. Each setup makes fresh
 * task containers and a separate entity for each skill. Overrides pass down from the unit to its
 * skills and on to their task lists.
 */
#include "game/battle/combat/units/unit_blueprint.h"

#include "game/battle/combat/movement/movement.h"
#include "game/battle/ecs/teardown.h"

namespace Tovaru::Game::Blueprints {

// Overrides() joins the skill's own overrides with the outer ones, so the base has to be complete
// before the four lists are built from it.
SkillBlueprint::SkillBlueprint(SkillType type, const SkillBlueprintData& data,
                               const OverridesContainer& outer)
    : EcsBlueprint(&data, outer),
      type(type),
      activationTriggers(data.activationTriggers, Overrides()),
      executionConditions(data.executionConditions, Overrides()),
      actionsOnExecute(data.actionsOnExecute, Overrides()),
      actionsOnCancel(data.actionsOnCancel, Overrides()) {}

void SkillBlueprint::SetupEntity(Entity skill, World& world) const {
  skill.Get<Skill>().Init(&Data(), type, activationTriggers.CreateTasksContainer(),
                          executionConditions.CreateTasksContainer(), actionsOnExecute.CreateTasksContainer(),
                          actionsOnCancel.CreateTasksContainer());
  SetupComponents(skill, world);
}

UnitBlueprint::UnitBlueprint(const UnitBlueprintData* data, std::string id)
    : EcsBlueprint(data),
      dataId(data         ? data->id
             : id.empty() ? "empty_id"
                          : std::move(id)) {
  if (!data) return;
  // An empty slot keeps its place in the list, since the index decides the kind: with null at 1,
  // the skill at 2 is still Passive.
  for (size_t i = 0; i < data->skills.size(); ++i) {
    auto& made = skills.emplace_back();
    if (data->skills[i]) made.emplace(GetSkillType(i), *data->skills[i], Overrides());
  }
  if (data->actionsOnMove) actionsOnMove.emplace(data->actionsOnMove, Overrides());
}

void UnitBlueprint::SetupEntity(Entity unit, World& world) const {
  unit.Add<UnitTag>().Replace(MainClass{Data().mainClass});
  SetupComponents(unit, world);
  if (actionsOnMove) unit.Get<Move>().Init(actionsOnMove->CreateTasksContainer());
  unit.Get<Components::Skills>().Init();
  for (const auto& blueprint : skills) {
    if (!blueprint) continue;
    // Whether an ultimate starts by itself depends on AITag, so the unit's side must be set before
    // this loop runs.
    Entity skill = CreateEntity(world, EntityType::Battle).Replace(Invoker{unit});
    // The player starts an ultimate by hand.
    if (blueprint->Type() != SkillType::Ultimate || unit.Has<AITag>()) skill.Add<AutoActivateTag>();
    blueprint->SetupEntity(skill, world);
    // Comes after SetupEntity, because only Init hands the skill the trigger tasks that are armed
    // here.
    skill.Get<Skill>().CreateActivationTriggers(unit, skill, world);
    unit.Get<Components::Skills>().Add(blueprint->Type(), skill);
    unit.Get<RelatedEntities>().Add(skill);
  }
}

SkillType UnitBlueprint::GetSkillType(size_t index) {
  if (index == 0) return SkillType::Base;
  if (index == 1) return SkillType::Ultimate;
  // Slots 2 to 15 are Passive; 16 is the first Hidden one.
  return index < 16 ? SkillType::Passive : SkillType::Hidden;
}

SkillType UnitBlueprint::GetSkillType(const SkillBlueprintData& skill) const {
  for (const auto& each : skills) {
    // Compares ids, not addresses, so of several skills with one id the first decides.
    if (each && each->Id() == skill.id) return each->Type();
  }
  return SkillType::None;
}

const SkillBlueprint& UnitBlueprint::GetBaseSkill() const {
  for (const auto& each : skills) {
    if (each && each->Type() == SkillType::Base) return *each;
  }
  throw std::logic_error("Unit " + dataId + " has no base skill");
}

}  // namespace Tovaru::Game::Blueprints
