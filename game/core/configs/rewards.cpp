#include "game/core/configs/rewards.h"

#include "game/core/configs/kinds.h"

namespace engine {

using namespace Tovaru::Game;

constexpr Kinds<BaseReward, CurrencyReward, ChestReward, HeroReward, PropertyUpgradeReward,
                CategoryUpgradeReward, CurrencyRandomReward, BattleSpeedReward, BattlePassExperienceReward,
                SoftCurrencyReward, CastleSkinReward, GoldBonusReward, TemporaryHeroReward>
    kRewards{"reward_type"};

void Codec<RewardPtr>::Read(const Json& json, RewardPtr& value, Reading& reading) {
  value = kRewards.Read(json, reading);
}

Json Codec<RewardPtr>::Write(const RewardPtr& value) { return kRewards.Write(value); }

}  // namespace engine
