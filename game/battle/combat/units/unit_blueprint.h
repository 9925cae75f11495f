#pragma once
#include "game/battle/combat/damage/damage.h"
#include "game/battle/combat/effects/time_scale.h"
#include "game/battle/combat/skills/skill.h"
#include "game/battle/combat/units/identity.h"
#include "game/battle/ecs/blueprint_store.h"
#include "game/battle/ecs/ecs_component.h"

namespace Tovaru::Game::Blueprints {

// What a unit can do: when it is ready, what holds it back, what it does, and what if it is broken off.
class SkillBlueprintData final : public EcsBlueprintData {
 public:
  static void Fields(auto& self, auto& field) {
    EcsBlueprintData::Fields(self, field);
    field("activationTriggers", self.activationTriggers, {.required = true});
    field("executionConditions", self.executionConditions, {.required = true});
    field("actionsOnExecute", self.actionsOnExecute, {.required = true});
    field("actionsOnCancel", self.actionsOnCancel, {.required = true});
  }

  const TriggerBlueprintData* activationTriggers = nullptr;
  const ConditionBlueprintData* executionConditions = nullptr;
  const ActionBlueprintData* actionsOnExecute = nullptr;
  const ActionBlueprintData* actionsOnCancel = nullptr;
};

// Somebody who fights: an enemy, a hero, a summon or a castle.
class UnitBlueprintData final : public EcsBlueprintData {
 public:
  static void Fields(auto& self, auto& field) {
    EcsBlueprintData::Fields(self, field);
    field("inGame", self.inGame);
    field("mainClass", self.mainClass);
    field("subClass", self.subClass);
    field("damageType", self.damageType);
    field("rarity", self.rarity);
    field("faction", self.faction);
    field("skills", self.skills);
    field("actionsOnMove", self.actionsOnMove);
  }

  bool inGame = false;  // can be found by its id
  ClassType mainClass = ClassType::None;
  ClassType subClass = ClassType::None;
  DamageType damageType = DamageType::Physical;
  Rarity rarity = Rarity::None;
  FactionType faction = FactionType::None;
  std::vector<const SkillBlueprintData*> skills;     // the place decides the kind; some are empty
  const MoveBlueprintData* actionsOnMove = nullptr;  // or none
};

// Puts the components of its data on an entity.
template <class TData>
class EcsBlueprint : public Blueprint<TData> {
 public:
  using Blueprint<TData>::Blueprint;
  void SetupComponents(Entity entity, World& world) const {
    for (const auto& component : this->Data().components) {
      if (!component) continue;
      component->Create(entity, this->Overrides());
      if (const ITimeScale* timeScale = component->TimeScale()) BindTimeScale(entity, *timeScale, world);
    }
  }
};

class SkillBlueprint final : public EcsBlueprint<SkillBlueprintData> {
 public:
  SkillBlueprint(SkillType type, const SkillBlueprintData& data, const OverridesContainer& outer);

  // Gives the entity its Skill and the data's components. Its triggers are armed by the caller.
  void SetupEntity(Entity skill, World& world) const;
  SkillType Type() const { return type; }

 private:
  SkillType type;
  TriggerBlueprint activationTriggers;
  ConditionBlueprint executionConditions;
  ActionBlueprint actionsOnExecute;
  ActionBlueprint actionsOnCancel;
};

class UnitBlueprint final : public EcsBlueprint<UnitBlueprintData> {
 public:
  explicit UnitBlueprint(const UnitBlueprintData* data, std::string id = {});  // the id only for want of data

  // The entity has its Position and its side by now.
  void SetupEntity(Entity unit, World& world) const;

  static SkillType GetSkillType(size_t index);
  SkillType GetSkillType(const SkillBlueprintData& skill) const;
  const SkillBlueprint& GetBaseSkill() const;  // throws when there is none
  const std::string& DataId() const { return dataId; }
  const std::vector<std::optional<SkillBlueprint>>& Skills() const { return skills; }

 private:
  std::string dataId;
  std::vector<std::optional<SkillBlueprint>> skills;
  std::optional<MoveBlueprint> actionsOnMove;
};

}  // namespace Tovaru::Game::Blueprints
