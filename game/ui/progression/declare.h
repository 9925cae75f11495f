#pragma once

namespace Tovaru::Game {

void DeclareProgression();

}  // namespace Tovaru::Game
