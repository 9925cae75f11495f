#pragma once

namespace Tovaru::Game {

// Declares the systems of this module, and the types that may stand in blueprint files. The program calls it
// at start, before the entity world is built.
void DeclareCombat();

}  // namespace Tovaru::Game
