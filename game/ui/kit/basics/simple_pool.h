#pragma once
#include "engine/scene/templates.h"
#include "foundation/base/logger.h"

namespace Tovaru::Game {

template <class T>
class IReleaseItem {
 public:
  virtual ~IReleaseItem() = default;
  virtual engine::Task<> Init() = 0;                           // awaited when it is preloaded
  virtual const engine::Event<T&>& OnReleaseItem() const = 0;  // it is done
  virtual void LocalRelease() = 0;                             // comes to rest and hides
};

// Components that come back by themselves. The first free one is handed out as it is: whoever takes it starts
// it. They live as long as their parent.
template <class T>
class SimplePool final : public engine::Referable {
 public:
  SimplePool(engine::Ref<T> pattern, std::function<engine::Object*()> getParent)
      : pattern(std::move(pattern)), getParent(std::move(getParent)) {
    if (!this->pattern || !this->getParent)
      DebugUtils::Error("SimplePool", "It needs a template and a parent");
  }

  T& GetItem() {
    for (Slot& slot : slots) {
      if (slot.item && !std::exchange(slot.isBusy, true)) return *slot.item;
    }
    return WarmItem();
  }

  void ReleaseItem(T* item) {
    if (!item) return;
    item->LocalRelease();
    for (Slot& slot : slots) {
      if (slot.item == item) slot.isBusy = false;
    }
  }

  // Afterwards at least so many are free.
  engine::Task<> Preload(int32_t count) {
    const engine::Ref<SimplePool> self = this;
    std::vector<engine::Ref<T>> taken;
    for (; count > 0 && self; --count) {
      co_await taken.emplace_back(&GetItem())->Init();
    }
    if (!self) co_return;
    for (const engine::Ref<T>& item : taken) ReleaseItem(item.Get());
  }

  void InitSubscribe() {
    disp.Clear();
    for (const Slot& slot : slots) {
      if (slot.item) Listen(*slot.item);
    }
  }

  // Frees all. They no longer come back by themselves until InitSubscribe.
  void ClearRoot() {
    for (const Slot& slot : std::vector(slots)) ReleaseItem(slot.item.Get());
    disp.Clear();
  }

 private:
  struct Slot {
    engine::Ref<T> item;
    bool isBusy = true;
  };

  T& WarmItem() {
    engine::Object* parent = getParent();
    if (!parent) DebugUtils::Log("SimplePool", "parent is null");
    engine::Object& object = engine::Copy(pattern->GetObject(), parent);
    object.SetScale(1);
    object.SetActive(true);
    T& item = object.Get<T>();
    slots.push_back({&item});
    Listen(item);
    return item;
  }

  void Listen(T& item) {
    disp += item.OnReleaseItem().Subscribe([this](T& done) { ReleaseItem(&done); });
  }

  engine::Ref<T> pattern;
  std::function<engine::Object*()> getParent;
  std::vector<Slot> slots;
  engine::Bag disp;
};

}  // namespace Tovaru::Game
