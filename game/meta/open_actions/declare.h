#pragma once

namespace Tovaru::Game {

void DeclareOpenActions();

}  // namespace Tovaru::Game
