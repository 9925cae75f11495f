#pragma once
#include "engine/core/ref.h"

namespace Tovaru {

// Things that are made once and used again, of any kind that a Ref can refer to:
//
//   ObjectPool<Badge> badges({.create = [&] { return &Copy(pattern, &row).Get<Badge>(); },
//                             .onGet = [](Badge& badge) { badge.GetObject().SetActive(true); },
//                             .onRelease = [](Badge& badge) { badge.GetObject().SetActive(false); },
//                             .onDestroy = [](Badge& badge) { badge.GetObject().Destroy(); }});
//   Badge& badge = badges.Get();
//   badges.Release(badge);
//
// The last one released is the first one taken. The pool does not own them: one that has ended while it was
// idle is passed over, and those that are idle when the pool ends are left to their parent.
template <class T>
class ObjectPool final : public engine::Referable {
 public:
  struct Callbacks {
    std::function<T*()> create;
    std::function<void(T&)> onGet, onRelease, onDestroy;  // each may be left out
  };
  static constexpr size_t kMostIdle = 10'000;

  explicit ObjectPool(Callbacks callbacks, size_t mostIdle = kMostIdle)
      : callbacks(std::move(callbacks)), mostIdle(mostIdle) {}

  T& Get() {
    T* item = TakeIdle();
    if (!item) {
      item = callbacks.create();
      ++count;
    }
    Call(callbacks.onGet, *item);
    return *item;
  }

  // Throws for one that is idle already. One too many is destroyed.
  void Release(T& item) {
    if (std::find(idle.begin(), idle.end(), &item) != idle.end())
      throw std::logic_error("Something was released to its pool twice");
    Call(callbacks.onRelease, item);
    if (idle.size() < mostIdle) {
      idle.emplace_back(&item);
    } else {
      Discard(&item);
    }
  }

  void Clear() {  // destroys those that are idle
    for (const engine::Ref<T>& item : std::exchange(idle, {})) Discard(item.Get());
  }

  size_t CountAll() const { return count; }

 private:
  static void Call(const std::function<void(T&)>& callback, T& item) {
    if (callback) callback(item);
  }
  T* TakeIdle() {
    while (!idle.empty()) {
      T* item = idle.back().Get();
      idle.pop_back();
      if (item) return item;
      Discard(nullptr);
    }
    return nullptr;
  }
  void Discard(T* item) {
    if (count > 0) --count;
    if (item) Call(callbacks.onDestroy, *item);
  }

  Callbacks callbacks;
  size_t mostIdle;
  size_t count = 0;
  std::vector<engine::Ref<T>> idle;
};

}  // namespace Tovaru
