/*
 * Answers questions about what a unit is: its side, faction and rarity, with the text key, colour
 * and star count that go with a rarity. It also declares the tags and records that describe units,
 * so that data can name them. The rarity functions are plain lookups without shared state, each
 * with a fallback for values that are no single rarity.
 */
#include "game/battle/combat/units/identity.h"

#include "game/battle/combat/units/battle_records.h"
#include "game/battle/combat/units/blueprints_config.h"
#include "game/battle/combat/units/declare.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/ecs_component.h"

namespace Tovaru::Game::Components {

// The player's tag is asked first and wins if the invoker has both. An invoker without a side
// gives none, and a tag that the entity already has is not removed here.
void ReplaceSquadTag(Entity entity, Entity invoker) {
  if (invoker.Has<PlayerTag>()) {
    entity.Add<PlayerTag>();
  } else if (invoker.Has<AITag>()) {
    entity.Add<AITag>();
  }
}

engine::NameTable<FactionType> EnumNames(FactionType) {
  return {{"None", FactionType::None},
          {"Empire", FactionType::Empire},
          {"North", FactionType::North},
          {"Asia", FactionType::Asia},
          {"Freemans", FactionType::Freemans},
          {"Wilds", FactionType::Wilds},
          {"SandPeople", FactionType::SandPeople},
          {"Underworld", FactionType::Underworld}};
}

engine::NameTable<Rarity> EnumNames(Rarity) {
  return {{"None", Rarity::None}, {"Common", Rarity::Common}, {"Uncommon", Rarity::Uncommon},
          {"Rare", Rarity::Rare}, {"Epic", Rarity::Epic},     {"Legend", Rarity::Legend}};
}

// Rarity values are single bits, so a combination such as Common and Uncommon, 1 | 2 = 3, matches
// no case and gets the empty key, as None does.
const char* GetLocalizationKey(Rarity rarity) {
  switch (rarity) {
    case Rarity::Common:
      return "RARITY_COMMON";
    case Rarity::Uncommon:
      return "RARITY_UNCOMMON";
    case Rarity::Rare:
      return "RARITY_RARE";
    case Rarity::Epic:
      return "RARITY_EPIC";
    case Rarity::Legend:
      return "RARITY_LEGEND";
    default:
      return "";
  }
}

Color GetColor(Rarity rarity) {
  switch (rarity) {
    case Rarity::Common:
      return {0.59f, 0.59f, 0.59f};
    case Rarity::Uncommon:
      return {0.07f, 0.73f, 0.44f};
    case Rarity::Rare:
      return {0.16f, 0.55f, 0.95f};
    case Rarity::Epic:
      return {0.47f, 0.32f, 0.96f};
    case Rarity::Legend:
      return {1, 0.45f, 0};
    default:
      return engine::kWhite;
  }
}

// Turns the bit into a rank that rises by one: Rare has the value 4 but gets 3, and Legend has 16
// but gets 5. None and combinations get 0.
int32_t GetDefaultStardom(Rarity rarity) {
  switch (rarity) {
    case Rarity::Common:
      return 1;
    case Rarity::Uncommon:
      return 2;
    case Rarity::Rare:
      return 3;
    case Rarity::Epic:
      return 4;
    case Rarity::Legend:
      return 5;
    default:
      return 0;
  }
}

}  // namespace Tovaru::Game::Components

namespace Tovaru::Game {

// PlayerTag and AITag are not in this list, as SetupUnit and ReplaceSquadTag put them on in code.
// Each record lists its members in a static Fields function.
void DeclareIdentity() {
  using namespace Components;
  AddTag<CastleTag>("CastleTag");
  AddTag<BossTag>("BossTag");
  AddTag<CastleSummonTag>("CastleSummonTag");
  AddTag<AddBloodEffectTag>("AddBloodEffectTag");
  AddTag<VibrationOnReceiveDamageTag>("VibrationOnReceiveDamageTag");
  AddTag<DogMopsTag>("DogMopsTag");
  AddRecord<Description>("Description");
  AddRecord<CoefficientHP>("CoefficientHP");
  AddRecord<CoefficientPower>("CoefficientPower");
  AddRecord<PushResist>("PushResist");
  AddRecord<ObjectRadius>("ObjectRadius");  // how much room it takes
  AddRecord<AvoidanceParameters>("AvoidanceParameters");
  AddRecord<DeathEffectData>("DeathEffectData");
}

}  // namespace Tovaru::Game
