#pragma once

namespace Tovaru::Game {

// Begins the calendar of daily rewards where none runs and one may. Whoever counts or shows its rewards calls
// this first.
void StartDailyRewards();

}  // namespace Tovaru::Game
