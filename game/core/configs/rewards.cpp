/*
 * Rewards are turned from JSON into records and back by a single list of record types, kRewards.
 * The codec hands both directions to it, so any config with a RewardPtr field can be read and
 * written without knowing the kinds.
 */
#include "game/core/configs/rewards.h"

#include "game/core/configs/kinds.h"

namespace Tovaru::Game {

// Artifact has a name here but no record in kRewards, so a reward of type 3 reads as null.
engine::NameTable<RewardType> EnumNames(RewardType) {
  return {{"Currency", RewardType::Currency},
          {"Chest", RewardType::Chest},
          {"Hero", RewardType::Hero},
          {"Artifact", RewardType::Artifact},
          {"PropertiesUpgrade", RewardType::PropertiesUpgrade},
          {"CategoryUpgrade", RewardType::CategoryUpgrade},
          {"CurrencyRandom", RewardType::CurrencyRandom},
          {"BattleSpeed", RewardType::BattleSpeed},
          {"BattlePassExperience", RewardType::BattlePassExperience},
          {"SoftCurrency", RewardType::SoftCurrency},
          {"CastleSkin", RewardType::CastleSkin},
          {"GoldBonus", RewardType::GoldBonus},
          {"TemporaryHero", RewardType::TemporaryHero}};
}

}  // namespace Tovaru::Game

namespace engine {

using namespace Tovaru::Game;

// A new reward type has to be added here too, or its entries are read as null.
constexpr Kinds<BaseReward, CurrencyReward, ChestReward, HeroReward, PropertyUpgradeReward,
                CategoryUpgradeReward, CurrencyRandomReward, BattleSpeedReward, BattlePassExperienceReward,
                SoftCurrencyReward, CastleSkinReward, GoldBonusReward, TemporaryHeroReward>
    kRewards{"reward_type"};

void Codec<RewardPtr>::Read(const Json& json, RewardPtr& value, Reading& reading) {
  // The old value is replaced even when no record fits; it then becomes null.
  value = kRewards.Read(json, reading);
}

Json Codec<RewardPtr>::Write(const RewardPtr& value) { return kRewards.Write(value); }

}  // namespace engine
