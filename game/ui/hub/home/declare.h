#pragma once

namespace Tovaru::Game {

void DeclareHome();

}  // namespace Tovaru::Game
