#pragma once

namespace Tovaru::Game {

// Units and projectiles that nobody sees: they walk, fly and play their animations by the clock, and are
// there at once. For battles without a window.
void DeclareHeadlessViews();

}  // namespace Tovaru::Game
