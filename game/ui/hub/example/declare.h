#pragma once

namespace Tovaru::Game {

void DeclareExample();

}  // namespace Tovaru::Game
