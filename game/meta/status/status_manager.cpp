#include "game/meta/status/status_manager.h"

#include "game/meta/rewards/rewards_manager.h"

namespace Tovaru::Game {

StatusManager::StatusManager(StatusInfo& info, const ITimeManager& time)
    : info(info), ticks(time.OnTick().Subscribe([&info](float seconds) { info.Tick(seconds); })) {}

bool StatusManager::CanTakeReward() const {
  const StatusItemData* tier = info.CurrentItem();
  return info.RewardTimer() <= 0 && tier && tier->reward;
}

TakeResult StatusManager::TakeReward() {
  if (!CanTakeReward()) return {};
  info.OnTakeReward();  // first, so that those who hear of the reward cannot take it again
  return rewards->TakeReward(info.CurrentItem()->reward);
}

}  // namespace Tovaru::Game
