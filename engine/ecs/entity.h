#pragma once
#include "engine/core/context.h"
#include "engine/ecs/store.h"

namespace engine::ecs {

// One thing of a world, named by a small value that is free to copy and to keep.
//
//   Entity unit = world.Create().Add<UnitTag>().Replace(Health{50, 50});
//   unit.Get<Armour>().value += 2;                                   // adds it when absent
//   if (const Health* health = target.TryGet<Health>()) ...          // never adds
//
// Components are plain structs; an empty one is a tag. They stay at their address until they are removed,
// whatever else happens in the world. One with a `void Reset()` has it called when it is added without a
// value and when it is removed, never when it is copied or replaced.
//
// An entity may be gone when you come back to it, also in the middle of a walk. IsAlive tells; Has and TryGet
// then find nothing, Remove and Destroy have nothing to do. Adding to it is a mistake: that is logged, and
// lost.
class Entity {
 public:
  Entity() = default;  // nobody, and never alive
  Entity(detail::Store& store, detail::Key key) : store(&store), key(key) {}

  bool IsAlive() const { return store && store->IsAlive(key); }
  uint32_t Id() const { return key.id; }
  uint32_t Generation() const { return key.generation; }
  World* GetWorld() const { return store ? store->world : nullptr; }  // none when it has ended

  template <class T>
  T* TryGet() const {
    static_assert(!detail::IsTag<T>, "A tag has no data: ask Has");
    if (!store) return nullptr;
    detail::Pool<T>* pool = store->FindPool<T>();
    return pool ? pool->Find(key) : nullptr;
  }

  template <class T>
  bool Has() const {
    if constexpr (detail::IsTag<T>) {
      if (!IsAlive()) return false;
      detail::PoolBase* pool = store->FindPool<T>();
      return pool && store->types[key.id].Has(pool->type);
    } else {
      return TryGet<T>() != nullptr;
    }
  }

  template <class T>
  T& Get() const {
    T* found = TryGet<T>();
    return found ? *found : AddAndGet<T>(store, key);
  }

  // Adds it as it starts out; one that is there stays as it is.
  template <class T>
  Entity Add() const {
    if (!Has<T>() && CanAdd()) store->Add<T>(key);
    return *this;
  }

  // Gives the whole value, whether there was one or not.
  template <class T>
  Entity Replace(T value) const {
    static_assert(!detail::IsTag<T>, "A tag has no data: use Add");
    if (T* found = TryGet<T>()) {
      *found = std::move(value);
    } else if (CanAdd()) {
      store->Add<T>(key, std::move(value));
    }
    return *this;
  }

  template <class T>
  Entity Remove() const {
    if (Has<T>()) store->Remove(*store->FindPool<T>(), key);
    return *this;
  }

  void Destroy() const {
    if (IsAlive()) store->Destroy(key);
  }

  friend bool operator==(const Entity&, const Entity&) = default;

 protected:
  // The rare half of Get. That it is cold and throws nothing lets loops that read keep their values in
  // registers.
  template <class T>
  [[gnu::cold, gnu::noinline]] static T& AddAndGet(detail::Store* store, detail::Key key) noexcept {
    Entity entity;
    entity.store = store;
    entity.key = key;
    T* made = entity.Add<T>().template TryGet<T>();
    return made ? *made : The<detail::Spare<T>>().Renew();
  }

  detail::Store* store = nullptr;
  detail::Key key;

 private:
  bool CanAdd() const {
    if (IsAlive()) [[likely]]
      return true;
    detail::LogGone(store, key);
    return false;
  }
};

}  // namespace engine::ecs

template <>
struct std::hash<engine::ecs::Entity> {
  size_t operator()(const engine::ecs::Entity& entity) const {
    return std::hash<uint64_t>()(uint64_t(entity.Generation()) << 32 | entity.Id());
  }
};
