/*
 * Settles the price and the reward of a spin, while the counting is left to RouletteInfo and to
 * the feature. A bought spin is checked, paid and only then counted; a reward goes through
 * RewardsManager, whose chest results are passed on as an event.
 */
#include "game/meta/roulette/roulette_manager.h"

#include "foundation/base/amounts.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/rewards/rewards_manager.h"

namespace Tovaru::Game {

RewardPtr ConvertToBaseReward(const RouletteReward& reward) { return ParseReward(reward.AdditionalInfo); }

RouletteManager::RouletteManager(RouletteInfo& info, IRoulette* roulette) : info(info), roulette(roulette) {
  if (roulette)
    roulette->TriggerRoulette(IRoulette::DefaultSeason, IRoulette::kAsConfigured, IRoulette::kAsConfigured);
}

int32_t RouletteManager::AmountAdsForSpin() const {
  // The floor matters when more spins wait than the settings now grant: 2 granted and 3 waiting
  // gives 0.
  return roulette ? std::max(0, roulette->AmountSpinForAds() - info.CountNotReadyAds()) : 0;
}

void RouletteManager::ClickSpin(bool isAds, bool isFree) {
  info.ClickSpin(isAds);
  // The feature counts only the spins that are paid for, while info has counted each kind already.
  if (!isAds && !isFree && roulette) roulette->IncreaseSpinCount();
}

PurchaseCheck RouletteManager::CheckBuySpin() const {
  if (!roulette) return PurchaseCheck::Refused(Refusal::Closed);
  return PurchaseCheck::Of({CurrencyType::Hard, double(roulette->GetSpinPrice())}, *money);
}

bool RouletteManager::BuySpin() {
  const PurchaseCheck check = CheckBuySpin();
  const std::string target = "roulette_" + Utils::AmountUtils::ToPrettyString(check.price.value);
  if (!check || !money->Buy(check.price, target)) return false;
  ClickSpin(false, false);
  return true;
}

TakeResult RouletteManager::ApplyReward(const RouletteReward& reward) {
  TakeResult result = rewards->TakeReward(ConvertToBaseReward(reward));
  if (const auto* chest = std::get_if<ChestTakeResult>(&result)) chestOpened.Raise(*chest);
  return result;
}

}  // namespace Tovaru::Game
