/*
 * Opens the two property alerts through the router. Each function takes its data by value and
 * moves it into the argument of its alert's route, so the caller need not keep the cards' list
 * afterwards.
 */
#include "game/ui/kit/properties/alert_requests.h"

#include "framework/router/router.h"
#include "game/api/routes.h"

namespace Tovaru::Game {

void OpenUnitPropertyAlert(UnitPropertyAlertData data) {
  using namespace Managers::Router;
  LazyInject<IRouter>()->GoTo(RoutKeys::Alerts::unitPropertyAlert, {}, false,
                              {RoutArgKeys::Alerts::UnitPropertyAlert::unitPropertyKey(std::move(data))});
}

void OpenPropertyCategoryAlert(PropertyCategoryAlertData data) {
  using namespace Managers::Router;
  LazyInject<IRouter>()->GoTo(RoutKeys::Alerts::propertyCategoryAlert, {}, false,
                              {RoutArgKeys::Alerts::PropertyCategoryAlert::categoryKey(std::move(data))});
}

}  // namespace Tovaru::Game
