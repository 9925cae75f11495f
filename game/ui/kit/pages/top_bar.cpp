#include "game/ui/kit/pages/top_bar.h"

#include "framework/router/router.h"
#include "game/api/routes.h"
#include "game/meta/currencies/meta_currency_manager.h"

namespace Tovaru::Game {

void BattleHubTopContainer::Init(engine::Bag& disp) {
  currencies->Init({&DI::Need<MetaCurrencyManager>()});
  if (!addCurrency) return;
  disp += addCurrency->OnClick().Subscribe([] {
    using namespace Managers::Router;
    LazyInject<IRouter>()->GoTo(RoutKeys::Hub::hubShopPage, LoadingScreenKeys::loading);
  });
}

}  // namespace Tovaru::Game
