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

void PoolManager::Pool::Clear() {
  for (auto& each : std::exchange(free, {})) {
    if (each) each->Destroy();
  }
}

std::shared_ptr<PoolManager::Pool>& PoolManager::PoolOf(Object& prototype) {
  std::shared_ptr<Pool>& pool = pools[&prototype];
  if (!pool || !pool->prototype) {  // a new one may lie where another has been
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

void PoolManager::WarmPool(Object& prototype, int32_t count) {
  Pool& pool = *PoolOf(prototype);
  for (auto made = pool.free.size() + pool.used; made < size_t(std::max(count, 0)); ++made) {
    pool.free.emplace_back(&Make(prototype));
  }
}

Object& PoolManager::SpawnObject(Object& prototype, Vec3 position, Vec3 rotation, Object* parent,
                                 bool isActivate) {
  const std::shared_ptr<Pool> pool = PoolOf(prototype);
  Ref<Object> instance;
  while (!instance && !pool->free.empty()) {
    instance = pool->free.front();
    pool->free.pop_front();
    if (!instance) {
      DebugUtils::Warning(kTag, Format("Somebody destroyed a free instance of \"{0}\"", prototype.Name()));
    }
  }
  if (!instance) instance = &Make(prototype);
  InUse& place = inUse[instance.Get()];
  if (place.pool) --place.pool->used;  // something that was destroyed in use lay here before
  place = {instance, pool};
  ++pool->used;

  instance->SetPosition(position);
  instance->SetRotation(rotation);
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
  DeactiveObject(*instance);
  instance->SetScale(1);
  auto known = inUse.find(instance.Get());
  if (known == inUse.end() || !(known->second.instance == instance)) {
    DebugUtils::Warning(kTag, "No pool contains the object: " + instance->Name());
    return false;
  }
  const std::shared_ptr<Pool> pool = known->second.pool;
  inUse.erase(known);
  --pool->used;
  pool->free.push_back(instance);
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
  pool->Clear();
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
  pools.clear();
}

size_t PoolManager::GetCountSize(const Object& prototype) const {
  auto pool = pools.find(&prototype);
  return pool == pools.end() ? 0 : pool->second->free.size() + pool->second->used;
}

size_t PoolManager::GetAllCountSize() const {
  size_t all = 0;
  for (auto& [prototype, pool] : pools) all += pool->free.size() + pool->used;
  return all;
}

void PoolManager::PrintStatus() const {
  for (auto& [prototype, pool] : pools) {
    DebugUtils::Log(kTag, Format("{0}: {1} in use of {2}", pool->prototype ? pool->prototype->Name() : "gone",
                                 pool->used, pool->free.size() + pool->used));
  }
}

}  // namespace Tovaru::CustomPool
