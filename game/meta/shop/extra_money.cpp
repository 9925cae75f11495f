#include "game/meta/shop/extra_money.h"

#include "game/api/navigation.h"
#include "game/api/routes.h"
#include "game/meta/shop/shopping_manager.h"

namespace Tovaru::Game {

engine::Task<bool> ShowExtraMoneyAlert(Price price, LoadingScreenKey loading) {
  using namespace Managers::Router;
  const LazyInject<INavigation> navigation;
  const double held = LazyInject<ShoppingManager>()->GetCurrencyValue(price.currency);
  if (!navigation || !(price.value > held)) co_return false;

  const ExtraMoneyAlertData data{{{price.currency, price.value - held}}, held};
  RoutArgs arguments{RoutArgKeys::Alerts::ExtraMoneyAlert::currencyData(data)};
  bool isOpen = false;
  navigation->SetUserControlState(false);
  try {
    isOpen = co_await navigation->Open(RoutKeys::Alerts::extraMoneyAlert, std::move(arguments), loading);
  } catch (...) {
    engine::LogCaught("The screen that sells missing money did not open");
  }
  if (navigation) navigation->SetUserControlState(true);
  co_return isOpen;
}

}  // namespace Tovaru::Game
