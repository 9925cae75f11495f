#pragma once

namespace Tovaru::Game {

void DeclareBonusScreens();

}  // namespace Tovaru::Game
