#pragma once

// What shows how far the player has raised his properties.
namespace Tovaru::Game {

void DeclareRangeView();
void DeclarePropertyScalers();

}  // namespace Tovaru::Game
