/*
 * Hands out copies of prototypes and takes them back by way of two maps: pools finds the slots by
 * the prototype's address, inUse finds the pool and slot of a spawned instance by its own. Slots
 * are only appended or dropped all together, so a stored index stays right. An address can be used
 * again once its object is gone, so the Ref kept beside it tells whether it is still the same
 * object.
 */
#include "foundation/base/pools.h"

#include "engine/core/format.h"
#include "foundation/base/logger.h"

using engine::Format;
using engine::Object;
using engine::Ref;
using engine::Vec3;

namespace Tovaru::CustomPool {

constexpr const char* kTag = "PoolManager";

PoolManager::PoolManager() : root(engine::CreateObject("~pool")) { root.Get()->KeepAcrossScenes(); }

void PoolManager::Pool::DestroyFree() {
  // The slots are taken out before anything is destroyed, so the pool is already empty by then.
  // Instances in use are skipped and left to whoever holds their inUse entries.
  for (const Slot& slot : std::exchange(slots, {})) {
    if (slot.instance && !slot.isUsed) slot.instance->Destroy();
  }
}

std::optional<size_t> PoolManager::Pool::NextFree() {
  // The loop below ends only because a free slot exists, so used must equal the number of slots
  // marked isUsed.
  if (used == slots.size()) return std::nullopt;
  do {
    // Steps on before looking: with last at 0 and three free slots the turn is 1, 2, 0.
    last = (last + 1) % slots.size();
  } while (slots[last].isUsed);
  return last;
}

void PoolManager::InUse::Free() const {
  pool->slots[slot].isUsed = false;
  --pool->used;
}

std::shared_ptr<PoolManager::Pool>& PoolManager::PoolOf(Object& prototype) {
  std::shared_ptr<Pool>& pool = pools[&prototype];
  if (!pool || !pool->prototype) {  // a new one may lie where another has been
    // The old pool lives on through the inUse entries that share it and destroys its free
    // instances when the last of them goes.
    pool = std::make_shared<Pool>();
    pool->prototype = &prototype;
  }
  return pool;
}

Object& PoolManager::Make(Object& prototype) const {
  Object& made = engine::Copy(prototype, root.Get());
  made.SetActive(false);
  return made;
}

// Slots in use count too: with three slots, two of them in use, a count of 3 makes nothing. A
// negative count is taken as 0, as it would turn into a huge size_t.
void PoolManager::WarmPool(Object& prototype, int32_t count) {
  Pool& pool = *PoolOf(prototype);
  while (pool.slots.size() < size_t(std::max(count, 0))) pool.slots.push_back({&Make(prototype)});
}

Object& PoolManager::SpawnObject(Object& prototype, Vec3 position, Vec3 rotation, Object* parent,
                                 bool isActivate) {
  const std::shared_ptr<Pool> pool = PoolOf(prototype);
  const std::optional<size_t> free = pool->NextFree();
  // Without a free slot this is the index of the one appended next.
  const size_t slot = free.value_or(pool->slots.size());
  if (!free) pool->slots.emplace_back();
  pool->slots[slot].isUsed = true;
  ++pool->used;
  Ref<Object> instance = pool->slots[slot].instance;
  if (!instance) {
    // A slot just appended is empty by nature; only a reused one has lost its instance.
    if (free)
      DebugUtils::Warning(kTag, "из пула был уничтожен объект, созданный от " + prototype.Name() + "!!!");
    instance = &Make(prototype);
    pool->slots[slot].instance = instance;
  }
  InUse& place = inUse[instance.Get()];
  // Without this the slot of the vanished object would stay marked as used for good.
  if (place.pool) place.Free();  // something that was destroyed in use lay here before
  place = {instance, pool, slot};

  instance->SetPosition(position);
  instance->SetRotation(rotation);
  // The parent comes after the place and keeps it, so position stays that of the world. Switching
  // on comes last, when the object is where it belongs.
  if (parent) instance->SetParent(parent, true);
  instance->SetActive(isActivate);
  return *instance;
}

void PoolManager::DeactiveObject(Object& instance) {
  instance.SetActive(false);
  instance.SetParent(root.Get());
  instance.SetPosition({});
  instance.SetRotation(Vec3());
}

bool PoolManager::ReleaseObject(Ref<Object> instance) {
  if (!instance) {
    DebugUtils::Warning(kTag, "An object was released that has been destroyed already");
    return false;
  }
  // Done before the lookup, so an object unknown here is switched off and moved below root as
  // well.
  DeactiveObject(*instance);
  instance->SetScale(1);
  auto known = inUse.find(instance.Get());
  if (known == inUse.end() || !(known->second.instance == instance)) {
    DebugUtils::Warning(kTag, "No pool contains the object: " + instance->Name());
    return false;
  }
  // Free needs the entry, so it comes before erase. Erasing may drop the last hold on a replaced
  // pool, which then destroys this instance too.
  known->second.Free();
  inUse.erase(known);
  return true;
}

std::shared_ptr<PoolManager::Pool> PoolManager::Find(const Object* object) const {
  if (auto instance = inUse.find(object); instance != inUse.end()) return instance->second.pool;
  auto pool = pools.find(object);
  return pool == pools.end() ? nullptr : pool->second;
}

void PoolManager::ClearObjects(const Object* object) {
  const std::shared_ptr<Pool> pool = Find(object);
  if (!pool) return;
  pool->DestroyFree();
  // The used slots went with the rest; their instances are still listed in inUse and are destroyed
  // there. The emptied pool itself stays in the map.
  pool->used = 0;
  std::erase_if(inUse, [&](auto& each) {
    if (each.second.pool != pool) return false;
    if (each.second.instance) each.second.instance->Destroy();
    return true;
  });
}

void PoolManager::ClearAllObjectsFromPool() {
  for (auto& [object, used] : std::exchange(inUse, {})) {
    if (used.instance) used.instance->Destroy();
  }
  // Dropping the pools destroys the free instances through ~Pool.
  pools.clear();
}

size_t PoolManager::GetCountSize(const Object& prototype) const {
  auto pool = pools.find(&prototype);
  // Counts slots, free or in use, including one whose instance was destroyed elsewhere and not yet
  // replaced.
  return pool == pools.end() ? 0 : pool->second->slots.size();
}

size_t PoolManager::GetAllCountSize() const {
  size_t all = 0;
  for (auto& [prototype, pool] : pools) all += pool->slots.size();
  return all;
}

void PoolManager::PrintStatus() const {
  for (auto& [prototype, pool] : pools) {
    DebugUtils::Log(kTag,
                    Format("{0}: In Use {1}, Total {2}", pool->prototype ? pool->prototype->Name() : "gone",
                           pool->used, pool->slots.size()));
  }
}

}  // namespace Tovaru::CustomPool
