/*
 * Opens screens through the router and lets a caller wait until one is left or a page is in view.
 * A visit joins these steps: it hides what lies over the screens, holds input while the screen
 * opens, then waits for the player to leave.
 */
#include "game/app/navigation.h"

#include "engine/core/wait.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/core/tqgc.h"
#include "framework/ui/panels/core_screens.h"
#include "game/api/routes.h"
#include "game/ui/kit/pages/page_canvas.h"

namespace Tovaru::Game {

using Managers::Router::RoutRef;

namespace {

// Either feature may be absent. The caller must keep the bag for as long as things should stay
// hidden.
engine::Bag HideWhatLiesOverScreens() {
  engine::Bag hidden;
  if (auto* screens = GameCore::Features::Screens::CoreScreens()) {
    hidden += screens->HideClans();
    hidden += screens->HideFragments();
  }
  if (auto* alerts = FindThe<GameCore::Features::Alerts::AlertsFeature>()) hidden += alerts->HideAlerts();
  return hidden;
}

}  // namespace

engine::Task<bool> Navigation::Open(RoutKey rout, RoutArgs arguments, LoadingScreenKey loading) {
  co_return bool(
      co_await router->GoToAsync(std::move(rout), std::move(loading), false, std::move(arguments)));
}

// Returns at once if the screen is not among the router's current ones.
engine::Task<> Navigation::WaitUntilLeft(RoutKey rout) {
  const auto& seen = router->CurrentRouts();
  const auto at = std::find_if(seen.begin(), seen.end(), [&](const RoutRef& each) {
    return each && each->Data()->identifier == rout.Text();
  });
  if (at == seen.end()) co_return;
  // A copy of the reference, since the iterator may not survive changes to the list.
  const RoutRef screen = *at;
  const auto isSeen = [&] { return std::find(seen.begin(), seen.end(), screen) != seen.end(); };
  // The back key may only turn up the next card, or ask a question.
  bool wentBack = false;
  const engine::Subscription back = screen->OnBack().Subscribe([&wentBack] { wentBack = true; });
  // Leaving the list counts only after the back key, and the back key only once the screen has
  // left the list. A screen that is gone or inactive ends the wait by itself.
  co_await engine::Until([&] { return !screen || screen->IsDeactive() || (wentBack && !isSeen()); });
}

engine::Task<> Navigation::WaitForPage() {
  const auto isOnPage = [this] {
    // With no current screen the cast gives null, which counts as not being on a page.
    return dynamic_cast<const PageCanvas*>(router->CurrentRout().Get().Get()) && !router->IsOrderLoading() &&
           !router->IsLoadingActive() && !IsTutorialActive();
  };
  if (!isOnPage()) co_await engine::Until(isOnPage);
}

engine::Task<> Navigation::Visit(RoutKey rout, RoutArgs arguments) {
  const engine::Bag hidden = HideWhatLiesOverScreens();
  engine::Subscription input = HoldInput();
  bool isOpen = false;
  try {
    isOpen = co_await Open(rout, std::move(arguments), Managers::Router::LoadingScreenKeys::loading);
  } catch (...) {
    // The error ends here: isOpen stays false, input is released and the visit ends without
    // waiting.
    engine::LogCaught("The screen \"" + rout.Text() + "\" did not open");
  }
  // Released before the wait, as the player needs input to leave the screen.
  input.End();
  if (isOpen) co_await WaitUntilLeft(rout);
}

// Without the namespace this would call itself forever.
bool Navigation::IsUncovered() const { return Game::IsUncovered(); }

RoutKey Navigation::CurrentRout() const {
  const RoutRef& screen = router->CurrentRout().Get();
  return screen ? RoutKey(screen->Data()->identifier) : RoutKey();
}

}  // namespace Tovaru::Game
