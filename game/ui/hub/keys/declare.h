#pragma once

namespace Tovaru::Game {

void DeclareKeysScreens();

}  // namespace Tovaru::Game
