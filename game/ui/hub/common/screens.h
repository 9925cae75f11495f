#pragma once
#include "foundation/base/keys.h"

namespace Tovaru::Game {

// Whether the router has a screen of this key. The hub shows no way to one that it lacks.
bool HasScreen(const RoutKey& rout);

}  // namespace Tovaru::Game
