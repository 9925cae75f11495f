/*
 * Fills each free slot with a random gift from the list of its type and draws anew once a taken
 * gift's time is over. The gifts live in rewardsByType, and slots only points at them. Execute
 * drives the renewal, while AfterRead and BeforeWrite carry the gifts in the slots through the
 * save.
 */
#include "game/meta/free_rewards/free_info.h"

#include "foundation/base/random_items.h"

namespace Tovaru::Game {

FreeInfo::FreeInfo(const FreeShopConfig& config) {
  auto build = [&](FreeRewardType type, const std::vector<FreeShopItemConfig>& items) {
    for (const FreeShopItemConfig& item : items) {
      if (item.award) rewardsByType[type].emplace_back(type, item, config.timeReset);  // newer kinds: null
    }
  };
  build(FreeRewardType::Ads, config.adsItems);
  build(FreeRewardType::Free, config.items);
  build(FreeRewardType::Pro, config.subItems);
}

void FreeInfo::Execute() {
  // One type without a slot is enough to clear and redraw all of them.
  if (slots.Size() < rewardsByType.size()) {  // at the first time, and when the configuration has changed
    slots.Clear();
    for (const auto& [type, rewards] : rewardsByType) Draw(type);
  }
  // Walks a copy, because Draw changes slots inside the loop.
  for (const auto& [type, reward] : std::vector(slots.Items())) {
    if (!reward->TryResetExecute()) continue;
    reward->ForceReset();
    updated.Raise(*reward);
    Draw(type);
  }
}

void FreeInfo::Draw(FreeRewardType type) {
  auto& rewards = rewardsByType.at(type);
  for (FreeBaseReward& each : rewards) each.ForceReset();
  FreeBaseReward& drawn = *Utils::RandomItem(rewards, [](auto& each) { return each.Config().weights; });
  drawn.Activate();
  slots.Set(type, &drawn);
  updated.Raise(drawn);
}

void FreeInfo::AfterRead() {
  slots.Clear();
  for (auto& [type, rewards] : rewardsByType) {
    for (FreeBaseReward& reward : rewards) {
      if (const SavedReward* entry = saved.Find(reward.Id())) reward.LoadSave(entry->item);
      // The first active gift of a type gets the slot; a second one is reset, so one stays active
      // per type.
      if (reward.IsActive() && !slots.Has(type)) {
        slots.Set(type, &reward);
      } else {
        reward.ForceReset();
      }
    }
  }
}

void FreeInfo::BeforeWrite() {
  saved.all.clear();
  for (const auto& [type, reward] : slots) saved[reward->Id()].item = reward->CreateSave();
}

}  // namespace Tovaru::Game
