#pragma once
#include "engine/render/draw_list.h"

namespace engine {

// Draws without a graphics card, on all processors: for runs without a window, for pictures of any frame, and
// for devices that have nothing better. The same list always gives the same picture.
void Paint(const DrawList& list, Pixels& target);

}  // namespace engine
