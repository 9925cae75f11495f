#include "game/app/navigation.h"

#include "engine/core/wait.h"
#include "framework/router/rout_container.h"
#include "game/api/routes.h"
#include "game/meta/shop/extra_money.h"
#include "game/ui/hub/common/screens.h"
#include "game/ui/kit/purchases/missing_money.h"

namespace Tovaru::Game {

using Managers::Router::RoutRef;

namespace {

void TellWhatIsMissing(const RoutArgs& arguments) {
  for (const auto& argument : arguments) {
    const auto* data = std::any_cast<ExtraMoneyAlertData>(&argument.value);
    if (!data) continue;
    for (const Price& missing : data->dataEnough) TellOfMissingMoney(missing);
  }
}

}  // namespace

engine::Task<bool> Navigation::Open(RoutKey rout, RoutArgs arguments, LoadingScreenKey loading) {
  // Without a screen that sells money, the player is at least told how much he lacks.
  if (rout == Managers::Router::RoutKeys::Alerts::extraMoneyAlert && !HasScreen(rout)) {
    TellWhatIsMissing(arguments);
    co_return false;
  }
  co_return bool(
      co_await router->GoToAsync(std::move(rout), std::move(loading), false, std::move(arguments)));
}

engine::Task<> Navigation::WaitUntilLeft(RoutKey rout) {
  const auto& seen = router->CurrentRouts();
  const auto at = std::find_if(seen.begin(), seen.end(), [&](const RoutRef& each) {
    return each && each->Data()->identifier == rout.Text();
  });
  if (at == seen.end()) co_return;
  const RoutRef screen = *at;
  bool wentBack = false;
  const engine::Subscription back = screen->OnBack().Subscribe([&wentBack] { wentBack = true; });
  co_await engine::Until([&] { return wentBack || !screen || screen->IsDeactive(); });
}

RoutKey Navigation::CurrentRout() const {
  const RoutRef& screen = router->CurrentRout().Get();
  return screen ? RoutKey(screen->Data()->identifier) : RoutKey();
}

}  // namespace Tovaru::Game
