/*
 * Ties three kinds of alert to the canvases that show them, each canvas found by an address from
 * the configuration.
 */
#include "game/app/game_alert_factory.h"

#include "game/ui/hub/modes/hell_alerts.h"
#include "game/ui/hub/versus/prize_views.h"

namespace Tovaru::Game {

template <class T, class View>
void GameAlertControllerFactory::Add(std::string address) {
  // The maker is kept after this call has returned, so it holds its own copy of the address.
  views.Add<T>([address](AlertsFeature& queue, const std::shared_ptr<Alert>& alert) {
    return &queue.MakeView<View>(address, alert);
  });
}

GameAlertControllerFactory::GameAlertControllerFactory(AlertsFeature& alerts, const GameAlertsParams& config)
    : alerts(alerts) {
  Add<HellModeBuyEnergyAlert, HellModeBuyEnergyAlertCanvas>(config.hellModeBuyEnergyAlertCanvas);
  Add<HellModeInfoAlert, HellModeInfoAlertCanvas>(config.hellModeInfoAlertCanvas);
  Add<Clans::VersusEventChestInfoAlert, ClansVersusChestInfoAlertCanvas>(
      config.clansVersusChestInfoAlertCanvas);
}

}  // namespace Tovaru::Game
