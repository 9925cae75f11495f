#pragma once
#include "engine/core/log.h"
#include "engine/scene/object.h"

namespace engine {

// An exception that leaves a hook is logged and ends only that call.
template <class Owner, class... Args>
void RunHook(Owner& component, void (Owner::*hook)(Args...), std::type_identity_t<Args>... args) {
  try {
    (component.*hook)(args...);
  } catch (...) {
    LogCaught("A component of \"" + component.GetObject().Path() + "\" failed");
  }
}

}  // namespace engine
