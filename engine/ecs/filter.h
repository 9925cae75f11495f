#pragma once
#include "engine/ecs/world.h"

namespace engine::ecs {

template <class... T>
struct Exclude {};

// What all filters can do.
class AnyFilter {
 public:
  size_t Count() const { return State().count; }
  bool IsEmpty() const { return Count() == 0; }
  Entity First() const;  // nobody when empty
  Entity Last() const;
  std::vector<Entity> ToVector() const;

  // Raised inside the change that begins or ends the match, or when the last walk of this filter ends. By the
  // end of a match the component, or the entity, is gone already.
  const Event<Entity>& OnAdded() const { return State().added; }
  const Event<Entity>& OnRemoved() const { return State().removed; }

  struct End {};
  // Keeps the filter as it is until the walk is over, however it ends.
  template <int Step>
  class Walk {
   public:
    explicit Walk(detail::FilterState& state)
        : state(&state), at(state.members.data()), end(at + state.members.size()) {
      if (Step < 0) std::swap(at, end);
      state.Lock();
      SkipGaps();
    }
    Walk(const Walk&) = delete;
    ~Walk() { state->Unlock(); }
    Entity operator*() const { return {state->store, Key()}; }
    Walk& operator++() {
      at += Step;
      SkipGaps();
      return *this;
    }
    friend bool operator==(const Walk& walk, End) { return walk.at == walk.end; }

   private:
    const detail::Key& Key() const { return Step > 0 ? *at : at[-1]; }
    void SkipGaps() {
      while (at != end && Key().generation == 0) at += Step;
    }
    detail::FilterState* state;
    const detail::Key* at;
    const detail::Key* end;
  };
  Walk<1> begin() const { return Walk<1>(State()); }
  End end() const { return {}; }

  class BackwardsRange {
   public:
    explicit BackwardsRange(detail::FilterState& state) : state(state) {}
    Walk<-1> begin() const { return Walk<-1>(state); }
    End end() const { return {}; }

   private:
    detail::FilterState& state;
  };
  BackwardsRange Backwards() const { return BackwardsRange(State()); }

 protected:
  template <class... With, class... Without>
  void Find(World& world, Exclude<Without...>) {
    detail::TypeSet include, exclude;
    (include.Set(world.store->NeedPool<With>().type), ...);
    (exclude.Set(world.store->NeedPool<Without>().type), ...);
    state = world.store->NeedFilter(include, exclude);
  }

 private:
  detail::FilterState& State() const {
    if (!state) Unwired();
    return *state;
  }
  [[noreturn]] static void Unwired();
  std::shared_ptr<detail::FilterState> state;
};

// The entities that carry all the given components and none of the excluded ones, in the order in which they
// began to match. As a field of a system it finds its world by itself; elsewhere it is given one.
//
//   Filter<Health, UnitTag> units{Exclude<DeadTag>()};
//   for (Entity unit : units) if (unit.Get<Health>().current <= 0) unit.Add<DeadTag>();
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
    detail::Fields::Join([this, without](World& world, const detail::Services&) {
      this->template Find<With...>(world, without);
    });
  }
  template <class... Without>
  explicit Filter(World& world, Exclude<Without...> without = Exclude<>()) {
    this->template Find<With...>(world, without);
  }
};

}  // namespace engine::ecs
