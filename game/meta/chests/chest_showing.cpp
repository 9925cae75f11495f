#include "game/meta/chests/chest_showing.h"

#include "foundation/base/di.h"
#include "game/api/navigation.h"
#include "game/api/routes.h"

namespace Tovaru::Game {

engine::Task<> ShowChest(ChestTakeResult chest) {
  namespace Args = Managers::Router::RoutArgKeys::Hub::ChestRewards;
  return LazyInject<INavigation>()->Visit(Managers::Router::RoutKeys::Hub::chestRewards,
                                          {Args::chestId(chest.chestId), Args::rewards(chest.rewards)});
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
