#pragma once
#include <bit>

#include "engine/core/event.h"

// How a world keeps its data. Users need only entity.h, world.h, filter.h and system.h.
namespace engine::ecs {

class Entity;
class World;

namespace detail {

// Every type gets its number before the program starts. Nothing that can be seen depends on their order.
size_t NextTypeNumber();
size_t TypeCount();
template <class T>
inline const size_t kTypeNumber = NextTypeNumber();

template <class T>
concept HasReset = requires(T& component) {
  component.Reset();
};

// Has no data: only its presence counts.
template <class T>
concept IsTag = std::is_empty_v<T> && !HasReset<T>;

struct Key {
  uint32_t id = 0;
  uint32_t generation = 0;  // 0 is nobody's
  friend bool operator==(const Key&, const Key&) = default;
};

// Which component types an entity carries; types are numbered by their first use in the world.
constexpr size_t kMaxTypes = 512;
struct TypeSet {
  template <class Action>
  void ForEach(Action action) const {
    for (uint32_t word = 0; word < words.size(); ++word) {
      for (uint64_t left = words[word]; left != 0; left &= left - 1) {
        action(word * 64 + uint32_t(std::countr_zero(left)));
      }
    }
  }
  friend bool operator==(const TypeSet&, const TypeSet&) = default;

  bool Has(uint32_t type) const { return words[type / 64] >> (type % 64) & 1; }
  void Set(uint32_t type) { words[type / 64] |= uint64_t(1) << (type % 64); }
  void Clear(uint32_t type) { words[type / 64] &= ~(uint64_t(1) << (type % 64)); }
  std::array<uint64_t, kMaxTypes / 64> words{};
};

class FilterState;

class PoolBase {
 public:
  virtual ~PoolBase() = default;
  virtual void Drop(uint32_t) {}

  uint32_t type = 0;
  std::vector<FilterState*> filters;  // those that include or exclude the type
};

void LogFailedReset();

// Components of one type, each at an address that never changes.
template <class T>
class Pool final : public PoolBase {
 public:
  T* Find(Key key) const {
    if (key.id >= entries.size()) return nullptr;
    Entry entry = entries[key.id];
    return entry.generation == key.generation ? At(entry.slot) : nullptr;
  }

  template <class... Value>
  void Make(Key key, Value&&... value) {
    uint32_t slot = TakeSlot();
    T* made = new (At(slot)) T(std::forward<Value>(value)...);
    if constexpr (sizeof...(Value) == 0) Reset(*made);
    if (key.id >= entries.size()) entries.resize(std::max<size_t>(key.id + 1, entries.size() * 2));
    entries[key.id] = {key.generation, slot};
  }

  void Drop(uint32_t id) override {
    uint32_t slot = std::exchange(entries[id], {}).slot;  // gone already for whoever the hook calls
    Reset(*At(slot));
    At(slot)->~T();
    free.push_back(slot);
  }

 private:
  struct Entry {
    uint32_t generation = 0;
    uint32_t slot = 0;
  };
  static constexpr uint32_t kPerPage = sizeof(T) <= 64 ? 128 : sizeof(T) <= 512 ? 32 : 8;
  struct Page {
    alignas(T) std::byte bytes[kPerPage * sizeof(T)];
  };

  T* At(uint32_t slot) const { return reinterpret_cast<T*>(pages[slot / kPerPage]->bytes) + slot % kPerPage; }
  uint32_t TakeSlot() {
    if (!free.empty()) {
      uint32_t slot = free.back();
      free.pop_back();
      return slot;
    }
    if (used == pages.size() * kPerPage) pages.push_back(std::unique_ptr<Page>(new Page));
    return used++;
  }
  static void Reset(T& component) {
    if constexpr (HasReset<T>) {
      try {
        component.Reset();
      } catch (...) {
        LogFailedReset();
      }
    }
  }

  std::vector<Entry> entries;  // by entity id
  std::vector<std::unique_ptr<Page>> pages;
  std::vector<uint32_t> free;
  uint32_t used = 0;
};

template <class T>
requires IsTag<T>
class Pool<T> final : public PoolBase {
};

class Store;

// The entities that match one set of conditions, in the order in which they began to.
class FilterState {
 public:
  FilterState(Store& store, const TypeSet& include, const TypeSet& exclude);

  // Whether the types fit, whatever they say about the one type that is left out.
  bool FitsBut(uint32_t type, const TypeSet& types) const;
  bool Fits(const TypeSet& types) const;
  void Update(uint32_t id);  // the entity joins or leaves, now or when the last walk ends

  void Lock() { ++locks; }
  void Unlock() {
    if (locks == 1 && !changes.empty()) Settle();
    --locks;
  }
  void End();

  Store& store;
  const TypeSet include, exclude;
  uint32_t firstIncluded = 0;
  std::vector<Key> members;  // those that left are gaps of generation 0
  size_t count = 0;
  EventSource<Entity> added, removed;

 private:
  struct Condition {
    size_t word = 0;
    uint64_t asked = 0, wanted = 0;
  };
  struct Place {
    uint32_t member = 0;  // its place among the members, from 1
    uint32_t change = 0;  // the last change that waits for it, from 1
  };
  struct Change {
    Key key;
    bool joins = false;
  };
  void Join(Key key);
  void Leave(uint32_t id);
  void Settle();
  void CloseGaps();
  void Tell(const EventSource<Entity>& event, Key key);

  std::vector<Condition> conditions;
  std::vector<Place> places;  // by entity id
  std::vector<Change> changes;
  int locks = 0;
};

// All data of a world. What is left of it when the world ends stays readable, so that handles can ask.
class Store {
 public:
  explicit Store(World& world);

  Key Create();
  void Destroy(Key key);
  bool IsAlive(Key key) const { return key.id < generations.size() && generations[key.id] == key.generation; }
  void CheckAlive(Key key) const;
  void End();

  template <class T>
  Pool<T>* FindPool() const {
    return static_cast<Pool<T>*>(pools[kTypeNumber<T>]);
  }
  template <class T>
  Pool<T>& NeedPool() {
    if (!pools[kTypeNumber<T>]) AddPool(kTypeNumber<T>, std::make_unique<Pool<T>>());
    return *FindPool<T>();
  }
  template <class T, class... Value>
  void Add(Key key, Value&&... value) {
    CheckAlive(key);
    Pool<T>& pool = NeedPool<T>();
    if constexpr (!IsTag<T>) pool.Make(key, std::forward<Value>(value)...);
    types[key.id].Set(pool.type);
    Changed(pool, key.id);
  }
  void Remove(PoolBase& pool, uint32_t id) {
    types[id].Clear(pool.type);
    pool.Drop(id);
    Changed(pool, id);
  }

  std::shared_ptr<FilterState> NeedFilter(const TypeSet& include, const TypeSet& exclude);

  World* world = nullptr;  // none once it has ended
  std::vector<uint32_t> generations;
  std::vector<TypeSet> types;
  size_t alive = 0;

 private:
  void AddPool(size_t number, std::unique_ptr<PoolBase> pool);
  void Changed(const PoolBase& pool, uint32_t id);
  void DropAll(const TypeSet& types, uint32_t id);
  void ChangeEnded();

  std::vector<PoolBase*> pools;                        // by number of the type in the program
  std::vector<std::unique_ptr<PoolBase>> poolsByType;  // by number of the type in this world
  std::vector<std::shared_ptr<FilterState>> filters;
  std::vector<uint32_t> freeIds;
  std::vector<uint32_t> retiredIds;  // free once every filter knows that their entities are gone
  int changing = 0;
};

}  // namespace detail
}  // namespace engine::ecs
