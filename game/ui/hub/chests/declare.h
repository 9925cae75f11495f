#pragma once

namespace Tovaru::Game {

void DeclareChestScreens();

}  // namespace Tovaru::Game
