#pragma once

namespace Tovaru::Game {

void DeclareQuestsScreen();

}  // namespace Tovaru::Game
