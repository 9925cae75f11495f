#pragma once

namespace Tovaru::Game {

void DeclareTutorial();

}  // namespace Tovaru::Game
