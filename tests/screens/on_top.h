#pragma once
#include "engine/testing/driver.h"

namespace app {

// Whether the screen of this template is the topmost. It is known by its name and its first component.
bool IsOnTop(const engine::Driver& driver, const std::string& screen);

}  // namespace app
