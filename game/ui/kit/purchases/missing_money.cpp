/*
 * Tells the player in a warning toast how much of which currency is missing, working that out from
 * a refused check if need be.
 */
#include "game/ui/kit/purchases/missing_money.h"

#include <cmath>

#include "foundation/base/amounts.h"
#include "framework/localization/localization_feature.h"
#include "framework/ui/toasts/notifications_feature.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/ui/kit/basics/pictures.h"

namespace Tovaru::Game {

void TellOfMissingMoney(const Price& missing) {
  using GameCore::Localize;
  const CurrencyView* view = GetUiConfig().currenciesConfig.GetCurrencyView(missing.currency);
  const std::string name = view ? Localize(view->Name()) : "";
  // Rounded up first, so that a lack of 0.2 counts as 1 and not as nothing.
  const std::string amount = Utils::AmountUtils::ToPrettyString(std::ceil(missing.value));
  GameCore::ShowToast(GameCore::NotificationType::Warning, Localize("PRICE_MISSING", {name, amount}));
}

void TellOfMissingMoney(const PurchaseCheck& check) {
  if (check.refusal != Refusal::NotEnoughMoney) return;
  const double held = The<MetaCurrencyManager>().GetCurrency(check.price.currency);
  // A price of 50 with 20 held is told as 30.
  TellOfMissingMoney(Price{check.price.currency, check.price.value - held});
}

}  // namespace Tovaru::Game
