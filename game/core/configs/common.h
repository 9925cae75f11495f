#pragma once
#include "engine/data/fields.h"

// Numbers that stand in several configuration files, and in saves.
namespace Tovaru::Game {

enum class CurrencyType : int32_t {
  Soft = 0,
  Hard = 1,
  Battle = 2,
  Soft2 = 3,
  SpeedTickets = 4,
  Keys = 5,
  VersusStars = 6
};
inline engine::NameTable<CurrencyType> EnumNames(CurrencyType) {
  return {{"Soft", CurrencyType::Soft},
          {"Hard", CurrencyType::Hard},
          {"Battle", CurrencyType::Battle},
          {"Soft2", CurrencyType::Soft2},
          {"SpeedTickets", CurrencyType::SpeedTickets},
          {"Keys", CurrencyType::Keys},
          {"VersusStars", CurrencyType::VersusStars}};
}

enum class RaritySlot : int32_t { AnyRarity = -1, Regular = 0, Epic = 1, Legendary = 2, Artefact = 3 };

enum class ChestTier : int32_t { Tier1 = 1, Tier2 = 2, Tier3 = 3, Tier4 = 4, Tier5 = 5, Tier6 = 6 };

enum class TypeOfBattlePass : int32_t { Base = 0, GoldMadness = 1 };

// What a number of crystals is turned into gold for. Each kind has a rate of its own.
enum class TypeOfCrystalsCoefficient : int32_t {
  GoldPack_1 = 0,
  GoldPack_2 = 1,
  GoldPack_3 = 2,
  GoldPack_4 = 3,
  GoldPack_5 = 4,
  UpgradeProperty = 5,
  FreeShopAdsItem = 6,
  FreeShopItem = 7,
  FreeShopSubItem = 8,
  TemporaryHero = 9,
  HellMode = 10,
  HeroOverCards = 11
};

// The first record whose member has this value, or none:
//   const HeroData* archer = FindBy(config.heroes, &HeroData::key, "archer");
template <class T, class Member, class Value>
const T* FindBy(const std::vector<T>& records, Member T::*member, const Value& value) {
  auto at =
      std::find_if(records.begin(), records.end(), [&](const T& each) { return each.*member == value; });
  return at == records.end() ? nullptr : &*at;
}

}  // namespace Tovaru::Game
