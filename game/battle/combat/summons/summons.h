#pragma once
#include "game/battle/combat/units/unit_info.h"

namespace Tovaru::Game::Components {

// A unit that fights for its summoner and dies with it.
struct SummonedUnit {
  Entity summoner;
  Entity summonerSkill;
};
struct SummonedUnitTag {};
struct CriticalSummonTag {};  // came only because the summoner was lucky
struct LastTag {};            // the last one that its skill summoned

// The places that a skill keeps filled with summoned units.
struct SummonedUnits {
  struct Slot {
    Entity unit;
    Entity timer;             // carries the time until the next one
    bool resetState = false;  // its end has been noticed
    bool isCritical = false;
  };
  std::vector<Slot> slots;
};

// An action that summons, so that what it will bring can be loaded beforehand.
class ISummonsUnit {
 public:
  virtual ~ISummonsUnit() = default;
  virtual const UnitBlueprintData* SummonedKind() const = 0;  // or none
};

// Whom a skill summons around: its selected targets, or its unit alone.
std::vector<Entity> FindSpawnPoints(Entity invoker, Entity skill);

// Brings a unit to the invoker's side.
Entity Summon(const UnitBlueprintData& data, Vec2 position, Entity invoker, Entity skill, World& world);

}  // namespace Tovaru::Game::Components
