/*
 * Sets up the currencies of the top bar and, where there is an add button, makes its click open
 * the hub's shop page.
 */
#include "game/ui/kit/pages/top_bar.h"

#include "framework/router/router.h"
#include "game/api/routes.h"

namespace Tovaru::Game {

void BattleHubTopContainer::Init(engine::Bag& disp) {
  currencies->Init();
  if (!addCurrency) return;
  disp += addCurrency->OnClick().Subscribe([] {
    using namespace Managers::Router;
    LazyInject<IRouter>()->GoTo(RoutKeys::Hub::hubShopPage, LoadingScreenKeys::loading);
  });
}

}  // namespace Tovaru::Game
