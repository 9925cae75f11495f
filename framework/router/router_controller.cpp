/*
 * Loads screens on demand, keeps them for the next request and drops some that were left long ago.
 * Each entry owns its asset, so erasing it from the list lets the screen go. GetOrCreateContainer
 * must not run twice at once for the same key, since the entry is added only after loading.
 */
#include "framework/router/router_controller.h"

#include "framework/time/time_module.h"

namespace Tovaru::Managers::Router {

RouterController::Entry* RouterController::Find(const RoutKey& key) {
  auto at = std::find_if(routs.begin(), routs.end(), [&](const Entry& entry) { return entry.key == key; });
  return at == routs.end() ? nullptr : &*at;
}

engine::Task<RoutRef> RouterController::GetOrCreateContainer(RoutKey key, const RoutData& data,
                                                             int32_t sortOrder) {
  Entry* known = Find(key);
  RoutRef container = known ? known->container : RoutRef();
  // An entry whose screen is gone is removed, and the screen loaded anew.
  if (!container) {
    if (known) routs.erase(routs.begin() + (known - routs.data()));
    auto asset = std::make_unique<AddressableSceneObject>(data.asset);
    asset->SetParent(&GetObject());
    // The controller may be gone when loading ends; this reference tells so before a member is
    // touched.
    engine::Ref<RouterController> self = this;
    engine::Ref<engine::Object> screen = co_await asset->LoadAsync();
    if (!self || !screen) throw engine::Cancelled();
    container = screen->Find<RoutContainer>();
    if (!container)
      throw std::runtime_error("The screen \"" + data.asset +
                               "\" has no RoutContainer on its topmost object");
    container->Canvas().SetMode(data.renderMode);
    routs.push_back({key, std::move(asset), container});
  }
  container->SetSortOrder(sortOrder);
  co_return container;
}

void RouterController::SetUserControlState(bool state) {
  if (lockUserControlArea) lockUserControlArea->SetActive(!state);
}

void RouterController::UnloadRouts() { routs.clear(); }

void RouterController::OnFrame() {
  const int64_t now = engine::The<Chronometer::TimeModule>().TotalTime();
  if (now - lastCheckTime < buffer.checkTimer) return;
  lastCheckTime = now;
  if (routs.size() <= size_t(buffer.maxContainerCount)) return;
  std::vector<std::pair<int64_t, RoutKey>> left;
  for (const Entry& entry : routs) {
    const RoutContainer* container = entry.container.Get();
    if (!container || !container->IsDeactive() || !container->Data()->isUnloaded) continue;
    if (now - container->DeactiveTime() < buffer.maxLifeTime || (isNeeded && isNeeded(entry.container)))
      continue;
    left.emplace_back(container->DeactiveTime(), entry.key);
  }
  std::stable_sort(left.begin(), left.end(), [](auto& a, auto& b) { return a.first > b.first; });
  // With limits of 6 and 2, seven loaded screens may shrink to five, which is below the limit.
  left.resize(std::min(left.size(), size_t(buffer.releaseCount)));
  // Each erase moves the entries behind it, so the place is looked up afresh by key.
  for (auto& [time, key] : left) routs.erase(routs.begin() + (Find(key) - routs.data()));
}

}  // namespace Tovaru::Managers::Router
