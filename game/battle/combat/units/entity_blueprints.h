#pragma once
#include "game/battle/combat/stats/upgrade_tasks.h"
#include "game/battle/combat/units/unit_blueprint.h"

namespace Tovaru::Game::Blueprints {

// What skills make: things with one skill of their own, which go when all their conditions hold.

// An entity that does something by itself, with a skill of its own, until its conditions end it.
class ActingBlueprintData : public EcsBlueprintData {
 public:
  static void Fields(auto& self, auto& field) {
    EcsBlueprintData::Fields(self, field);
    field("skill", self.skill, {.required = true});
    field("destroyConditions", self.destroyConditions, {.required = true});
  }

  const SkillBlueprintData* skill = nullptr;
  const ConditionBlueprintData* destroyConditions = nullptr;
};

// Flies.
class ProjectileBlueprintData final : public ActingBlueprintData {
 public:
  static void Fields(auto& self, auto& field) {
    ActingBlueprintData::Fields(self, field);
    field("actionsOnMove", self.actionsOnMove);
  }

  const MoveBlueprintData* actionsOnMove = nullptr;  // or none
};

// Stands on the ground.
class FixedPointBlueprintData final : public ActingBlueprintData {};

// Hangs on a unit and hurts it again and again.
class DoTBlueprintData final : public ActingBlueprintData {};

// What a property of the player adds to the entities of one skill.
class UpgradesEcsBlueprintData final : public EcsBlueprintData {
 public:
  static void Fields(auto& self, auto& field) {
    EcsBlueprintData::Fields(self, field);
    field("skill", self.skill, {.required = true});
    field("propertyKey", self.propertyKey, {.required = true});
  }

  const SkillBlueprintData* skill = nullptr;
  UnitPropertyKey propertyKey;
};

// The blueprints are made once, by the action that makes the entities. Each entity gets tasks of its own.

class ProjectileBlueprint final : public EcsBlueprint<ProjectileBlueprintData> {
 public:
  ProjectileBlueprint(const ProjectileBlueprintData* data, const OverridesContainer& outer);
  // The entity has its Position and what it takes over from its shooter by now.
  void SetupEntity(Entity projectile, World& world) const;

 private:
  SkillBlueprint skill;
  ConditionBlueprint destroyConditions;
  std::optional<MoveBlueprint> actionsOnMove;
};

class FixedPointBlueprint final : public EcsBlueprint<FixedPointBlueprintData> {
 public:
  FixedPointBlueprint(const FixedPointBlueprintData* data, const OverridesContainer& outer);
  void SetupEntity(Entity fixedPoint, World& world) const;
  const std::string& SkillId() const { return skill.Id(); }

 private:
  SkillBlueprint skill;
  ConditionBlueprint destroyConditions;
};

class DoTBlueprint final : public EcsBlueprint<DoTBlueprintData> {
 public:
  DoTBlueprint(const DoTBlueprintData* data, const OverridesContainer& outer);
  // Gives the entity its components and makes it a skill of the invoker. Whoever calls enters it in the
  // invoker's lists.
  void SetupSkill(Entity invoker, Entity skillEntity, World& world) const;
  const std::string& SkillId() const { return skill.Id(); }

 private:
  SkillBlueprint skill;
  ConditionBlueprint destroyConditions;
};

// Raises the stats of what a skill makes by a property of the player.
class UpgradesEcsBlueprint final : public Blueprint<UpgradesEcsBlueprintData> {
 public:
  UpgradesEcsBlueprint(const UpgradesEcsBlueprintData* data, const OverridesContainer& outer);
  void SetupEntity(Entity entity, World& world) const;
  const std::string& SkillId() const;

 private:
  Upgrades upgrades;
};

}  // namespace Tovaru::Game::Blueprints

namespace Tovaru::Game::Components {

// On a unit or one of its skills: the upgrades of what they make.
struct UpgradesEcsContainer {
  void SetupEntity(std::string_view skillId, Entity entity, World& world) const;
  std::vector<std::shared_ptr<const UpgradesEcsBlueprint>> blueprints;
};

}  // namespace Tovaru::Game::Components
