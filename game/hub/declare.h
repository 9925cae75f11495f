#pragma once

namespace Tovaru::Game {

// Makes the hub's components known to templates.
void DeclareHub();

}  // namespace Tovaru::Game
