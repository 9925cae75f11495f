/*
 * Queues the screens that show chest rewards. ShowChest chains each visit to the latest one, which
 * ChestVisits keeps, while ShowIfChest either starts that chain or leaves the chest to
 * LateRewards.
 */
#include "game/meta/chests/chest_showing.h"

#include "foundation/base/di.h"
#include "game/api/navigation.h"
#include "game/api/routes.h"
#include "game/meta/rewards/late_rewards.h"

namespace Tovaru::Game {

namespace {

struct ChestVisits {
  engine::Task<> latest;
};

engine::Task<> ShowAfter(engine::Task<> earlier, ChestTakeResult chest) {
  namespace Args = Managers::Router::RoutArgKeys::Hub::ChestRewards;
  co_await earlier;
  co_await LazyInject<INavigation>()->Visit(
      Managers::Router::RoutKeys::Hub::chestRewards,
      {Args::chestId(chest.chestId), Args::rewards(std::move(chest.rewards))});
}

}  // namespace

engine::Task<> ShowChest(ChestTakeResult chest) {
  engine::Task<>& latest = The<ChestVisits>().latest;
  // The earlier task is passed on before latest is overwritten, so a third chest waits for the
  // second, and the second for the first.
  return latest = ShowAfter(latest, std::move(chest));
}

engine::Task<> ShowChestOnPage(ChestTakeResult chest) {
  const LazyInject<INavigation> navigation;
  if (!navigation) co_return;
  co_await navigation->WaitForPage();
  co_await ShowChest(std::move(chest));
}

void ShowIfChest(const TakeResult& taken) {
  const auto* chest = std::get_if<ChestTakeResult>(&taken);
  if (!chest) return;
  auto& late = The<LateRewards>();
  // Nobody awaits the task here, but latest still holds it, so the next chest queues behind it.
  late.IsGiving() ? late.AddChest(*chest) : ShowChest(*chest).Forget();
}

}  // namespace Tovaru::Game
