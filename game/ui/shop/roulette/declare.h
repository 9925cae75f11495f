#pragma once

namespace Tovaru::Game {

void DeclareRouletteScreen();

}  // namespace Tovaru::Game
