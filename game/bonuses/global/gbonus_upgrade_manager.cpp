/*
 * Adds up what the global bonuses give, and sells the ones that wait to be paid. There are two
 * ways to a sum: one reads the values that the bonus entities carry now, the other walks the
 * levels in the bonus definitions and picks those with a given condition. The battle factor joins
 * both, so the first must leave out the bonuses that the second covers, or they would count twice.
 * Entities are made after the save is loaded, and again by whoever calls for it.
 */
#include "game/bonuses/global/gbonus_upgrade_manager.h"

#include "game/bonuses/global/bonus_conditions.h"
#include "game/bonuses/global/bonus_rewards.h"
#include "game/bonuses/global/gold_madness.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/upgrades/meta_state.h"

namespace Tovaru::Game {

using namespace Components;

namespace {

// Values are held in per cent and returned as a fraction: 25 on one bonus and 10 on another give
// 0.35. A bonus without the component, or without this currency, adds nothing.
float SumInForce(const Models<GBonusInfo>& bonuses,
                 GBonusUpgradeValues::ByCurrency GBonusUpgradeValues::*table, CurrencyType currency,
                 bool (*counts)(const GBonusInfo&) = nullptr) {
  float sum = 0;
  for (const auto& bonus : bonuses) {
    const auto* values = bonus.entity.TryGet<GBonusUpgradeValues>();
    if (!values || (counts && !counts(*bonus.info))) continue;
    if (const auto at = (values->*table).find(currency); at != (values->*table).end())
      sum += float(at->second) / 100;
  }
  return sum;
}

enum class Among : int32_t { Open, All };

// Of those that have such a condition.
template <class TCondition>
float SumOfLevelsWith(const Models<GBonusInfo>& bonuses, Among among,
                      const std::function<bool(const TCondition&)>& counts = nullptr) {
  // Levels are taken from the definition, whichever of them is reached. A level needs both the
  // condition and an all-currency reward to count.
  float sum = 0;
  for (const auto& bonus : bonuses) {
    if (among == Among::Open && !bonus.entity.Has<GBonusOpenTag>()) continue;
    for (const GBonusInfo::Level& level : bonus.info->LevelContainers()) {
      const auto* condition = FindTask<TCondition>(level.conditions);
      const auto* reward = FindTask<AllCurrencyGBonusTask>(level.rewards);
      if (condition && reward && (!counts || counts(*condition))) sum += float(reward->PercentApply()) / 100;
    }
  }
  return sum;
}

// It has a factor of its own, which the mine pays too.
template <class... TCondition>
bool HasLevelWith(const GBonusInfo& bonus) {
  // One level with one of the conditions is enough to mark the whole bonus.
  return std::ranges::any_of(bonus.LevelContainers(), [](const GBonusInfo::Level& level) {
    return (FindTask<TCondition>(level.conditions) || ...);
  });
}

}  // namespace

GBonusUpgradeManager::GBonusUpgradeManager(const BonusPropertiesConfig& config, MetaState& meta, World& world)
    : world(world) {
  bonuses.Load(config.bonusProperties, meta.SavedBonuses());
  CreateEntitiesCache();
  // The handler keeps this manager and a reference to the meta state, so both must be alive
  // whenever a save starts.
  saving = meta.OnBeforeSave().Subscribe([this, &meta] { bonuses.Save(meta.SavedBonuses()); });
}

PurchaseCheck GBonusUpgradeManager::CheckPay(Entity bonus) const {
  // The component is there only while a price waits, so a bonus without it is refused as closed.
  const auto* pay = bonus.TryGet<BonusPay>();
  return pay ? PurchaseCheck::Of(pay->condition->GetPrice(), *money)
             : PurchaseCheck::Refused(Refusal::Closed);
}

bool GBonusUpgradeManager::Pay(Entity bonus) {
  const PurchaseCheck check = CheckPay(bonus);
  // Money goes first. If the purchase fails, the condition stays unpaid and the component stays,
  // so it can be tried again.
  if (!check || !money->Buy(check.price)) return false;
  bonus.Get<BonusPay>().condition->SetPaid();
  // Without the component a second call is refused, and the same price is not taken twice.
  bonus.Remove<BonusPay>();
  return true;
}

float GBonusUpgradeManager::GetCurrencyUpgradePercent(CurrencyType currency) const {
  return SumInForce(bonuses, &GBonusUpgradeValues::currency, currency);
}

float GBonusUpgradeManager::GetShopCurrencyUpgradePercent(CurrencyType currency) const {
  return SumInForce(bonuses, &GBonusUpgradeValues::shopCurrency, currency);
}

float GBonusUpgradeManager::GetLocationPercentFactor(int32_t locationIndex) const {
  return SumOfLevelsWith<LocationBonusConditionTask>(
      bonuses, Among::Open, [locationIndex](const auto& place) {
        return place.IsRunning() && place.LocationIndex() == locationIndex;
      });
}

float GBonusUpgradeManager::GetGoldBonusPercentFactor() const {
  return SumOfLevelsWith<GoldBonusConditionTask>(bonuses, Among::Open);
}

float GBonusUpgradeManager::GetTotalGoldBonusPercentFactor() const {
  return SumOfLevelsWith<GoldBonusConditionTask>(bonuses, Among::All);
}

float GBonusUpgradeManager::GetBenefitPercentFactor() const {
  return SumOfLevelsWith<BenefitBonusConditionTask>(bonuses, Among::Open);
}

float GBonusUpgradeManager::GetTotalBenefitPercentFactor() const {
  return SumOfLevelsWith<BenefitBonusConditionTask>(bonuses, Among::All);
}

float GBonusUpgradeManager::GetGoldMadnessPercentFactor() const {
  const float factor = SumOfLevelsWith<GoldMadnessConditionTask>(bonuses, Among::Open);
  // The passes are searched only when some open bonus would gain by it.
  return factor > 0 && IsGoldMadnessRunning() ? factor : 0;
}

float GBonusUpgradeManager::GetTotalGoldMadnessPercentFactor() const {
  return SumOfLevelsWith<GoldMadnessConditionTask>(bonuses, Among::All);
}

float GBonusUpgradeManager::GetFinalAllCurrencyGBonusFactor(int32_t locationIndex) const {
  return GetLocationPercentFactor(locationIndex) + GetGoldBonusPercentFactor() + GetBenefitPercentFactor() +
         GetGoldMadnessPercentFactor();
}

float GBonusUpgradeManager::GetRunningPercentFactor() const {
  // A bonus with even one such level is left out whole, its other levels too.
  return SumInForce(bonuses, &GBonusUpgradeValues::currency, CurrencyType::Soft, [](const GBonusInfo& bonus) {
    return !HasLevelWith<LocationBonusConditionTask, GoldBonusConditionTask, GoldMadnessConditionTask,
                         BenefitBonusConditionTask>(bonus);
  });
}

float GBonusUpgradeManager::GetBattleFactor(int32_t locationIndex) const {
  // Factors are added, not multiplied: 0.2 for the location and 0.15 from the others give 0.35.
  return GetFinalAllCurrencyGBonusFactor(locationIndex) + GetRunningPercentFactor();
}

}  // namespace Tovaru::Game
