/*
 * Counts live tokens and calls onChange only when the count leaves 0 or returns to it.
 */
#include "engine/core/hold.h"

namespace engine {

Hold::Hold(std::function<void(bool isHeld)> onChange) { shared->onChange = std::move(onChange); }

Subscription Hold::Take() {
  if (++shared->count == 1 && shared->onChange) shared->onChange(true);
  return Subscription::Do([owner = std::weak_ptr(shared)] {
    // Null once the Hold is gone, and then the token does nothing.
    const auto held = owner.lock();
    if (held && --held->count == 0 && held->onChange) held->onChange(false);
  });
}

}  // namespace engine
