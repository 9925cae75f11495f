#pragma once

namespace Tovaru::GameCore {

// The time that is left: "1 d 3 h", "01:00:05", "00:59"; empty for less than a second.
std::string CountdownText(double seconds);

}  // namespace Tovaru::GameCore
