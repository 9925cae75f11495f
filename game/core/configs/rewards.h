#pragma once
#include "game/core/configs/common.h"

namespace Tovaru::Game {

enum class RewardType : int32_t {
  Currency = 0,              // money or crystals
  Chest = 1,                 // a chest
  Hero = 2,                  // cards of a hero
  Artifact = 3,              // nobody gives these
  PropertiesUpgrade = 4,     // levels of a property
  CategoryUpgrade = 5,       // the next group of a category
  CurrencyRandom = 6,        // an amount of money by chance; only in chests
  BattleSpeed = 7,           // faster battles for some time
  BattlePassExperience = 8,  // points for a battle pass
  SoftCurrency = 9,          // gold that is worth so many crystals
  CastleSkin = 10,           // a skin of the castle
  GoldBonus = 11,            // more gold from battles for some time
  TemporaryHero = 12         // a hero who is lent for some time
};
engine::NameTable<RewardType> EnumNames(RewardType);  // clans choose a reward's look by its name

// Something that the player gets. In files and saves a reward is told apart by its "reward_type":
//
//   std::vector<RewardPtr> awards;     // [{ "reward_type": 0, "currency": 1, "amount": 50 }]
//   if (auto* money = dynamic_cast<const CurrencyReward*>(awards[0].get())) ...
//
// Without that member it is a CurrencyReward; a type that has no record gives an empty entry.
struct BaseReward {
  virtual ~BaseReward() = default;
  virtual RewardType Type() const = 0;
};
using RewardPtr = std::shared_ptr<const BaseReward>;

template <RewardType kType>
struct RewardOf : BaseReward {
  RewardType Type() const final { return kType; }
};

struct CurrencyReward final : RewardOf<RewardType::Currency> {
  CurrencyReward() = default;
  CurrencyReward(CurrencyType currency, double amount, bool isSkipSave = false)
      : currency(currency), amount(amount), isSkipSave(isSkipSave) {}

  CurrencyType currency = CurrencyType::Soft;
  double amount = 0;
  bool isSkipSave = false;  // only for rewards that code makes

  static void Fields(auto& self, auto& field) {
    field("currency", self.currency);
    field("amount", self.amount, {.required = true, .min = 0});
  }
};

struct ChestReward final : RewardOf<RewardType::Chest> {
  ChestReward() = default;
  explicit ChestReward(ChestTier tier) : chestTier(tier) {}

  ChestTier chestTier{};

  static void Fields(auto& self, auto& field) { field("chest_tire", self.chestTier); }
};

struct HeroReward final : RewardOf<RewardType::Hero> {
  HeroReward() = default;
  HeroReward(std::string heroKey, int32_t cards) : heroKey(std::move(heroKey)), cardsAmount(cards) {}

  std::string heroKey;
  int32_t cardsAmount = 0;

  static void Fields(auto& self, auto& field) {
    field("hero_key", self.heroKey);
    field("cards_amount", self.cardsAmount, {.required = true, .min = 0});
  }
};

struct PropertyUpgradeReward final : RewardOf<RewardType::PropertiesUpgrade> {
  PropertyUpgradeReward() = default;
  PropertyUpgradeReward(std::string propertyId, int32_t levels)
      : propertyId(std::move(propertyId)), upgradeCount(levels) {}

  std::string propertyId;
  int32_t upgradeCount = 0;  // levels

  static void Fields(auto& self, auto& field) {
    field("property_id", self.propertyId);
    field("upgrade_count", self.upgradeCount, {.required = true, .min = 0});
  }
};

struct CategoryUpgradeReward final : RewardOf<RewardType::CategoryUpgrade> {
  std::string categoryId, groupId;

  static void Fields(auto& self, auto& field) {
    field("category_id", self.categoryId);
    field("group_id", self.groupId);
  }
};

struct CurrencyRandomReward final : RewardOf<RewardType::CurrencyRandom> {
  CurrencyType currencyType = CurrencyType::Soft;
  int32_t probability = 0, min = 0, max = 0;

  static void Fields(auto& self, auto& field) {
    field("currency", self.currencyType);
    field("probability", self.probability, {.required = true, .min = 0});
    field("min", self.min, {.required = true, .min = 0});
    field("max", self.max, {.required = true, .min = 0});
  }
};

struct BattleSpeedReward final : RewardOf<RewardType::BattleSpeed> {
  int32_t amount = 0;  // seconds at double speed

  static void Fields(auto& self, auto& field) { field("amount", self.amount, {.required = true, .min = 0}); }
};

struct BattlePassExperienceReward final : RewardOf<RewardType::BattlePassExperience> {
  BattlePassExperienceReward() = default;
  BattlePassExperienceReward(int32_t amount, TypeOfBattlePass type) : amount(amount), passType(type) {}

  int32_t amount = 0;
  TypeOfBattlePass passType = TypeOfBattlePass::Base;  // those of this type get the points

  static void Fields(auto& self, auto& field) {
    field("amount", self.amount, {.required = true, .min = 0});
    field("type", self.passType);
  }
};

// Gold worth a number of crystals.
struct SoftCurrencyReward final : RewardOf<RewardType::SoftCurrency> {
  SoftCurrencyReward() = default;
  SoftCurrencyReward(double crystals, TypeOfCrystalsCoefficient kind)
      : amount(crystals), hardCoefficient(kind) {}

  double amount = 0;
  TypeOfCrystalsCoefficient hardCoefficient{};

  static void Fields(auto& self, auto& field) {
    field("amount", self.amount, {.required = true, .min = 0});
    field("hard_coef", self.hardCoefficient);
  }
};

struct CastleSkinReward final : RewardOf<RewardType::CastleSkin> {
  std::string skinId;

  static void Fields(auto& self, auto& field) { field("skin_id", self.skinId); }
};

struct GoldBonusReward final : RewardOf<RewardType::GoldBonus> {
  float time = 0;  // seconds

  static void Fields(auto& self, auto& field) { field("time", self.time, {.required = true}); }
};

struct TemporaryHeroReward final : RewardOf<RewardType::TemporaryHero> {
  TemporaryHeroReward() = default;
  TemporaryHeroReward(std::string heroKey, int32_t level, int64_t time, TypeOfCrystalsCoefficient kind,
                      float crystalsPerSecond)
      : heroKey(std::move(heroKey)),
        level(level),
        time(time),
        hardCoefficient(kind),
        timeToHardCoefficient(crystalsPerSecond) {}

  std::string heroKey;
  int32_t level = 0;
  int64_t time = 0;  // seconds that the hero stays
  TypeOfCrystalsCoefficient hardCoefficient{};
  float timeToHardCoefficient = 0;

  static void Fields(auto& self, auto& field) {
    field("hero_key", self.heroKey);
    field("level", self.level);
    field("time", self.time, {.required = true});
    field("hard_coef", self.hardCoefficient);
    field("time_coef", self.timeToHardCoefficient, {.required = true});
  }
};

}  // namespace Tovaru::Game

namespace engine {

template <>
struct Codec<Tovaru::Game::RewardPtr> {
  static std::string Expected() { return "reward"; }
  static void Read(const Json& json, Tovaru::Game::RewardPtr& value, Reading& reading);
  static Json Write(const Tovaru::Game::RewardPtr& value);
};

}  // namespace engine
