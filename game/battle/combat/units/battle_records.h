#pragma once
#include "game/api/upgrades.h"
#include "game/battle/ecs/entities.h"
#include "game/core/configs/battle_reward_config.h"

// What the flow of the battle puts on entities, and combat reads.
namespace Tovaru::Game::Components {

class UnitInfo;

struct StartPosition {
  Vec3 value;
};

// Asks for a unit to be built on this entity.
struct UnitSpawn {
  std::shared_ptr<const UnitInfo> unitInfo;
  Vec3 position;
};

// Values of properties that a unit has yet to receive, in the order in which they came.
struct PendingUpgrade {
  void Set(const UnitPropertyKey& key, float value);  // in place of an earlier one
  std::optional<float> Find(const UnitPropertyKey& key) const;

  std::vector<std::pair<UnitPropertyKey, float>> upgrades;
};

// How much further single skills reach, by the id of their blueprint data.
struct AddRangePercent {
  // Each skill gives once to each other one; what several give adds up.
  void Add(std::string_view invokerSkill, std::string_view targetSkill, float percent);

  std::map<std::string, float, std::less<>> upgrades;  // fractions
  std::vector<std::pair<std::string, std::string>> given;
};

// The units that stand on a castle.
struct GroupUnits {
  void Add(Entity entity);  // once
  void Add(std::span<const Entity> entities);
  void Remove(Entity entity);

  Entity mainEntity;
  std::vector<Entity> relatedEntities;
};

// What a skill has received of its hero's level, by the id of the skill's blueprint data.
struct HeroBuffApplyMethod {
  struct Received {
    float duration = 0, percent = 0, range = 0, heroPowerModPercent = 0;
  };
  std::map<std::string, Received, std::less<>> upgControls;
};

struct PrepareBattleUnitTag {};  // exists only while a battle is prepared; its death is no kill
struct SpawnEnemyCycleTag {};
struct SpawnPlayerCycleTag {};

// Asks for a hero to come back.
struct SpawnHeroEvent {
  std::string idHero;
};
struct StartSpawnTimer {};

struct DogMopsTag {};  // the dog that visits battles
struct MopsUpgradesData {
  std::vector<std::vector<IntervalPropertyData>> intervalPropertyDatas;
};

struct ExecuteTutorialTriggerTag {};

}  // namespace Tovaru::Game::Components
