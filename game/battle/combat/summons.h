#pragma once
#include "game/battle/ecs/entities.h"

namespace Tovaru::Game::Components {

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

}  // namespace Tovaru::Game::Components
