/*
 * Throws 500 randomly chosen actions at the router, the alerts and the clock, a few steps apart,
 * then clears the alerts, goes home and proves by opening and leaving the mine that the game still
 * answers.
 */
#include <gmock/gmock.h>

#include "app/testing/played_game.h"
#include "engine/core/clock.h"
#include "engine/core/random.h"
#include "foundation/base/di.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/core/tqgc.h"
#include "framework/router/router.h"
#include "game/api/routes.h"

using namespace engine;
using namespace Tovaru::GameCore::Features::Alerts;
using namespace Tovaru::Managers::Router;

namespace app {
namespace {

// Screens and alerts come and go in the middle of each other, also while the game stands still. The player
// still finds home.
TEST(RestlessTest, WhateverHappensAtOnceTheGameComesHome) {
  PlayedGame game;
  game.AllowError("двойной переход");
  game.WaitForHome();
  Driver& driver = *game.driver;
  auto& router = The<IRouter>();
  auto& alerts = The<AlertsFeature>();
  // Held outside the actions so that one can hide the alerts and a later one show them again; End
  // may also come while nothing is hidden.
  Subscription hiddenAlerts;
  const std::function<void()> happenings[] = {
      [&] { driver.Key("Escape"); },
      [&] { router.GoTo(RoutKeys::Hub::hubHeroesPage); },
      [&] { router.GoTo(RoutKeys::Hub::hubHeroesPage, LoadingScreenKeys::loading, true); },
      [&] { router.GoTo(RoutKeys::Hub::hubBattlePage, {}, true); },
      [&] { router.GoBack(); },
      [&] { router.CancelLoadingScreen().Forget(); },
      [&] {
        alerts.AddAlert<YesNoAlert>(AlertType::Positive, "", "", "", "", [&] { alerts.HideLastAlert(); });
      },
      [&] { alerts.AddForegroundAlert(std::make_shared<ErrorAlert>("", "", "", [&] { router.GoBack(); })); },
      [&] { hiddenAlerts = alerts.HideAlerts(); },
      [&] { hiddenAlerts.End(); },
      [&] { alerts.CloseAllAlerts(); },
      [&] { The<Clock>().SetTimeScale(0); },
      [&] { The<Clock>().SetTimeScale(1); },
  };
  // A fixed seed gives the same sequence in each run, so a failure can be repeated.
  Random random(2);
  for (int i = 0; i < 500; ++i) {
    happenings[random.Range(0, int32_t(std::size(happenings)))]();
    // The upper bound is excluded, as for the index above. A draw of 0 steps lets two actions meet
    // in the same frame.
    driver.Step(random.Range(0, 20));
  }

  while (alerts.IsHasAnyAlert()) alerts.CloseAllAlerts();
  // The time scale is not set back after the loop, so this must also finish if the last change
  // left it at 0.
  driver.WaitUntil([&] { return !router.IsOrderLoading(); }, "the end of it all");
  router.GoTo(RoutKeys::Hub::hubBattlePage, {}, true);
  game.WaitForHome();
  driver.Tap("Home/Page/Mine");
  driver.WaitForText("Gold mine");
  driver.Key("Escape");
  driver.WaitUntil([&] { return !driver.Find("Screens/Mining"); }, "the way back");
}

}  // namespace
}  // namespace app
