#pragma once
#include "engine/ecs/store.h"

namespace engine::ecs {

// One thing of a world, named by a small value that is free to copy and to keep.
//
//   Entity unit = world.Create().Add<UnitTag>().Replace(Health{50, 50});
//   unit.Get<Armour>().value += 2;                                  // adds it when absent
//   if (const Health* health = target.TryGet<Health>()) ...         // never adds, and accepts any handle
//
// Components are plain structs; an empty one is a tag. They stay at their address until they are removed,
// whatever else happens in the world. One with a `void Reset()` has it called when it is added without a
// value and when it is removed, never when it is copied or replaced.
//
// An entity may be gone by the time you come back to it, also in the middle of a walk: then IsAlive is false,
// Has and TryGet find nothing, Remove and Destroy do nothing, and Get, Add and Replace throw.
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
    if (T* found = TryGet<T>()) [[likely]]
      return *found;
    Living().template Add<T>(key);
    if (T* made = TryGet<T>()) return *made;
    throw std::logic_error("A listener removed the component while Get added it");
  }

  // Adds it as it starts out; one that is there stays as it is.
  template <class T>
  Entity Add() const {
    if (!Has<T>()) Living().template Add<T>(key);
    return *this;
  }

  // Gives the whole value, whether there was one or not.
  template <class T>
  Entity Replace(T value) const {
    static_assert(!detail::IsTag<T>, "A tag has no data: use Add");
    if (T* found = TryGet<T>()) {
      *found = std::move(value);
    } else {
      Living().template Add<T>(key, std::move(value));
    }
    return *this;
  }

  template <class T>
  Entity Remove() const {
    if (Has<T>()) store->Remove(*store->FindPool<T>(), key.id);
    return *this;
  }

  void Destroy() const {
    if (IsAlive()) store->Destroy(key);
  }

  friend bool operator==(const Entity&, const Entity&) = default;

 private:
  detail::Store& Living() const {
    if (!store) throw std::logic_error("A component was added to the null entity");
    return *store;
  }

  detail::Store* store = nullptr;
  detail::Key key;
};

}  // namespace engine::ecs

template <>
struct std::hash<engine::ecs::Entity> {
  size_t operator()(const engine::ecs::Entity& entity) const {
    return std::hash<uint64_t>()(uint64_t(entity.Generation()) << 32 | entity.Id());
  }
};
