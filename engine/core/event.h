#pragma once

namespace engine {

// The token of one listener. The listener is called as long as the token lives.
class Subscription {
 public:
  struct Listener {
    virtual ~Listener() = default;
    virtual void End() = 0;
    virtual bool IsActive() const = 0;
  };

  Subscription() = default;
  explicit Subscription(std::shared_ptr<Listener> listener) : listener(std::move(listener)) {}
  Subscription(Subscription&&) = default;
  Subscription& operator=(Subscription&& other) {
    if (this == &other) return *this;
    std::shared_ptr<Listener> old = std::exchange(listener, std::move(other.listener));
    if (old) old->End();
    return *this;
  }
  ~Subscription() { End(); }

  void End() {
    if (auto ending = std::exchange(listener, nullptr)) ending->End();
  }
  bool IsActive() const { return listener && listener->IsActive(); }

  // Any clean-up as a subscription: the action runs once, when the token ends.
  static Subscription Do(std::function<void()> atEnd);

 private:
  std::shared_ptr<Listener> listener;
};

// The subscriptions of one owner, ended together.
class Bag {
 public:
  Bag() = default;
  Bag(Bag&&) = default;
  Bag& operator=(Bag&&) = default;
  ~Bag() { Clear(); }

  void Add(Subscription subscription) {
    if (!disposed) items.push_back(std::move(subscription));
  }
  Bag& operator+=(Subscription subscription) {
    Add(std::move(subscription));
    return *this;
  }
  void Clear() {  // ends them all; the bag can be filled again
    auto ending = std::exchange(items, {});
    for (auto& item : ending) item.End();
  }
  void Dispose() {  // ends them all, and at once whatever is added later
    disposed = true;
    Clear();
  }
  bool IsEmpty() const { return items.empty(); }

 private:
  std::vector<Subscription> items;
  bool disposed = false;
};

void LogCaught(std::string_view where);

// What others see of an event: they listen. Only its owner, who holds the EventSource, can raise it.
// Listeners are called at once, in the order in which they came, over the list as it stood at the raise;
// from inside they may end any listener (which is then not called any more), add others, or raise again.
template <class... Args>
class Event {
 public:
  using Handler = std::function<void(Args...)>;

  Event() = default;
  Event(const Event&) = delete;
  Event& operator=(const Event&) = delete;

  [[nodiscard]] Subscription Subscribe(Handler handler) const {
    auto listener = std::make_shared<Listener>(std::move(handler), shared);
    Change(*shared).push_back(listener);
    return Subscription(listener);
  }

 protected:
  struct Listener;
  using List = std::vector<std::shared_ptr<Listener>>;
  struct Shared {
    std::shared_ptr<List> list = std::make_shared<List>();
  };
  struct Listener final : Subscription::Listener {
    Listener(Handler handler, const std::shared_ptr<Shared>& owner)
        : handler(std::move(handler)), owner(owner) {}
    void End() override {
      active = false;
      if (auto held = owner.lock()) {
        List& list = Change(*held);
        auto at = std::find_if(list.begin(), list.end(), [&](auto& each) { return each.get() == this; });
        if (at != list.end()) list.erase(at);
      }
    }
    bool IsActive() const override { return active && !owner.expired(); }

    Handler handler;
    std::weak_ptr<Shared> owner;
    bool active = true;
  };

  // A raise that is under way keeps the list that it started with.
  static List& Change(Shared& shared) {
    if (shared.list.use_count() > 1) shared.list = std::make_shared<List>(*shared.list);
    return *shared.list;
  }

  std::shared_ptr<Shared> shared = std::make_shared<Shared>();
};

template <class... Args>
class EventSource : public Event<Args...> {
 public:
  void Raise(Args... args) const {
    const auto list = this->shared->list;
    for (const auto& listener : *list) {
      if (!listener->active) continue;
      try {
        listener->handler(args...);
      } catch (...) {
        LogCaught("A listener failed");
      }
    }
  }
  void Clear() {
    const auto list = std::exchange(this->shared->list, std::make_shared<typename Event<Args...>::List>());
    for (const auto& listener : *list) listener->active = false;
  }
  bool HasListeners() const { return !this->shared->list->empty(); }
};

}  // namespace engine
