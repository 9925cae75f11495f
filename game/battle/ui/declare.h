#pragma once

namespace Tovaru::Game {

void DeclareBattleScreens();

}  // namespace Tovaru::Game
