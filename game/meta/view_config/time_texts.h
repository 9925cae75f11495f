#pragma once

namespace Tovaru::Game {

// The time that is left: "1 d 3 h", "01:00:05", "00:59"; empty for less than a second.
std::string CountdownText(double seconds);

// How long something takes: the days, if there are any, and the largest unit of the rest. "1 d 2 h", "45
// min"; empty for no time.
std::string DurationText(int64_t seconds);

}  // namespace Tovaru::Game
