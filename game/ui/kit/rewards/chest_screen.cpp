/*
 * Sends the player to the chest rewards screen, for one chest or for several in turn.
 */
#include "game/ui/kit/rewards/chest_screen.h"

#include "engine/core/wait.h"
#include "foundation/base/di.h"
#include "framework/router/router.h"
#include "game/api/navigation.h"
#include "game/api/routes.h"

namespace Tovaru::Game {

void OpenChestScreen(const ChestTakeResult& chest) {
  using namespace Managers::Router;
  namespace Args = RoutArgKeys::Hub::ChestRewards;
  DI::Need<IRouter>().GoTo(RoutKeys::Hub::chestRewards, LoadingScreenKeys::loading, false,
                           {Args::chestId(chest.chestId), Args::rewards(chest.rewards)});
}

// The chests are taken by value, so the coroutine has its own copy while it is suspended.
engine::Task<> OpenChestScreens(std::vector<ChestTakeResult> chests) {
  const LazyInject<INavigation> navigation;
  for (const ChestTakeResult& chest : chests) {
    OpenChestScreen(chest);
    // Loading has to end first: before that the screen may not be open yet, and the wait for
    // leaving it could end at once.
    co_await engine::Until([&] { return !DI::Need<Managers::Router::IRouter>().IsOrderLoading(); });
    co_await navigation->WaitUntilLeft(Managers::Router::RoutKeys::Hub::chestRewards);
  }
}

}  // namespace Tovaru::Game
