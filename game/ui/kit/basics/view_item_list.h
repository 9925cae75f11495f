/*
 * Fits a list's items to the count its provider asks for: the surplus is disabled, the missing are
 * created, and then each item in use is initialized and enabled in turn. The provider does the
 * work on the items, while the list keeps them and their order. Initialize comes before Generate,
 * which goes through the provider without a test for none.
 */
#pragma once
#include "engine/core/task.h"
#include "engine/scene/component.h"

namespace Tovaru::Game {

template <class T>
class IViewItem {
 public:
  virtual ~IViewItem() = default;
  virtual int32_t TargetCount() const = 0;
  virtual engine::Task<T> CreateItem() = 0;
  virtual void PostActivation() = 0;  // a pass has begun; it may still be waiting
  virtual engine::Task<> InitializeItem(T item, int32_t index, int32_t count) = 0;
  virtual bool IsItemActive(const T& item) const = 0;
  virtual void EnableItem(const T& item) = 0;
  virtual void DisableItem(const T& item) = 0;
};

// Keeps as many items in use as its provider wants. It makes what is missing and never destroys any.
template <class T>
class ViewItemList : public engine::Component {
 public:
  void Initialize(IViewItem<T>& next) { provider = &next; }  // which outlives the list

  virtual void Generate() {
    ActivationItems().Forget();
    PostActivation();
  }
  void PostActivation() { provider->PostActivation(); }

  const std::vector<T>& Items() const { return items; }
  std::vector<T> ActiveItems() const {
    std::vector<T> active = items;
    std::erase_if(active, [this](const T& item) { return !provider->IsItemActive(item); });
    return active;
  }

 private:
  engine::Task<> ActivationItems() {
    // The list may be destroyed during a wait; self then tests false, and no member may be touched
    // after that.
    const engine::Ref<ViewItemList> self = this;
    const int32_t target = std::max(provider->TargetCount(), 0), created = int32_t(items.size());
    // From the last down: with 5 created and 3 wanted, items 4 and 3 are disabled and 0 to 2 stay
    // in use.
    for (int32_t i = created - 1; i >= target; --i) provider->DisableItem(items[size_t(i)]);
    for (int32_t i = created; i < target; ++i) {
      T item = co_await provider->CreateItem();
      if (!self) co_return;
      items.push_back(std::move(item));
    }
    for (int32_t i = 0; i < target; ++i) {
      co_await provider->InitializeItem(items[size_t(i)], i, target);
      if (!self) co_return;
      provider->EnableItem(items[size_t(i)]);
    }
  }

  IViewItem<T>* provider = nullptr;
  std::vector<T> items;
};

}  // namespace Tovaru::Game
