#pragma once

namespace Tovaru::Game {

// Declares the systems of this module. The program calls it at start, before the entity world is built.
void DeclareBattleEcs();

}  // namespace Tovaru::Game
