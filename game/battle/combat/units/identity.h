#pragma once
#include "engine/data/fields.h"
#include "game/api/class_type.h"
#include "game/battle/ecs/entities.h"

namespace Tovaru::Game::Components {

// Where it stands. Distances and ranges are measured in x and y.
struct Position {
  Vec3 value;
};

struct UnitTag {};
struct PlayerTag {};        // fights for the player
struct AITag {};            // against the player
struct HeroTag {};          // comes back after its death
struct CastleTag {};        // a castle or a tower
struct MainCastleTag {};    // the player's castle, with whose fall the battle is lost
struct BossTag {};          // the last and strongest enemy of a wave
struct CastleSummonTag {};  // summoned by the castle

// The entity fights for the side of whoever made it.
void ReplaceSquadTag(Entity entity, Entity invoker);

enum class FactionType : int32_t {
  None = 0,
  Empire = 1,
  North = 2,
  Asia = 4,
  Freemans = 8,
  Wilds = 16,
  SandPeople = 32,
  Underworld = 64
};
enum class Rarity : int32_t { None = 0, Common = 1, Uncommon = 2, Rare = 4, Epic = 8, Legend = 16 };
engine::NameTable<FactionType> EnumNames(FactionType);
engine::NameTable<Rarity> EnumNames(Rarity);

const char* GetLocalizationKey(Rarity rarity);  // "" for what is no single rarity
Color GetColor(Rarity rarity);
int32_t GetDefaultStardom(Rarity rarity);

struct MainClass {
  ClassType value = ClassType::None;
};
struct SubClass {
  ClassType value = ClassType::None;
};
struct Faction {
  FactionType value = FactionType::None;
};
struct RarityType {
  Rarity value = Rarity::None;
};

// A designer's note on the unit's health; no battle reads it.
struct CoefficientHP {
  float value = 0;
  static void Fields(auto& self, auto& field) { field("value", self.value); }
};
// A designer's note on the unit's power; no battle reads it.
struct CoefficientPower {
  float value = 0;
  static void Fields(auto& self, auto& field) { field("value", self.value); }
};
// How well it stands its ground when something pushes it.
struct PushResist {
  float percent = 0;  // the share of a push that is left: 0 does not move it at all
  static void Fields(auto& self, auto& field) { field("percent", self.percent, {.min = 0, .max = 1}); }
};
struct ObjectRadius {  // of its body
  float radius = 0;
  static void Fields(auto& self, auto& field) { field("radius", self.radius, {.min = 0}); }
};

// How a unit gets past others.
struct AvoidanceParameters {
  bool isPerfect = false;   // searches its own ways
  float repathRate = 0.1f;  // seconds between two searches
  static void Fields(auto& self, auto& field) {
    field("isPerfect", self.isPerfect);
    field("repathRate", self.repathRate, {.min = 0});
  }
};
struct PerfectAvoidanceTag {};
struct NotPerfectAvoidanceTag {};

// How the unit dies.
struct DeathEffectData {
  std::string typeDeath;  // a state of the unit's animation; empty for the usual one
  bool isPlayDeadAnimation = true;
  static void Fields(auto& self, auto& field) {
    field("typeDeath", self.typeDeath);
    field("isPlayDeadAnimation", self.isPlayDeadAnimation);
  }
};

// What a summoner's units get of its power and health, by their place in its list.
struct SummonCoefficients {
  std::vector<float> coefficientHP;
  std::vector<float> coefficientPower;
};

// Fights for the other side for as long as an effect of this entity lasts.
struct SwitchedSides {
  Entity invoker;
};

}  // namespace Tovaru::Game::Components
