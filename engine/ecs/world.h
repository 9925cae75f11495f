#pragma once
#include "engine/ecs/entity.h"
#include "engine/ecs/fields.h"

namespace engine::ecs {

// Holds entities and all that belongs to them. When it ends, handles that are still about read as not alive.
class World {
 public:
  World();
  ~World();
  World(const World&) = delete;
  World& operator=(const World&) = delete;

  Entity Create() { return {*store, store->Create()}; }
  size_t Count() const { return store->alive; }

  // What systems and tasks of this world share: one T, made on first use. Its filters know their world.
  //   struct Castles { Filter<CastleTag> all; };
  //   world.Shared<Castles>().all.First();
  template <class T>
  T& Shared() {
    size_t number = detail::kTypeNumber<T>;
    if (!shared[number]) {
      auto made = detail::Fields::FillAtOnce(*this, [&] {
        if constexpr (std::is_constructible_v<T, World&> && !std::is_aggregate_v<T>) {
          return std::make_shared<T>(*this);
        } else {
          return std::make_shared<T>();
        }
      });
      shared[number] = made.get();
      sharedInOrder.push_back(std::move(made));
    }
    return *static_cast<T*>(shared[number]);
  }

 private:
  friend class AnyFilter;
  friend class SystemGroup;
  std::shared_ptr<detail::Store> store;
  std::vector<void*> shared;  // by the number of the type
  std::vector<std::shared_ptr<void>> sharedInOrder;
};

}  // namespace engine::ecs
