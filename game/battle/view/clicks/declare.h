/*
 * Entry points that register the actions and systems for clicks.
 */
#pragma once

namespace Tovaru::Game {

void DeclareClickActions();
void DeclareClickSystems();

}  // namespace Tovaru::Game
