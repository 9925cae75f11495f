/*
 * Runs the player's wallet on the currency holders of the framework's shop and mirrors the amounts
 * into CurrenciesState. The constructor copies the state into the shop once, so the state must be
 * filled before that. From then on reads go to the shop, and AddCurrency and Buy change a holder
 * and finish with Announce, which tells listeners and updates the state. The exchange methods only
 * compute and move no money.
 */
#include "game/meta/currencies/meta_currency_manager.h"

#include "engine/core/numbers.h"
#include "foundation/base/logger.h"
#include "framework/meta/shop/pelx_shopping_manager.h"
#include "game/meta/currencies/currencies_state.h"
#include "game/meta/player/analytics_manager.h"
#include "game/meta/rewards/rewards_manager.h"
#include "game/meta/status/status_manager.h"

namespace Tovaru::Game {

namespace {

bool Refuse(const char* doing, CurrencyType type) {
  DebugUtils::Warning("MetaCurrencyManager", engine::Format("Corrupted value on {0} currency of type {1}",
                                                            doing, engine::NameOf(type)));
  return false;
}

}  // namespace

MetaCurrencyManager::MetaCurrencyManager(CurrenciesState& state, PELX::PELXShoppingManager& shop,
                                         const StorylineState& storyline, const MainConfig& config)
    : state(state), shop(shop), storyline(storyline), config(config) {
  for (const auto& [type, amount] : state.Currencies()) {
    const bool isHard = type == CurrencyType::Hard;
    shop.CreateCurrency(int32_t(type), amount, engine::NameOf(type), isHard, isHard);
  }
}

// ---- The wallet ----

PELX::ShopCurrency& MetaCurrencyManager::HolderOf(CurrencyType type) {
  PELX::ShopCurrency* holder = shop.GetCurrency(int32_t(type));
  return holder ? *holder : *shop.CreateCurrency(int32_t(type), 0, engine::NameOf(type), false, false);
}

bool MetaCurrencyManager::HasCurrency(CurrencyType type) const {
  return shop.GetCurrency(int32_t(type)) != nullptr;
}

double MetaCurrencyManager::GetCurrency(CurrencyType type) const {
  const PELX::ShopCurrency* holder = shop.GetCurrency(int32_t(type));
  return holder ? holder->GetValue() : 0;
}

bool MetaCurrencyManager::AddCurrency(CurrencyType type, double amount) {
  if (!std::isfinite(amount) || amount <= 0) return Refuse("adding", type);
  // Gold also earns battle pass points, given before the gold itself is added. Without a
  // RewardsManager this step is left out.
  if (type == CurrencyType::Soft && rewards) {
    rewards->TakeReward(BattlePassExperienceReward(MadnessPointsOf(amount), TypeOfBattlePass::GoldMadness));
  }
  HolderOf(type).AddValue(amount);
  Announce(type);
  return true;
}

int32_t MetaCurrencyManager::MadnessPointsOf(double gold) { return engine::Saturate<int32_t>(gold); }

void MetaCurrencyManager::ReplaceCurrency(CurrencyType type, double amount) {
  // Tested before anything is spent, so a bad amount leaves the old balance alone.
  if (!std::isfinite(amount) || amount < 0) return void(Refuse("adding", type));
  // Replacing 300 by 120 spends 300 and then adds 120, so listeners are told twice and see 0 in
  // between. A currency without a holder fails this Buy, and AddCurrency then makes the holder.
  Buy({type, GetCurrency(type)});
  // AddCurrency refuses 0, so replacing by 0 ends with the spending.
  if (amount > 0) AddCurrency(type, amount);
}

bool MetaCurrencyManager::Buy(const Price& price) {
  if (!CanBuy(price)) return false;
  // CanBuy lets a negative price through, as it is below any balance that is not negative.
  if (price.value < 0) return Refuse("taking", price.currency);
  HolderOf(price.currency).SpendValue(price.value);
  if (price.currency == CurrencyType::Hard && status) status->OnCrystalsSpend(price.value);
  Announce(price.currency);
  return true;
}

bool MetaCurrencyManager::Buy(const Price& price, std::string target) {
  if (!Buy(price)) return false;
  if (price.currency == CurrencyType::Hard && analytics) analytics->ReportCrystalsSpend(target);
  return true;
}

void MetaCurrencyManager::Announce(CurrencyType type) {
  updated.Raise(type);
  // Read again after the event and not taken from before it, or a change made by a listener would
  // be overwritten with an older amount. While listeners run, the state may still hold the old
  // one.
  state.SetCurrency(type, GetCurrency(type));  // a listener may have changed it again
}

// ---- Exchange ----

float MetaCurrencyManager::GetHardToSoftCoefficient(TypeOfCrystalsCoefficient type, int32_t location) const {
  return config.GoldPerCrystal(type, location == kLastPassed ? storyline.LastPassedLocation() : location);
}

double MetaCurrencyManager::GetSoftValueByHard(TypeOfCrystalsCoefficient type, double crystals,
                                               int32_t location) const {
  // At 12.5 gold per crystal, 7 crystals give 87.5, rounded down to 87. Back again, 87 gold gives
  // 6.96, so 6: a round trip can lose a crystal.
  return std::floor(crystals * double(GetHardToSoftCoefficient(type, location)));
}

double MetaCurrencyManager::GetHardValueBySoft(TypeOfCrystalsCoefficient type, double gold,
                                               int32_t location) const {
  const float worth = GetHardToSoftCoefficient(type, location);
  // A coefficient of 0 or less gives 0 crystals instead of a division by it.
  return worth > 0 ? std::floor(gold / double(worth)) : 0;
}

}  // namespace Tovaru::Game
