#pragma once

namespace Tovaru::Game {

void DeclareStats();

// Its parts, each beside what it declares.
void DeclareStatComponents();

}  // namespace Tovaru::Game
