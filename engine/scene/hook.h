#pragma once
#include "engine/core/log.h"
#include "engine/scene/object.h"

namespace engine {

// An exception that leaves a hook is logged and ends only that call.
inline void RunHook(Component& component, void (Component::*hook)()) {
  try {
    (component.*hook)();
  } catch (...) {
    LogCaught("A component of \"" + component.GetObject().Path() + "\" failed");
  }
}

}  // namespace engine
