#pragma once
#include <deque>

#include "engine/audio/clip.h"
#include "engine/core/log.h"
#include "engine/scene/templates.h"
#include "engine/skeletal/skeleton_data.h"

// Pools of what is made from assets, one for each asset. Who rents need not know whether it is loaded yet:
//
//   PoolContainer sounds([](auto& name) { return std::make_shared<AudioAssetPool>(name, true); });
//   Asset<Clip> clip = co_await sounds.RentAsync<Asset<Clip>>("coin");
//   sounds.Return("coin", clip);
//
namespace Tovaru {

class IPool {
 public:
  virtual ~IPool() = default;
  virtual const std::string& AssetGuid() const = 0;
  // Makes instances until so many are idle, at most `threshold` at a time.
  virtual engine::Task<> PreloadAsync(int32_t preloadCount, int32_t threshold) = 0;
  virtual void Clear(bool callOnBeforeRent) = 0;  // releases all that it has made, rented or not
  virtual void Dispose() = 0;                     // the same, for good
};

// A flyweight pool gives the same instance to all who rent; another one gives out the idle ones, the oldest
// first. Neither looks at where a returned instance came from, or whether it was returned before. T reads as
// false when it is none. Pools are held by shared_ptr, so that a load can outlast its container.
template <class T>
class AssetReferencePool : public IPool, public std::enable_shared_from_this<AssetReferencePool<T>> {
 public:
  AssetReferencePool(std::string asset, bool useFlyweight, int32_t maxPoolCount)
      : asset(std::move(asset)), useFlyweight(useFlyweight), maxPoolCount(maxPoolCount) {}

  const std::string& AssetGuid() const override { return asset; }
  int32_t Count() const { return int32_t(useFlyweight ? instances.size() : idle.size()); }

  // None from a pool that may hold nothing. When it fails the pool is as it was.
  engine::Task<T> RentAsync() {
    const auto self = this->shared_from_this();
    if (isDisposed) throw std::logic_error("ObjectPool was already disposed.");
    T instance;
    if (Count() > 0) {
      instance = useFlyweight ? instances[0] : TakeIdle();
    } else if (maxPoolCount > 0) {
      instance = co_await CreateInstanceAsync();
    }
    if (instance) OnBeforeRent(instance);
    co_return instance;
  }

  void Return(T instance) {
    if (isDisposed) throw std::logic_error("ObjectPool was already disposed");
    if (Count() == maxPoolCount) throw std::logic_error("Reached Max PoolSize");
    if (!instance) throw std::invalid_argument("instance");
    OnBeforeReturn(instance);
    if (!useFlyweight) idle.push_back(std::move(instance));
  }

  engine::Task<> PreloadAsync(int32_t preloadCount, int32_t threshold) override {
    const auto self = this->shared_from_this();
    const int32_t target = useFlyweight ? 1 : preloadCount;
    while (!isDisposed && Count() < target) {
      std::vector<engine::Task<T>> batch(size_t(std::clamp(threshold, 1, target - Count())));
      for (auto& each : batch) each = CreateInstanceAsync();
      for (const auto& each : batch) Return(co_await each);
    }
  }

  void Clear(bool callOnBeforeRent) override {
    idle.clear();
    for (const T& instance : std::exchange(instances, {})) {
      if (callOnBeforeRent) OnBeforeRent(instance);
      OnClear(instance);
    }
  }
  void Dispose() override {
    isDisposed = true;
    Clear(false);
  }

 protected:
  virtual engine::Task<T> Create() = 0;
  virtual void OnBeforeRent(const T&) {}
  virtual void OnBeforeReturn(const T&) {}
  virtual void OnClear(const T&) {}

 private:
  T TakeIdle() {
    T oldest = std::move(idle.front());
    idle.pop_front();
    return oldest;
  }

  // Those who wait for a flyweight share its load.
  engine::Task<T> CreateInstanceAsync() {
    if (!useFlyweight) return CreateAndKeep();
    if (!sharedLoad.IsDone()) return sharedLoad;
    const engine::Task<T> load = CreateAndKeep();
    if (!load.IsDone()) sharedLoad = load;
    return load;
  }
  engine::Task<T> CreateAndKeep() {
    const auto self = this->shared_from_this();
    const auto forget = engine::Subscription::Do([this] { sharedLoad = {}; });
    T instance = co_await Create();
    if (isDisposed) {
      OnClear(instance);
      throw engine::Cancelled();
    }
    instances.push_back(instance);
    co_return instance;
  }

  std::string asset;
  bool useFlyweight;
  int32_t maxPoolCount;  // of idle ones
  std::vector<T> instances;
  std::deque<T> idle;
  engine::Task<T> sharedLoad;
  bool isDisposed = false;
};

// Of whatever The<Assets<Kind>>() loads.
template <class Kind>
class LoadedAssetPool final : public AssetReferencePool<engine::Asset<Kind>> {
 public:
  LoadedAssetPool(std::string asset, bool useFlyweight)
      : AssetReferencePool<engine::Asset<Kind>>(std::move(asset), useFlyweight, INT32_MAX) {}

