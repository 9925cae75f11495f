#pragma once
#include "engine/data/json.h"

namespace app {

// What the player of the running game has of all that can be bought, won or given, as numbers by name.
engine::Json Possessions();

}  // namespace app
