#include "game/ui/kit/rewards/chest_screen.h"

#include "foundation/base/di.h"
#include "framework/router/router.h"
#include "game/api/routes.h"

namespace Tovaru::Game {

void OpenChestScreen(const ChestTakeResult& chest) {
  using namespace Managers::Router;
  namespace Args = RoutArgKeys::Hub::ChestRewards;
  DI::Need<IRouter>().GoTo(RoutKeys::Hub::chestRewards, LoadingScreenKeys::loading, false,
                           {Args::chestId(chest.chestId), Args::rewards(chest.rewards)});
}

}  // namespace Tovaru::Game
