/*
 * Moves a battle's earnings into the player's wallet, skipping amounts of zero or less and
 * currencies that the wallet does not have. Flags in the record itself make a repeated call
 * harmless.
 */
#include "game/battle/flow/rewards/battle_payout.h"

#include "game/api/quest_events.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/shop/shop_state.h"

namespace Tovaru::Game {

namespace {

void PayIntoWallet(const Earnings& earned) {
  auto& money = The<MetaCurrencyManager>();
  for (const auto& [currency, amount] : earned) {
    if (amount > 0 && money.HasCurrency(currency)) money.AddCurrency(currency, amount);
  }
}

}  // namespace

void PayBattle(BattleResultInfo& earned) {
  if (earned.isPaid) return;
  const Earnings pay = earned.Unpaid();
  // Marked before anything is paid, so that a call from within the payment returns at once.
  earned.isPaid = true;
  The<ShopState>().KeysBox().AddShareOf(pay.Get(CurrencyType::Keys));
  PayIntoWallet(pay);
}

void PayDoubledReward(BattleResultInfo& earned) {
  if (std::exchange(earned.isTakeAdsReward, true)) return;
  PayIntoWallet(earned.AdsCurrencies());
  for (const auto& [currency, amount] : earned.AdsCurrencies())
    TakeBattleAdsCurrencyEventModule::OnEvent(currency, amount);
}

}  // namespace Tovaru::Game
