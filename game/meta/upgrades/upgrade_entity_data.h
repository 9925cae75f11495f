#pragma once
#include "game/battle/combat/units/unit_blueprint.h"

namespace Tovaru::Game {

// Which list of a skill a component belongs in. None: it is one of the entity itself.
enum class ActionType : int32_t { None = 0, Trigger = 1, Condition = 2, Execute = 3, Cancel = 4 };
engine::NameTable<ActionType> EnumNames(ActionType);

// One place where the value of a property lands: a stat of a unit.
//
//   { "type": "UpgradeEntityData", "blueprint": "units/castle", "componentData": { "type": "Health" } }
class UpgradeEntityData {
 public:
  virtual ~UpgradeEntityData() = default;

  std::string_view UnitId() const { return blueprint ? std::string_view(blueprint->id) : ""; }
  const Blueprints::UnitBlueprint* Blueprint() const;  // or none
  const Blueprints::SkillBlueprint* Skill() const;     // none unless the blueprint has the entry's skill
  Entity FindSkill(Entity unit) const;                 // the unit's entity of that skill, or nobody
  const Blueprints::Component* ComponentData() const;

  virtual bool Apply(Entity entity, float value) const;  // false when it has no place for the value

  static void Fields(auto& self, auto& field) {
    field("blueprint", self.blueprint);
    field("skill", self.skill);
    field("actionType", self.actionType);
    switch (self.actionType) {  // the lists have their own names of types
      case ActionType::Trigger:
        return field("componentData", self.trigger);
      case ActionType::Condition:
        return field("componentData", self.condition);
      case ActionType::Execute:
      case ActionType::Cancel:
        return field("componentData", self.action);
      default:
        return field("componentData", self.stat);
    }
  }

  const Blueprints::UnitBlueprintData* blueprint = nullptr;
  const Blueprints::SkillBlueprintData* skill = nullptr;

 private:
  ActionType actionType = ActionType::None;
  std::shared_ptr<const Blueprints::EcsComponent> stat;
  std::shared_ptr<const Blueprints::TriggerComponent> trigger;
  std::shared_ptr<const Blueprints::ConditionComponent> condition;
  std::shared_ptr<const Blueprints::ActionComponent> action;
  mutable std::optional<Blueprints::UnitBlueprint> unitBlueprint;
};

// A stat of one of the unit's skills. A unit that does not carry the skill takes the value itself.
class UpgradeSkillData : public UpgradeEntityData {
 public:
  bool Apply(Entity entity, float value) const override;

  static void Fields(auto&, auto&) {}
};

// A task of one of the unit's skills.
class UpgradeTaskData final : public UpgradeSkillData {};

}  // namespace Tovaru::Game
