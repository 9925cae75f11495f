/*
 * Works out how much of a currency is missing for a price and opens the alert for that amount.
 */
#include "game/meta/shop/extra_money.h"

#include "game/api/navigation.h"
#include "game/api/routes.h"
#include "game/meta/currencies/meta_currency_manager.h"

namespace Tovaru::Game {

engine::Task<> ShowExtraMoneyAlert(Price price) {
  using namespace Managers::Router;
  const LazyInject<INavigation> navigation;
  const double held = LazyInject<MetaCurrencyManager>()->GetCurrency(price.currency);
  // Written as a negation so that a price that is not a number also counts as nothing missing.
  if (!navigation || !(price.value > held)) return engine::Task<>::Done();
  // A price of 12 with 2 held gives 10 missing.
  const ExtraMoneyAlertData missing{{{price.currency, price.value - held}}, held};
  return navigation->Visit(RoutKeys::Alerts::extraMoneyAlert,
                           {RoutArgKeys::Alerts::ExtraMoneyAlert::currencyData(missing)});
}

void OfferMissingMoney(const PurchaseCheck& check) {
  if (check.refusal == Refusal::NotEnoughMoney) ShowExtraMoneyAlert(check.price).Forget();
}

}  // namespace Tovaru::Game
