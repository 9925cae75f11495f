#pragma once
#include "engine/core/event.h"

namespace engine {

// Something that several may hold up at once, like the input or the saves. It goes on when nobody does:
//
//   const Subscription held = saving.Take();  // until that token ends
class Hold {
 public:
  Hold() = default;
  // Hears when the first one takes hold, and when the last one lets go.
  explicit Hold(std::function<void(bool isHeld)> onChange);

  [[nodiscard]] Subscription Take();
  bool IsHeld() const { return shared->count > 0; }

 private:
  struct Shared {
    int32_t count = 0;
    std::function<void(bool isHeld)> onChange;
  };
  std::shared_ptr<Shared> shared = std::make_shared<Shared>();  // tokens may outlive their owner
};

}  // namespace engine
