/*
 * Moves what a battle has earned into the player's wallet and closes the battle's account. Flags
 * in the result record guard both payments, so a repeated call finds its flag set and returns. The
 * doubled reward has its own flag and can be paid apart from the main one.
 */
#include "game/battle/ui/end/battle_payout.h"

#include "game/api/quest_events.h"
#include "game/battle/flow/lifecycle/battle_manager.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/player/player_manager.h"
#include "game/meta/shop/shop_state.h"
#include "game/meta/story/storyline_state.h"

namespace Tovaru::Game {

namespace {

void PayIntoWallet(const Earnings& earned) {
  auto& money = The<MetaCurrencyManager>();
  for (const auto& [currency, amount] : earned) {
    // Amounts of zero or less are passed over, as are currencies the wallet does not have.
    if (amount > 0 && money.HasCurrency(currency)) money.AddCurrency(currency, amount);
  }
}

}  // namespace

void PayBattle(const BattleInfo& info) {
  BattleResultInfo& earned = info.RewardInfo();
  // The flag is set before the money moves, so a call that comes in during the payment, or after
  // one that failed halfway, does not pay again.
  if (std::exchange(earned.isPaid, true)) return;
  The<ShopState>().KeysBox().AddShareOf(earned.GetCurrency(CurrencyType::Keys));
  PayIntoWallet(earned.Currencies());
  for (const auto& [kind, bySkills] : earned.SkillCurrencies()) PayIntoWallet(bySkills);
  The<BattleManager>().EndBattle(info);
  The<PlayerManager>().UpdatePlayerScore();
}

void PayDoubledReward(BattleResultInfo& earned) {
  if (std::exchange(earned.isTakeAdsReward, true)) return;
  PayIntoWallet(earned.AdsCurrencies());
  for (const auto& [currency, amount] : earned.AdsCurrencies())
    TakeBattleAdsCurrencyEventModule::OnEvent(currency, amount);
}

bool OffersDoubledReward(const BattleInfo& info) {
  const BattleResultInfo& earned = info.RewardInfo();
  return !earned.isTakeAdsReward && !earned.AdsCurrencies().IsEmpty();
}

}  // namespace Tovaru::Game
