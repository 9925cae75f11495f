#pragma once

namespace Tovaru::Game {

// Makes the whole game known to content, the framework below it included. Called once when the program
// starts.
void DeclareGame();

}  // namespace Tovaru::Game
