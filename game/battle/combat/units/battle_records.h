#pragma once
#include "game/api/upgrades.h"
#include "game/battle/ecs/entities.h"
#include "game/core/configs/battle_reward_config.h"

// What the flow of the battle puts on entities, and combat reads.
namespace Tovaru::Game::Components {

struct StartPosition {
  Vec3 value;
};

// How much further single skills reach, by the id of their blueprint data.
struct AddRangePercent {
  std::map<std::string, float, std::less<>> upgrades;  // fractions
};

// The units that stand on a castle.
struct GroupUnits {
  Entity mainEntity;
  std::vector<Entity> relatedEntities;
};

// What a hero's buff was changed by, by the id of the skill's blueprint data.
struct HeroBuffApplyMethod {
  std::map<std::string, float, std::less<>> percent;
};

struct PrepareBattleUnitTag {};  // exists only while a battle is prepared; its death is no kill
struct SpawnEnemyCycleTag {};
struct SpawnPlayerCycleTag {};

// Asks for a hero to come back.
struct SpawnHeroEvent {
  std::string idHero;
};
struct StartSpawnTimer {};

struct DogMopsTag {};
struct MopsUpgradesData {
  std::vector<std::vector<IntervalPropertyData>> intervalPropertyDatas;
};

struct ExecuteTutorialTriggerTag {};

}  // namespace Tovaru::Game::Components
