#pragma once
#include <bit>

#include "engine/core/event.h"

// How a world keeps its data. Users need only entity.h, world.h, filter.h and system.h.
namespace engine::ecs {

class Entity;
class System;
class World;

namespace detail {

// Every type gets its number before the program starts. Nothing that can be seen depends on their order.
size_t NextTypeNumber();
size_t TypeCount();
template <class T>
inline const size_t kTypeNumber = NextTypeNumber();

template <class T>
concept HasReset = requires(T& component) { component.Reset(); };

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
  uint32_t First() const {
    uint32_t word = 0;
    while (words[word] == 0) ++word;
    return word * 64 + uint32_t(std::countr_zero(words[word]));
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
  virtual void* Find(uint32_t) const { return nullptr; }  // the component of a living entity
  virtual void Drop(uint32_t) {}

  bool isTag = false;
  uint32_t type = 0;
  std::vector<FilterState*> filters;  // those that include or exclude the type
};

void LogFailedReset();

// What a component does as it is added without a value, and as it is removed.
template <class T>
void Reset(T& component) {
  if constexpr (HasReset<T>) {
    try {
      component.Reset();
    } catch (...) {
      LogFailedReset();
    }
  }
}

// Components of one type, each at an address that never changes.
template <class T>
class Pool final : public PoolBase {
 public:
  T* Find(Key key) const {
    if (key.id >= entries.size()) return nullptr;
    const Entry& entry = entries[key.id];
    return entry.generation == key.generation ? entry.component : nullptr;
  }
  void* Find(uint32_t id) const override { return entries[id].component; }

  template <class... Value>
  void Make(Key key, Value&&... value) {
    if (free.empty()) AddPage();
    T* room = free.back();
    free.pop_back();
    T* made = new (room) T(std::forward<Value>(value)...);
    if constexpr (sizeof...(Value) == 0) Reset(*made);
    if (key.id >= entries.size()) entries.resize(std::max<size_t>(key.id + 1, entries.size() * 2));
    entries[key.id] = {made, key.generation};
  }

  void Drop(uint32_t id) override {
    T* component = std::exchange(entries[id], {}).component;  // gone already for whoever the hook calls
    if (!component) return;
    Reset(*component);
    component->~T();
    free.push_back(component);
  }

 private:
  struct Entry {
    T* component = nullptr;
    uint32_t generation = 0;
  };
  static constexpr size_t kPerPage = sizeof(T) <= 64 ? 128 : sizeof(T) <= 512 ? 32 : 8;
  struct Page {
    alignas(T) std::byte bytes[kPerPage * sizeof(T)];
  };
  void AddPage() {
    T* first = reinterpret_cast<T*>(pages.emplace_back(new Page)->bytes);
    for (size_t i = kPerPage; i-- > 0;) free.push_back(first + i);
  }

  std::vector<Entry> entries;  // by entity id
  std::vector<std::unique_ptr<Page>> pages;
  std::vector<T*> free;
};

template <class T>
  requires IsTag<T>
class Pool<T> final : public PoolBase {
 public:
  Pool() { isTag = true; }
};

// Given to whoever asks for a component of an entity that is gone.
template <class T>
class Spare {
 public:
  T& Renew() {
    T& fresh = value.emplace();
    Reset(fresh);
    return fresh;
  }

 private:
  std::optional<T> value;
};

class Store;

// The entities that match one set of conditions, in the order in which they began to.
class FilterState {
 public:
  using Pools = std::vector<PoolBase*>;
  FilterState(Store& store, const Pools& include, const Pools& exclude);

  bool Fits(const TypeSet& types) const {
    uint64_t wrong = 0;
    for (size_t i = 0; i < types.words.size(); ++i)
      wrong |= (types.words[i] ^ include.words[i]) & asked.words[i];
    return wrong == 0;
  }
  void Update(Key key, bool joins);  // at once, or when the last walk ends

  void Lock() { ++locks; }
  void Unlock() {
    if (locks == 1 && !changes.empty()) Settle();
    --locks;
  }
  void Tell(Key key, bool joined) const;
  void End();

  Store& store;
  TypeSet include, asked;  // asked are those included and those excluded
  Pools columns;           // those included that have data

  std::vector<Key> members;  // those that left are gaps of generation 0
  std::vector<void*> rows;   // each member's components of the columns; none once it ceases to match
  size_t count = 0;
  EventSource<Entity> added, removed;

 private:
  struct Place {
    uint32_t member = 0;  // its place among the members, from 1
    uint32_t change = 0;  // the last change that waits for it, from 1
  };
  struct Change {
    Key key;
    bool joins = false;
  };
  void Join(Key key);
  Key Leave(uint32_t id);
  void BlankRow(uint32_t member);
  void Settle();
  void CloseGaps();

  std::vector<Place> places;  // by entity id
  std::vector<Change> changes;
  int locks = 0;
};

void LogGone(const Store* store, Key key);

// All data of a world. What is left of it when the world ends stays readable, so that handles can ask.
//
// A change goes on in three steps, so that whoever is called finds everything in order: the filters follow,
// hooks of what went run, then listeners hear of it.
class Store {
 public:
  explicit Store(World& world);

  Key Create();
  void Destroy(Key key);
  bool IsAlive(Key key) const { return key.id < generations.size() && generations[key.id] == key.generation; }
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
  [[gnu::noinline]] void Add(Key key, Value&&... value) {
    Pool<T>& pool = NeedPool<T>();
    if constexpr (!IsTag<T>) pool.Make(key, std::forward<Value>(value)...);
    Added(pool, key);
  }
  void Remove(PoolBase& pool, Key key);

  std::shared_ptr<FilterState> NeedFilter(const FilterState::Pools& include,
                                          const FilterState::Pools& exclude);
  void TellLater(FilterState& filter, Key key, bool joined) { news.push_back({&filter, key, joined}); }

  World* world = nullptr;  // none once it has ended
  std::vector<uint32_t> generations;
  std::vector<TypeSet> types;
  size_t alive = 0;
  const System* running = nullptr;  // whose fault it is

 private:
  struct News {
    FilterState* filter = nullptr;
    Key key;
    bool joined = false;
  };
  void AddPool(size_t number, std::unique_ptr<PoolBase> pool);
  void Added(const PoolBase& pool, Key key);
  void UpdateFilters(const PoolBase& pool, Key key, bool added);
  void TellNews(size_t from);
  void DropAll(const TypeSet& had, uint32_t id);

  std::vector<PoolBase*> pools;                        // by number of the type in the program
  std::vector<std::unique_ptr<PoolBase>> poolsByType;  // by number of the type in this world
  std::vector<std::shared_ptr<FilterState>> filters;
  std::vector<uint32_t> freeIds;
  std::vector<News> news;
};

}  // namespace detail
}  // namespace engine::ecs
