/*
 * Holds values and collections that announce their changes. A write stores the new state first and
 * raises the event afterwards, so a handler that looks back at the source finds it already
 * changed. The values handed out are copies or were moved out of the store, so they stay intact
 * even if a handler changes the source again.
 */
#pragma once
#include "engine/core/event.h"

namespace engine {

// A value that tells when it changes. Others see Observable; its owner holds the Property.
template <class T>
class Observable {
 public:
  Observable() = default;
  explicit Observable(T value) : value(std::move(value)) {}

  const T& Get() const { return value; }
  operator const T&() const { return value; }

  // Calls the handler with the current value at once, then on every change.
  [[nodiscard]] Subscription Subscribe(std::function<void(const T&)> handler) const {
    // Registered before the first call, so the subscription already stands if the handler itself
    // changes the value.
    Subscription result = changed.Subscribe(handler);
    // A copy, because a handler that sets the value would otherwise see its own argument change.
    handler(T(value));
    return result;
  }
  // The same without the first call.
  [[nodiscard]] Subscription SubscribeToChanges(std::function<void(const T&)> handler) const {
    return changed.Subscribe(std::move(handler));
  }

 protected:
  T value{};
  EventSource<const T&> changed;
};

template <class T>
class Property : public Observable<T> {
 public:
  using Observable<T>::Observable;

  void Set(T next) {
    // Needs T to have ==. A NaN equals nothing, so setting a float to NaN again does notify.
    if (next == this->value) return;
    SetAndNotify(std::move(next));
  }
  void SetAndNotify(T next) {  // also when nothing changed
    this->value = std::move(next);
    this->changed.Raise(T(this->value));
  }
  Property& operator=(T next) {
    Set(std::move(next));
    return *this;
  }
};

enum class Change : int32_t { Insert, Remove, Replace, Reset };

// One change of a collection. `value` is what came (Insert, Replace) or went (Remove); Reset has neither.
template <class Key, class T>
struct CollectionChange {
  // Reset is the default, so the empty change `{}` that Clear and Reset raise needs no further
  // fields.
  Change kind = Change::Reset;
  Key key{};
  T value{};
  T previous{};  // Replace only
};

// A vector whose changes are raised one by one, with the index as key. Indices are not checked:
// Insert takes 0 up to Size(), while Set, RemoveAt and [] need one below Size(). References and
// iterators into Items() may be invalid after a change.
template <class T>
class ReactiveList {
 public:
  const std::vector<T>& Items() const { return items; }
  size_t Size() const { return items.size(); }
  bool IsEmpty() const { return items.empty(); }
  const T& operator[](size_t index) const { return items[index]; }
  auto begin() const { return items.begin(); }
  auto end() const { return items.end(); }

  void Add(T value) { Insert(items.size(), std::move(value)); }
  void Insert(size_t index, T value) {
    // The list gets a copy, so that the value itself can be moved into the change below.
    items.insert(items.begin() + ptrdiff_t(index), value);
    changed.Raise({Change::Insert, index, std::move(value), T{}});
  }
  void Set(size_t index, T value) {
    T previous = std::exchange(items[index], value);
    changed.Raise({Change::Replace, index, std::move(value), std::move(previous)});
  }
  void RemoveAt(size_t index) {
    // Taken out before the erase, since handlers are still to be told what went.
    T gone = std::move(items[index]);
    items.erase(items.begin() + ptrdiff_t(index));
    changed.Raise({Change::Remove, index, std::move(gone), T{}});
  }
  // Removes the first equal item and leaves later ones; false, and no event, when there is none.
  bool Remove(const T& value) {
    auto at = std::find(items.begin(), items.end(), value);
    if (at == items.end()) return false;
    RemoveAt(size_t(at - items.begin()));
    return true;
  }
  void Clear() { Reset({}); }
  // Raises one Reset instead of a change for each item, even if the list was empty before and
  // after.
  void Reset(std::vector<T> all) {
    items = std::move(all);
    changed.Raise({});
  }
  const Event<const CollectionChange<size_t, T>&>& OnChange() const { return changed; }

 private:
  std::vector<T> items;
  EventSource<const CollectionChange<size_t, T>&> changed;
};

// Keeps the order in which its keys came.
template <class Key, class T>
class ReactiveMap {
 public:
  const std::vector<std::pair<Key, T>>& Items() const { return items; }
  size_t Size() const { return items.size(); }
  auto begin() const { return items.begin(); }
  auto end() const { return items.end(); }

  // Searches from front to back, so the cost grows with the size. The pointer is good until the
  // map next changes.
  const T* Find(const Key& key) const {
    auto at = At(key);
    return at == items.end() ? nullptr : &at->second;
  }
  bool Has(const Key& key) const { return Find(key) != nullptr; }
  void Set(const Key& key, T value) {
    // At is const and yields a const iterator; its distance from the start is turned into one that
    // can be written through.
    auto at = items.begin() + (At(key) - items.begin());
    if (at == items.end()) {
      items.emplace_back(key, value);
      changed.Raise({Change::Insert, key, std::move(value), T{}});
    } else {
      // An existing key keeps its place in the order; just its value is exchanged.
      T previous = std::exchange(at->second, value);
      changed.Raise({Change::Replace, key, std::move(value), std::move(previous)});
    }
  }
  bool Remove(const Key& key) {
    auto at = items.begin() + (At(key) - items.begin());
    if (at == items.end()) return false;
    T gone = std::move(at->second);
    items.erase(at);
    changed.Raise({Change::Remove, key, std::move(gone), T{}});
    return true;
  }
  void Clear() {
    items.clear();
    changed.Raise({});
  }
  const Event<const CollectionChange<Key, T>&>& OnChange() const { return changed; }

 private:
  auto At(const Key& key) const {
    return std::find_if(items.begin(), items.end(), [&](auto& item) { return item.first == key; });
  }
  std::vector<std::pair<Key, T>> items;
  EventSource<const CollectionChange<Key, T>&> changed;
};

}  // namespace engine
