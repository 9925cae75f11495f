#pragma once

namespace Tovaru::Game {

void DeclareBattleViews();

// Of that, only the components and actions that blueprints can name: enough to read the game's units.
void DeclareViewBlueprints();

}  // namespace Tovaru::Game
