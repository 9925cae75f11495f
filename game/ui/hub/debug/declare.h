#pragma once

namespace Tovaru::Game {

void DeclareDebugScreens();

}  // namespace Tovaru::Game
