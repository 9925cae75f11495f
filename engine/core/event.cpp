/*
 * Turns a clean-up function into a listener. End takes the action out before running it, so a
 * second or nested End does nothing.
 */
#include "engine/core/event.h"

namespace engine {

Subscription Subscription::Do(std::function<void()> atEnd) {
  struct Action final : Listener {
    explicit Action(std::function<void()> action) : action(std::move(action)) {}
    void End() override {
      if (auto run = std::exchange(action, nullptr)) run();
    }
    bool IsActive() const override { return bool(action); }
    std::function<void()> action;
  };
  return Subscription(std::make_shared<Action>(std::move(atEnd)));
}

}  // namespace engine
