#pragma once
#include "engine/core/context.h"
#include "engine/core/loop.h"

namespace engine {

// The player closes the window. The program ends, unless somebody has to ask him something first:
//
//   bag += The<Farewell>().OnSaid().Subscribe([this](bool& isKept) { isKept |= Ask(); });
class Farewell {
 public:
  bool Say() const {  // false when he is kept
    bool isKept = false;
    said.Raise(isKept);
    if (!isKept) The<Loop>().Quit();
    return !isKept;
  }
  const Event<bool&>& OnSaid() const { return said; }

 private:
  EventSource<bool&> said;
};

}  // namespace engine
