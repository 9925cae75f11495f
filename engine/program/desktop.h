#pragma once

namespace engine {

// Tells the services of the device what the window knows, and lets them reach the desktop; a program without
// a window stays to itself.
void ConnectDesktop();

}  // namespace engine
