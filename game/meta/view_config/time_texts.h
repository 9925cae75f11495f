#pragma once
#include "framework/localization/countdown_text.h"

namespace Tovaru::Game {

using GameCore::CountdownText;

// How long something takes: "1 d 2 h", "1 h 30 min", "45 min"; empty for no time.
std::string DurationText(int64_t seconds);
// What is left of it, where there is little room: "1 d 2 h", "1 h", "45 min".
std::string RoughTimeText(int64_t seconds);

}  // namespace Tovaru::Game