 private:
  engine::Task<engine::Asset<Kind>> Create() override {
    return engine::The<engine::Assets<Kind>>().Load(this->AssetGuid());
  }
};
using AudioAssetPool = LoadedAssetPool<engine::audio::Clip>;
using SkeletonAssetPool = LoadedAssetPool<engine::skeletal::SkeletonData>;

// On every instance of a TemplatesPool: one of its own, or else a DefaultPoolItem.
class IPoolItem {
 public:
  virtual ~IPoolItem() = default;
  virtual const std::string& AssetGuid() const = 0;
  virtual void SetAssetGuid(std::string guid) = 0;
  virtual void ReturnsToPool() {}
};

class DefaultPoolItem : public engine::Component, public IPoolItem {
 public:
  const std::string& AssetGuid() const override { return assetGuid; }
  void SetAssetGuid(std::string guid) override { assetGuid = std::move(guid); }

 private:
  std::string assetGuid;
};

// Of instances of a template. Idle ones are switched off, below `root`.
class TemplatesPool : public AssetReferencePool<engine::Ref<engine::Object>> {
 public:
  TemplatesPool(std::string asset, engine::Ref<engine::Object> root, bool useFlyweight, int32_t maxPoolCount)
      : AssetReferencePool(std::move(asset), useFlyweight, maxPoolCount), root(std::move(root)) {}

 protected:
  void OnBeforeRent(const engine::Ref<engine::Object>& instance) override;
  void OnBeforeReturn(const engine::Ref<engine::Object>& instance) override;

 private:
  engine::Task<engine::Ref<engine::Object>> Create() override;
  void OnClear(const engine::Ref<engine::Object>& instance) override;
  engine::Ref<engine::Object> root;
};

// Its instances play while they are rented.
class ParticleEffectsPool final : public TemplatesPool {
 public:
  using TemplatesPool::TemplatesPool;

 private:
  void OnBeforeRent(const engine::Ref<engine::Object>& instance) override;
  void OnBeforeReturn(const engine::Ref<engine::Object>& instance) override;
};

// Pools by their asset. One that is missing is made when it is first rented from.
class PoolContainer {
 public:
  using PoolFactory = std::function<std::shared_ptr<IPool>(const std::string& assetGuid)>;
  explicit PoolContainer(PoolFactory factory = {}) : factory(std::move(factory)) {}
  explicit PoolContainer(const std::vector<std::shared_ptr<IPool>>& pools) { AddPools(pools); }
  PoolContainer(const PoolContainer&) = delete;
  virtual ~PoolContainer() { Clear(); }

  void AddPool(std::shared_ptr<IPool> pool);  // in place of one for the same asset
  void AddPools(const std::vector<std::shared_ptr<IPool>>& added);
  bool HasPool(const std::string& assetGuid) const { return pools.contains(assetGuid); }
  void Clear();  // disposes them all

  template <class T>
  AssetReferencePool<T>* TryGetPool(const std::string& assetGuid) const {
    const auto at = assetGuid.empty() ? pools.end() : pools.find(assetGuid);
    return at == pools.end() ? nullptr : dynamic_cast<AssetReferencePool<T>*>(at->second.get());
  }

  // None when no pool of such instances can be had.
  template <class T>
  engine::Task<T> RentAsync(const std::string& assetGuid) {
    AssetReferencePool<T>* pool = TryGetPool<T>(assetGuid);
    if (!pool) {
      const std::shared_ptr<IPool> made = factory ? factory(assetGuid) : nullptr;
      pool = dynamic_cast<AssetReferencePool<T>*>(made.get());
      if (!pool) return {};
      AddPool(made);
    }
    OnPoolRequested(*pool);
    return pool->RentAsync();
  }

  // What the pool refuses is logged.
  template <class T>
  void Return(const std::string& assetGuid, T instance) {
    try {
      if (AssetReferencePool<T>* pool = TryGetPool<T>(assetGuid)) pool->Return(std::move(instance));
    } catch (...) {
      engine::LogCaught("The pool of " + assetGuid + " did not take an instance back");
    }
  }

 protected:
  virtual void OnPoolRequested(const IPool&) {}
  std::map<std::string, std::shared_ptr<IPool>> pools;

 private:
  PoolFactory factory;
};

// Drops pools that nobody has rented from for a while.
class ExpiringPoolContainer final : public PoolContainer {
 public:
  using PoolContainer::PoolContainer;
  // Each pool that is there now gets a number of real seconds by chance, below the greater one.
  void MarkPoolsExpired(int32_t minDuration, int32_t maxDuration);
  void RemovePool(const std::string& assetGuid);

 private:
  void OnPoolRequested(const IPool& pool) override;
  void Tick(float seconds);

  std::map<std::string, float> timers;
  engine::Subscription ticking;
};

}  // namespace Tovaru
