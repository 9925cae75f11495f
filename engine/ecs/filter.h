#pragma once
#include "engine/ecs/world.h"

namespace engine::ecs {

template <class... T>
struct Exclude {};

namespace detail {

template <class T, class First, class... Rest>
constexpr size_t ColumnOf() {
  if constexpr (std::is_same_v<T, First>) {
    return 0;
  } else {
    return !IsTag<First> + ColumnOf<T, Rest...>();
  }
}

// What a walk hands out: an entity that already knows where the components of its filter are. It belongs to
// the walk and cannot be copied, only turned into a plain Entity, which can be kept.
template <class... With>
class Match : public Entity {
 public:
  Match(Store& store, Key key, void* const* row) : Entity(store, key), row(row) {}
  Match(const Match&) = delete;
  Match& operator=(const Match&) = delete;

  template <class T>
  T* TryGet() const {
    T* known = Known<T>();
    return known ? known : Entity::TryGet<T>();
  }
  template <class T>
  T& Get() const {
    if constexpr (kKnown<T>) {
      T* known = Known<T>();
      return known ? *known : AddAndGet<T>(store, key);
    } else {
      return Entity::Get<T>();
    }
  }

 private:
  template <class T>
  static constexpr bool kKnown = (std::is_same_v<T, With> || ...) && !IsTag<T>;
  template <class T>
  T* Known() const {
    if constexpr (kKnown<T>) return static_cast<T*>(row[ColumnOf<T, With...>()]);
    return nullptr;
  }
  void* const* row;
};

// Keeps the filter as it is until the walk is over, however it ends.
template <int Step, class... With>
class Walk {
 public:
  static constexpr ptrdiff_t kColumns = (ptrdiff_t(!IsTag<With>) + ... + 0);

  explicit Walk(FilterState& state)
      : state(&state), at(state.members.data()), end(at + state.members.size()), row(state.rows.data()) {
    if constexpr (Step < 0) {
      std::swap(at, end);
      row += state.rows.size();
    }
    state.Lock();
    SkipGaps();
  }
  Walk(const Walk&) = delete;
  ~Walk() { state->Unlock(); }

  auto operator*() const {
    if constexpr (sizeof...(With) == 0) {
      return Entity(state->store, Member());
    } else {
      return Match<With...>(state->store, Member(), Step > 0 ? row : row - kColumns);
    }
  }
  Walk& operator++() {
    Next();
    SkipGaps();
    return *this;
  }
  friend bool operator==(const Walk& walk, std::default_sentinel_t) { return walk.at == walk.end; }

 private:
  const Key& Member() const { return Step > 0 ? *at : at[-1]; }
  void Next() {
    at += Step;
    row += Step * kColumns;
  }
  void SkipGaps() {
    while (at != end && Member().generation == 0) Next();
  }

  FilterState* state;
  const Key* at;
  const Key* end;
  void* const* row;
};

template <int Step, class... With>
struct Range {
  Walk<Step, With...> begin() const { return Walk<Step, With...>(state); }
  std::default_sentinel_t end() const { return {}; }
  FilterState& state;
};

}  // namespace detail

// What all filters can do.
class AnyFilter {
 public:
  size_t Count() const { return State().count; }
  bool IsEmpty() const { return Count() == 0; }
  Entity First() const;  // nobody when empty
  Entity Last() const;
  std::vector<Entity> ToVector() const;

  // Raised inside the change that begins or ends the match, or when the last walk of this filter ends. All
  // filters have followed by then, and by the end of a match the component, or the entity, is gone.
  const Event<Entity>& OnAdded() const { return State().added; }
  const Event<Entity>& OnRemoved() const { return State().removed; }

  auto begin() const { return detail::Walk<1>(State()); }
  std::default_sentinel_t end() const { return {}; }
  auto Backwards() const { return detail::Range<-1>{State()}; }

 protected:
  template <class... With, class... Without>
  void Find(World& world, Exclude<Without...>) {
    detail::Store& store = *world.store;
    state = store.NeedFilter({&store.NeedPool<With>()...}, {&store.NeedPool<Without>()...});
  }
  detail::FilterState& State() const {
    if (!state) Unwired();
    return *state;
  }

 private:
  [[noreturn]] static void Unwired();
  std::shared_ptr<detail::FilterState> state;
};

// The entities that carry all the given components and none of the excluded ones, in the order in which they
// began to match. As a field of a system it finds its world by itself; elsewhere it is given one.
//
//   Filter<Health, UnitTag> units{Exclude<DeadTag>()};
//   for (auto unit : units) if (unit.Get<Health>().current <= 0) unit.Add<DeadTag>();
//
// `auto` makes reading the filter's own components as fast as an array of pointers. What you keep or capture
// beyond the walk has to be an `Entity`; that works in the walk as well.
//
// While it is walked, what begins or ceases to match waits until the outermost walk ends; components and all
// other filters change at once. So an entity met in a walk may have lost a component, or its life, by then.
// Never wait (co_await) inside a walk.
template <class... With>
class Filter : public AnyFilter {
  static_assert(sizeof...(With) > 0, "A filter asks for at least one component");

 public:
  Filter() : Filter(Exclude<>()) {}
  template <class... Without>
  explicit Filter(Exclude<Without...> without) {
    detail::Fields::Report([this, without](World& world, const detail::Services&) {
      this->template Find<With...>(world, without);
    });
  }
  template <class... Without>
  explicit Filter(World& world, Exclude<Without...> without = Exclude<>()) {
    this->template Find<With...>(world, without);
  }

  auto begin() const { return detail::Walk<1, With...>(State()); }
  auto Backwards() const { return detail::Range<-1, With...>{State()}; }
};

}  // namespace engine::ecs
