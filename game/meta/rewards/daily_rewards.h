#pragma once

namespace Tovaru::Game {

// Begins the calendar of daily rewards where none runs and one may.
void StartDailyRewards();

}  // namespace Tovaru::Game
