#include "game/ui/hub/common/screens.h"

#include "foundation/base/di.h"
#include "framework/router/router_config.h"

namespace Tovaru::Game {

bool HasScreen(const RoutKey& rout) {
  return DI::Need<Managers::Router::RouterConfig>().GetRout(rout) != nullptr;
}

}  // namespace Tovaru::Game
