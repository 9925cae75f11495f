#pragma once

namespace Tovaru::Game {

void DeclareMovement();

// Its parts, each beside what it declares.
void DeclareMoveToTarget();
void DeclareWalking();
void DeclarePush();

}  // namespace Tovaru::Game
