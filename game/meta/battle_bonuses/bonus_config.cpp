/*
 * Names the bonus enums, looks up a reward's values by kind, and registers the config and its
 * condition type. The condition counts through a subscription: Init sets the sum to zero, gains of
 * Battle currency add to it, and CheckCondition compares it with targetCount.
 */
#include "game/meta/battle_bonuses/bonus_config.h"

#include "foundation/base/di.h"
#include "game/core/configs/common.h"
#include "game/meta/currencies/battle_currency_manager.h"

namespace Tovaru::Game {

engine::NameTable<TypeReward> EnumNames(TypeReward) {
  using enum TypeReward;
  return {{"SoftCurrency", SoftCurrency},
          {"HardCurrency", HardCurrency},
          {"BattleCurrency", BattleCurrency},
          {"Heal", Heal},
          {"MultiShot", MultiShot},
          {"Power", Power},
          {"HP", HP},
          {"DoubleAttack", DoubleAttack},
          {"ExplosionEnemy", ExplosionEnemy},
          {"LifestealForKill", LifestealForKill}};
}

engine::NameTable<TypeRewardData> EnumNames(TypeRewardData) {
  using enum TypeRewardData;
  return {{"Procent", Procent}, {"HP", HP}, {"Damage", Damage}, {"Delay", Delay}, {"Radius", Radius}};
}

const RewardBonus::RewardData* RewardBonus::GetRewardData(TypeRewardData kind) const {
  return FindBy(data, &RewardData::kind, kind);
}

float RewardBonus::ValueOf(TypeRewardData kind) const {
  const RewardData* found = GetRewardData(kind);
  return found ? found->value : 0;
}

void ConditionCheckBattleCurrency::Init() {
  currentValue = 0;
  // The callback captures this, so the condition must outlive the subscription and not move in
  // memory.
  counting = std::make_shared<engine::Subscription>(
      The<BattleCurrencyManager>().OnAddCurrency().Subscribe([this](CurrencyType type, double amount) {
        if (type == CurrencyType::Battle) currentValue += amount;
      }));
}

bool ConditionCheckBattleCurrency::CheckCondition() {
  if (currentValue < targetCount) return false;
  // The subscription is no longer needed once the target is met. The sum stays, so later checks
  // hold too until Init zeroes it: with a target of 50, gains of 30 and 25 make 55.
  counting = nullptr;
  return true;
}

void DeclareBattleBonuses() {
  using Condition = Maker<BonusOfferCondition>;
  The<engine::TypeTable<Providers::Configs::BaseConfig>>().Add<BonusConfig>("BonusConfig");
  The<engine::TypeTable<Condition>>().Add<Prototype<Condition, ConditionCheckBattleCurrency>>(
      "ConditionCheckBattleCurrency");
}

}  // namespace Tovaru::Game
