#pragma once
#include "framework/localization/countdown_text.h"

namespace Tovaru::Game {

using GameCore::CountdownText;

// How long something takes: the days, if there are any, and the largest unit of the rest.
// For example "1 d 2 h" or "45 min"; empty for no time.
std::string DurationText(int64_t seconds);

}  // namespace Tovaru::Game
