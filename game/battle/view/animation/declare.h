/*
 * Offers the calls that register the parts of battle animation.
 */
#pragma once

namespace Tovaru::Game::Animation {

void DeclareAnimationActions();
void DeclareAnimationMachine();
void DeclareStateSystems();
void DeclareAnimationEvents();

}  // namespace Tovaru::Game::Animation
