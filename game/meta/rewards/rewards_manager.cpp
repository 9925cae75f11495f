#include "game/meta/rewards/rewards_manager.h"

#include "engine/core/numbers.h"
#include "foundation/base/logger.h"
#include "framework/core/tqgc.h"
#include "game/core/configs/battle_reward_config.h"
#include "game/meta/chests/chests_manager.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/gold_bonus/gold_bonus_manager.h"
#include "game/meta/heroes/heroes_manager.h"
#include "game/meta/heroes/temporary_heroes.h"
#include "game/meta/offers/offer_events.h"
#include "game/meta/shop/battle_passes.h"
#include "game/meta/skins/unit_skin_manager.h"
#include "game/meta/speed/battle_speed_info.h"

namespace Tovaru::Game {

namespace {

TakeResult GiveNothing(const std::string& why) {
  DebugUtils::Warning("RewardsManager", "Nothing is given: " + why);
  return {};
}

template <class T>
const T& As(const BaseReward& reward) {  // each type has one record
  return static_cast<const T&>(reward);
}

}  // namespace

int32_t RewardChestData::CardsCount() const { return engine::Saturate<int32_t>(count); }

// In whole millionths: as a float, 0.2 is a little more, and 6000 would become 7201.
double CurrencyTakeAdditionalInfo::Raise(CurrencyType type, double amount) const {
  constexpr double kWhole = 1e6;
  const auto more = currencyMultiplier.find(type);
  if (more == currencyMultiplier.end()) return amount;
  return amount * (kWhole + engine::RoundAwayFromZero(more->second * kWhole)) / kWhole;
}

RewardPtr ParseReward(std::string_view text) {
  return engine::Read<RewardPtr>(engine::Json::TryParse(text).value_or(engine::Json()));
}

RewardsManager::RewardsManager(MetaCurrencyManager& money, HeroRewardsTemporaryInfo& temporaryHeroes,
                               HeroesManager& heroes, ChestsManager& chests, GoldBonusManager& goldBonus,
                               const MainConfig& config, const BattleRewardConfig& battleConfig)
    : money(money),
      temporaryHeroes(temporaryHeroes),
      heroes(heroes),
      chests(chests),
      goldBonus(goldBonus),
      config(config),
      battleConfig(battleConfig),
      passes(FindThe<IBattlePasses>()) {}

TakeResult RewardsManager::TakeReward(const RewardPtr& reward, const CurrencyTakeAdditionalInfo& info) {
  return reward ? TakeReward(*reward, info) : GiveNothing("the reward is missing, or of an unknown type");
}

TakeResult RewardsManager::TakeReward(const BaseReward& reward, const CurrencyTakeAdditionalInfo& info) {
  switch (reward.Type()) {
    case RewardType::Currency:
      Take(As<CurrencyReward>(reward), info);
      return {};
    case RewardType::SoftCurrency:
      return Take(As<SoftCurrencyReward>(reward), info);
    case RewardType::Chest:
      return Take(As<ChestReward>(reward));
    case RewardType::Hero:
      return Take(As<HeroReward>(reward));
    case RewardType::TemporaryHero:
      return Take(As<TemporaryHeroReward>(reward));
    case RewardType::PropertiesUpgrade:
      upgrades.Take(As<PropertyUpgradeReward>(reward));
      return {};
    case RewardType::CategoryUpgrade:
      upgrades.Take(As<CategoryUpgradeReward>(reward));
      return {};
    case RewardType::CastleSkin:
      skins->TryPay(As<CastleSkinReward>(reward).skinId);
      return {};
    case RewardType::BattleSpeed:
      Take(As<BattleSpeedReward>(reward));
      return {};
    case RewardType::BattlePassExperience:
      Take(As<BattlePassExperienceReward>(reward));
      return {};
    case RewardType::GoldBonus:
      goldBonus.AddGoldBonusTime(As<GoldBonusReward>(reward).time);
      return {};
    default:
      return GiveNothing("nobody pays rewards of type " + engine::NameOf(reward.Type()));
  }
}

bool RewardsManager::CheckCanTakeReward(const BaseReward& reward) const {
  switch (reward.Type()) {
    case RewardType::Currency:
    case RewardType::SoftCurrency:
    case RewardType::Chest:
    case RewardType::Hero:
    case RewardType::TemporaryHero:
    case RewardType::CastleSkin:
    case RewardType::GoldBonus:
      return true;
    case RewardType::PropertiesUpgrade:
      return upgrades.CanTake(As<PropertyUpgradeReward>(reward));
    case RewardType::CategoryUpgrade:
      return upgrades.CanTake(As<CategoryUpgradeReward>(reward));
    case RewardType::BattleSpeed:
      return battleConfig.useSpeedX2Timer;
    case RewardType::BattlePassExperience:
      return IsAnyPassStarted();
    default:
      return false;
  }
}

// ---- Money and cards ----

double RewardsManager::AmountOf(const BaseReward& reward, const CurrencyTakeAdditionalInfo& info) const {
  if (const auto* gold = dynamic_cast<const SoftCurrencyReward*>(&reward))
    return info.Raise(CurrencyType::Soft, money.GetSoftValueByHard(gold->hardCoefficient, gold->amount));
  const auto* plain = dynamic_cast<const CurrencyReward*>(&reward);
  return plain ? std::ceil(info.Raise(plain->currency, plain->amount)) : 0;
}

void RewardsManager::Take(const CurrencyReward& reward, const CurrencyTakeAdditionalInfo& info) {
  money.AddCurrency(reward.currency, AmountOf(reward, info));
}

TakeResult RewardsManager::Take(const SoftCurrencyReward& reward, const CurrencyTakeAdditionalInfo& info) {
  const double gold = AmountOf(reward, info);
  return SoftCurrencyTakeResult{money.AddCurrency(CurrencyType::Soft, gold) ? gold : 0};
}

TakeResult RewardsManager::Take(const HeroReward& reward) {
  if (!heroes.State().IsKnown(reward.heroKey)) return GiveNothing("there is no hero " + reward.heroKey);
  const int32_t surplus = heroes.SetCards(reward.heroKey, reward.cardsAmount);
  const double gold = heroes.CalculateCardsToGold(reward.heroKey, surplus);
  if (gold > 0) TakeReward(CurrencyReward(CurrencyType::Soft, gold));
  return HeroTakeResult{double(reward.cardsAmount - surplus), gold, reward.heroKey};
}

TakeResult RewardsManager::Take(const TemporaryHeroReward& reward) {
  return HeroTakeResult{0, temporaryHeroes.AddHero(reward), reward.heroKey};
}

// ---- Chests ----

TakeResult RewardsManager::Take(const ChestReward& reward) {
  const std::string chestId = chests.GetLocationChestId(reward.chestTier);
  ChestTakeResult result{chestId, Open(chestId, {})};
  OfferEvents::RegisterTriggerEvent(ChestOpenTriggerEvent());
  return result;
}

std::vector<RewardChestData> RewardsManager::Open(const std::string& chestId,
                                                  std::vector<std::string> opening) {
  if (std::find(opening.begin(), opening.end(), chestId) != opening.end()) return {};
  opening.push_back(chestId);
  auto entries = chests.GenerateRewardChest(chestId, false, true);
  if (!entries) {
    GiveNothing("there is no chest \"" + chestId + "\"");
    return {};
  }
  for (RewardChestData& entry : *entries) {
    switch (entry.rewardType) {
      case RewardType::Currency:
      case RewardType::CurrencyRandom:
        TakeReward(CurrencyReward(entry.currencyType, entry.count, true));
        break;
      case RewardType::Chest:
        Open(entry.keyReward, opening);
        break;
      case RewardType::Hero:
        TakeCards(entry);
        break;
      case RewardType::PropertiesUpgrade:
        TakeReward(PropertyUpgradeReward(entry.keyReward, entry.CardsCount()));
        break;
      default:
        break;
    }
  }
  return std::move(*entries);
}

void RewardsManager::TakeCards(RewardChestData& entry) {
  const TakeResult result = TakeReward(HeroReward(entry.keyReward, entry.CardsCount()));
  const auto* taken = std::get_if<HeroTakeResult>(&result);
  if (!taken || taken->addCards == entry.CardsCount()) return;
  entry.replacedChestData.emplace_back(RewardType::Currency, CurrencyType::Soft, taken->softCurrency);
  if (taken->addCards >= 1)
    entry.replacedChestData.emplace_back(RewardType::Hero, entry.keyReward, taken->addCards);
}

// ---- Time and points ----

void RewardsManager::Take(const BattleSpeedReward& reward) { speed->AddTimeValue(reward.amount); }

bool RewardsManager::IsAnyPassStarted() const {
  if (!passes) return false;
  const auto all = passes->Instances();
  return std::any_of(all.begin(), all.end(), [](auto* pass) { return pass->IsBattlePassStarted(); });
}

void RewardsManager::Take(const BattlePassExperienceReward& reward) {
  if (!passes) return;
  // A season may have ended since the player was at home, where the next one begins.
  if (auto* seasons = FindThe<BattlePassManager>()) seasons->TryActivateBattlePass();
  const auto& types = config.battlePassTypes;
  for (IBattlePassInstance* pass : passes->Instances()) {
    const bool isMeant = std::any_of(types.begin(), types.end(), [&](const BattlePassTypes& each) {
      return each.battlePassId == pass->Id() && each.type == reward.passType;
    });
    if (isMeant && pass->IsBattlePassStarted()) pass->AddPoints(reward.amount);
  }
}

}  // namespace Tovaru::Game
