/*
 * Loads the templates of reward cells and hands out pooled copies of them. Preload fills a shared
 * set of prototypes, GetInstance spawns from them, and Release takes a cell back. All of it goes
 * through one RewardItemPools, so every RewardsConfig shares the same prototypes and cells.
 */
#include "game/quests/view/events_config.h"

#include <set>

#include "engine/core/format.h"
#include "foundation/base/logger.h"
#include "foundation/base/pools.h"

namespace Tovaru::Game::Quests {

using engine::Object;
using engine::Task;
using engine::The;

namespace {

struct RewardItemPools {
  CustomPool::PoolManager pools;
  std::map<RewardsConfig::RewardType, engine::Ref<Object>> prototypes;
  // The cells now in use. Release trusts only this set, so a foreign cell or a second release is
  // turned away before it reaches the pool.
  std::set<const Object*> handedOut;
  std::optional<Task<>> preload;
};

Task<Object*> LoadPrototype(std::string address) {
  try {
    const engine::Asset<engine::Template> source =
        co_await The<engine::Assets<engine::Template>>().Load(address);
    Object& prototype = engine::Instantiate(*source, The<RewardItemPools>().pools.Root());
    // The prototype only serves to be copied, so it is kept out of sight.
    prototype.SetActive(false);
    if (prototype.Find<IRewardItem>()) co_return &prototype;
    // Without an IRewardItem it could not be handed out, so the copy is removed and the load
    // counts as failed, just as after an exception.
    prototype.Destroy();
  } catch (const std::exception& error) {
    DebugUtils::Warning("RewardsConfig", error.what());
  }
  co_return nullptr;
}

// Takes the list by value, since the coroutine may still be running after the config that started
// it is gone.
Task<> LoadMissingPrototypes(std::vector<RewardsConfig::RewardViewConfig> views) {
  for (const auto& view : views) {
    // A failed load leaves an empty entry, so only types that are still empty are loaded again.
    if (The<RewardItemPools>().prototypes[view.rewardType]) continue;
    Object* prototype = co_await LoadPrototype(view.go);
    The<RewardItemPools>().prototypes[view.rewardType] = prototype;
    if (prototype) continue;
    DebugUtils::Error("RewardsConfig",
                      engine::Format("Reward item prefab is null, rewardType: {0}", view.rewardType));
  }
}

}  // namespace

Task<> RewardsConfig::Preload() const {
  std::optional<Task<>>& preload = The<RewardItemPools>().preload;
  // A call during a load gets that same task, even from a config with other views. Once it is
  // done, a new pass starts and skips what is already there.
  if (!preload || preload->IsDone()) preload = LoadMissingPrototypes(rewardViewConfigs);
  return *preload;
}

IRewardItem* RewardsConfig::GetInstance(RewardType type) const {
  auto& items = The<RewardItemPools>();
  Object* prototype = items.prototypes[type].Get();
  if (!prototype) {
    // Nobody waits for this load; the caller gets null now and has to ask again later.
    Preload().Forget();
    return nullptr;
  }
  Object& object = items.pools.SpawnObject(*prototype, true);
  items.handedOut.insert(&object);
  IRewardItem* item = object.Find<IRewardItem>();
  // Needs no null check, because LoadPrototype keeps only objects in which an IRewardItem is
  // found.
  item->SetState(RewardItemParamState::Available);
  return item;
}

bool RewardsConfig::Release(IRewardItem& item) {
  auto& items = The<RewardItemPools>();
  Object& object = item.SceneComponent().GetObject();
  if (items.handedOut.erase(&object) == 0) return false;
  item.SetState(RewardItemParamState::Invisible);
  return items.pools.ReleaseObject(&object);
}

std::vector<std::string> RewardsConfig::FindFaults() const {
  std::vector<std::string> faults;
  // Goes by the names of the enum, so a type without any view is reported as well: no view for
  // Currency gives "not 0", two give "not 2".
  for (const auto& [name, type] : EnumNames(RewardType{})) {
    const auto count = std::count_if(rewardViewConfigs.begin(), rewardViewConfigs.end(),
                                     [type = type](const auto& view) { return view.rewardType == type; });
    if (count != 1)
      faults.push_back(engine::Format("Rewards of the type {0} need one template, not {1}", name, count));
  }
  return faults;
}

}  // namespace Tovaru::Game::Quests
