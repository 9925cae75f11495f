#pragma once
#include "engine/scene/templates.h"

// Objects that come and go all the time are made once and used again.

namespace Tovaru::CustomPool {

// Instances of many prototypes, for everything that flies about in a battle:
//
//   Object& spark = pools->SpawnObject(prototype, position, {}, container, true);
//   ...
//   pools->ReleaseObject(&spark);
//
// Free instances are switched off and wait below an object that outlives scenes. They are handed out in
// turn, in the order of their making, so that one that was just released rests.
class PoolManager {
 public:
  using IsOffered = void;

  PoolManager();
  engine::Object* Root() const { return root.Get(); }

  // Makes instances in advance, until there are so many.
  void WarmPool(engine::Object& prototype, int32_t count);
  // Place and rotation are those of the world.
  engine::Object& SpawnObject(engine::Object& prototype, engine::Vec3 position, engine::Vec3 rotation,
                              engine::Object* parent, bool isActivate);
  engine::Object& SpawnObject(engine::Object& prototype, bool isActivate) {
    return SpawnObject(prototype, {}, {}, nullptr, isActivate);
  }
  // False for what did not come from here, which is switched off all the same, and for what has been
  // destroyed.
  bool ReleaseObject(engine::Ref<engine::Object> instance);
  void DeactiveObject(engine::Object& instance);  // out of sight, but still in use

  // Destroys all instances of a prototype, those in use too. An instance also stands for its prototype.
  void ClearObjects(const engine::Object* object);
  void ClearAllObjectsFromPool();

  size_t GetCountSize(const engine::Object& prototype) const;
  size_t GetAllCountSize() const;
  void PrintStatus() const;

 private:
  struct Pool {
    struct Slot {
      engine::Ref<engine::Object> instance;
      bool isUsed = false;
    };
    ~Pool() { DestroyFree(); }
    void DestroyFree();
    std::optional<size_t> NextFree();
    engine::Ref<engine::Object> prototype;
    std::vector<Slot> slots;
    size_t last = 0;  // where the search ended
    size_t used = 0;
  };
  struct InUse {
    engine::Ref<engine::Object> instance;
    std::shared_ptr<Pool> pool;
    size_t slot = 0;
    void Free() const;
  };
  std::shared_ptr<Pool>& PoolOf(engine::Object& prototype);
  engine::Object& Make(engine::Object& prototype) const;
  std::shared_ptr<Pool> Find(const engine::Object* object) const;

  engine::Instance root;
  std::unordered_map<const engine::Object*, std::shared_ptr<Pool>> pools;
  std::unordered_map<const engine::Object*, InUse> inUse;
};

}  // namespace Tovaru::CustomPool

namespace Tovaru::Utils {

// A simple pool of copies of one component with its object, for views that show a list:
//
//   ComponentBehaviourPool<Badge> badges(*prototype, 4, &row);
//   Badge& badge = badges.TakeItem(&row);
//   badges.PutItem(&badge);
//
// The prototype itself is not used. Free items are switched off, below `root` or an object of the pool's own.
template <class T>
class ComponentBehaviourPool {
 public:
  ComponentBehaviourPool(T& pattern, int32_t count, engine::Object* wantedRoot = nullptr) {
    if (!wantedRoot) ownRoot = engine::Instance(engine::CreateObject("~pool"));
    root = wantedRoot ? wantedRoot : ownRoot.Get();

    engine::Object& original = pattern.GetObject();
    const bool wasOn = original.IsSwitchedOn();
    original.SetActive(false);  // so that no copy does anything before it is taken
    prototype = engine::Instance(engine::Copy(original, root.Get()));
    original.SetActive(wasOn);
    for (; count > 0; --count) free.emplace_back(&Make());
  }
  ComponentBehaviourPool(ComponentBehaviourPool&&) = default;
  ~ComponentBehaviourPool() {
    for (auto& item : free) {
      if (item) item->GetObject().Destroy();
    }
  }

  // Switched on, and moved to the parent if there is one.
  T& TakeItem(engine::Object* parent = nullptr) {
    engine::Ref<T> item;
    while (!item && !free.empty()) {
      item = free.back();
      free.pop_back();
    }
    T& taken = item ? *item : Make();
    if (parent) taken.GetObject().SetParent(parent, true);
    taken.GetObject().SetActive(true);
    return taken;
  }
  void PutItem(engine::Ref<T> item) {
    if (!item) return;
    item->GetObject().SetActive(false);
    item->GetObject().SetParent(root.Get());
    free.push_back(item);
  }

 private:
  T& Make() { return engine::Copy(*prototype.Get(), root.Get()).template Get<T>(); }

  engine::Ref<engine::Object> root;
  engine::Instance ownRoot, prototype;
  std::vector<engine::Ref<T>> free;
};

// The same for plain things, which have ApplyPrototype(const T&) and Disable().
template <class T>
class ItemPool {
 public:
  ItemPool(T prototype, size_t count) : prototype(std::move(prototype)) {
    while (free.size() < count) free.push_back(Make());
  }
  std::unique_ptr<T> TakeItem() {
    if (free.empty()) return Make();
    std::unique_ptr<T> item = std::move(free.back());
    free.pop_back();
    return item;
  }
  void PutItem(std::unique_ptr<T> item) {
    if (!item) return;
    item->Disable();
    free.push_back(std::move(item));
  }

 private:
  std::unique_ptr<T> Make() const {
    auto item = std::make_unique<T>();
    item->ApplyPrototype(prototype);
    return item;
  }
  T prototype;
  std::vector<std::unique_ptr<T>> free;
};

// A pool of components that want to be told when they come into use and when they leave it.
class IPoolActivityItem {
 public:
  virtual ~IPoolActivityItem() = default;
  virtual void Activate() = 0;
  virtual void Deactivate() = 0;
};

template <class T>
class ComponentActivityPool : private ComponentBehaviourPool<T> {
 public:
  using ComponentBehaviourPool<T>::ComponentBehaviourPool;

  T& TakeItem(engine::Object* parent = nullptr) {
    T& item = ComponentBehaviourPool<T>::TakeItem(parent);
    item.Activate();
    return item;
  }
  void PutItem(engine::Ref<T> item) {
    ComponentBehaviourPool<T>::PutItem(item);
    if (item) item->Deactivate();
  }
};

}  // namespace Tovaru::Utils
