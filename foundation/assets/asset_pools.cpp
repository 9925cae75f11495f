/*
 * Supplies what the pools do to scene objects as they are made, rented, returned and destroyed,
 * and how containers keep and drop whole pools. Each pool calls its hooks from the base class, and
 * ParticleEffectsPool wraps those of TemplatesPool. An expiring container counts its timers down
 * once a frame and disposes a pool whose time is up, unless a rent has removed its timer before.
 */
#include "foundation/assets/asset_pools.h"

#include "engine/core/clock.h"
#include "engine/core/loop.h"
#include "engine/core/random.h"
#include "engine/render/particles.h"
#include "foundation/assets/skeleton_points.h"

namespace Tovaru {

using engine::Object;
using engine::Ref;
using engine::The;

// ---- Of templates ----

engine::Task<Ref<Object>> TemplatesPool::Create() {
  const auto source = co_await The<engine::Assets<engine::Template>>().Load(AssetGuid());
  Object& made = engine::Instantiate(*source);
  // The template's own item is preferred; a second one is never added beside it.
  auto* item = made.Find<IPoolItem>();
  (item ? *item : made.Add<DefaultPoolItem>()).SetAssetGuid(AssetGuid());
  co_return &made;
}

void TemplatesPool::OnBeforeRent(const Ref<Object>& instance) {
  // A Ref reads as false once its object is destroyed, which can happen while the pool still lists
  // it.
  if (instance) instance->SetActive(true);
}

void TemplatesPool::OnBeforeReturn(const Ref<Object>& instance) {
  instance->SetActive(false);
  instance->SetParent(root.Get());
  if (auto* item = instance->Find<IPoolItem>()) item->ReturnsToPool();
}

void TemplatesPool::OnClear(const Ref<Object>& instance) {
  if (instance) instance->Destroy();
}

void ParticleEffectsPool::OnBeforeRent(const Ref<Object>& instance) {
  // The object is switched on first; emitters that play by then are left alone rather than
  // restarted.
  TemplatesPool::OnBeforeRent(instance);
  if (!instance) return;
  for (auto* emitter : instance->AllBelow<engine::ParticleEmitter>()) {
    if (!emitter->IsPlaying()) emitter->Play();
  }
}

void ParticleEffectsPool::OnBeforeReturn(const Ref<Object>& instance) {
  // Otherwise the effect would go on following its last renter's point when it is rented again.
  SkeletonUtils::RemovePointFollowers(*instance);
  for (auto* emitter : instance->AllBelow<engine::ParticleEmitter>(true)) {
    emitter->Stop();
    emitter->Clear();
  }
  TemplatesPool::OnBeforeReturn(instance);
}

// ---- Containers ----

void PoolContainer::AddPool(std::shared_ptr<IPool> pool) {
  const std::string assetGuid = pool->AssetGuid();
  pools[assetGuid] = std::move(pool);
}

void PoolContainer::AddPools(const std::vector<std::shared_ptr<IPool>>& added) {
  // Of two pools for the same asset, the later one stays.
  for (const auto& pool : added) AddPool(pool);
}

void PoolContainer::Clear() {
  // The map is emptied before the first Dispose(), so whatever that sets off finds no
  // half-disposed pools here.
  for (const auto& [assetGuid, pool] : std::exchange(pools, {})) pool->Dispose();
}

void ExpiringPoolContainer::MarkPoolsExpired(int32_t minDuration, int32_t maxDuration) {
  // Marking again overwrites timers that are still running, so their time starts anew.
  for (const auto& [assetGuid, pool] : pools)
    timers[assetGuid] = float(The<engine::Random>().Range(minDuration, maxDuration));
  if (ticking.IsActive() || timers.empty()) return;
  ticking =
      The<engine::Loop>().On(engine::Phase::Frame, [this] { Tick(The<engine::Clock>().UnscaledDelta()); });
}

void ExpiringPoolContainer::OnPoolRequested(const IPool& pool) {
  // A rent takes the pool off the clock altogether; it stays until it is marked again.
  timers.erase(pool.AssetGuid());
  if (timers.empty()) ticking.End();
}

void ExpiringPoolContainer::Tick(float seconds) {
  // Collected first, since RemovePool() erases from the map that this loop walks.
  std::vector<std::string> expired;
  for (auto& [assetGuid, left] : timers) {
    if ((left -= seconds) <= 0) expired.push_back(assetGuid);
  }
  for (const std::string& assetGuid : expired) RemovePool(assetGuid);
}

void ExpiringPoolContainer::RemovePool(const std::string& assetGuid) {
  timers.erase(assetGuid);
  if (timers.empty()) ticking.End();
  // An unknown asset gives an empty node, and nothing happens.
  if (const auto removed = pools.extract(assetGuid)) removed.mapped()->Dispose();
}

}  // namespace Tovaru
