#include "game/meta/chests/chest_showing.h"

#include "engine/core/log.h"
#include "foundation/base/di.h"
#include "game/api/navigation.h"
#include "game/api/routes.h"

namespace Tovaru::Game {

engine::Task<> ShowChest(ChestTakeResult chest) {
  using namespace Managers::Router;
  namespace Args = RoutArgKeys::Hub::ChestRewards;
  const LazyInject<INavigation> navigation;
  RoutArgs arguments{Args::chestId(chest.chestId), Args::rewards(chest.rewards)};
  try {
    if (co_await navigation->Open(RoutKeys::Hub::chestRewards, arguments, LoadingScreenKeys::loading))
      co_await navigation->WaitUntilLeft(RoutKeys::Hub::chestRewards);
  } catch (...) {
    engine::LogCaught("The screen that shows a chest did not open");
  }
}

engine::Task<> ShowChests(std::vector<ChestTakeResult> chests) {
  for (ChestTakeResult& chest : chests) {
    const engine::Task<> showing = ShowChest(std::move(chest));
    co_await showing;
  }
}

engine::Task<> ShowChestOnPage(ChestTakeResult chest) {
  const LazyInject<INavigation> navigation;
  if (!navigation) co_return;
  const engine::Task<> arriving = navigation->WaitForPage();
  co_await arriving;
  const engine::Task<> showing = ShowChest(std::move(chest));
  co_await showing;
}

}  // namespace Tovaru::Game
