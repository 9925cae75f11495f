#pragma once
#include "game/battle/combat/unit_blueprint.h"

namespace Tovaru::Game::Blueprints {

// What skills make: things with one skill of their own, which go when all their conditions hold.

class ProjectileBlueprintData final : public EcsBlueprintData {
 public:
  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    EcsBlueprintData::Fields(self, field);
    field("skill", self.skill, {.required = true});
    field("destroyConditions", self.destroyConditions, {.required = true});
    field("actionsOnMove", self.actionsOnMove);
  }

  const SkillBlueprintData* skill = nullptr;
  const ConditionBlueprintData* destroyConditions = nullptr;
  const MoveBlueprintData* actionsOnMove = nullptr;  // or none
};

// Stands on the ground.
class FixedPointBlueprintData final : public EcsBlueprintData {
 public:
  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    EcsBlueprintData::Fields(self, field);
    field("skill", self.skill, {.required = true});
    field("destroyConditions", self.destroyConditions, {.required = true});
  }

  const SkillBlueprintData* skill = nullptr;
  const ConditionBlueprintData* destroyConditions = nullptr;
};

// Hangs on a unit and hurts it again and again.
class DoTBlueprintData final : public EcsBlueprintData {
 public:
  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    EcsBlueprintData::Fields(self, field);
    field("skill", self.skill, {.required = true});
    field("destroyConditions", self.destroyConditions, {.required = true});
  }

  const SkillBlueprintData* skill = nullptr;
  const ConditionBlueprintData* destroyConditions = nullptr;
};

// What a property of the player adds to the entities of one skill.
class UpgradesEcsBlueprintData final : public EcsBlueprintData {
 public:
  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    EcsBlueprintData::Fields(self, field);
    field("skill", self.skill, {.required = true});
    field("propertyKey", self.propertyKey, {.required = true});
  }

  const SkillBlueprintData* skill = nullptr;
  UnitPropertyKey propertyKey;
};

}  // namespace Tovaru::Game::Blueprints
