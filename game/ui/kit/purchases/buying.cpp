/*
 * Turns the result of a purchase check into a sound and then one of three outcomes: the purchase,
 * the screen for missing money, or nothing more.
 */
#include "game/ui/kit/purchases/buying.h"

#include "engine/audio/play.h"
#include "game/api/navigation.h"
#include "game/api/routes.h"
#include "game/meta/currencies/meta_currency_manager.h"

namespace Tovaru::Game {

bool BuyOrOffer(const PurchaseCheck& check, const std::string& sound, const std::function<void()>& buy) {
  const std::string& heard = check ? sound : "error";
  if (!heard.empty()) engine::audio::PlaySound(heard);
  if (check) {
    buy();
  } else if (check.refusal == Refusal::NotEnoughMoney && check.price.currency != CurrencyType::Battle) {
    ShowExtraMoneyAlert(check.price).Forget();  // iron is only earned
  }
  return bool(check);
}

engine::Task<> ShowExtraMoneyAlert(Price price) {
  using namespace Managers::Router;
  const LazyInject<INavigation> navigation;
  const double held = The<MetaCurrencyManager>().GetCurrency(price.currency);
  // Holding exactly the price counts as enough, so nothing opens.
  if (!navigation || !(price.value > held)) return engine::Task<>::Done();
  // With a price of 100 and 30 held, the screen gets 70 as missing and 30 as held.
  const ExtraMoneyAlertData missing{{{price.currency, price.value - held}}, held};
  return navigation->Visit(RoutKeys::Alerts::extraMoneyAlert,
                           {RoutArgKeys::Alerts::ExtraMoneyAlert::currencyData(missing)});
}

}  // namespace Tovaru::Game
