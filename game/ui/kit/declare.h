#pragma once

namespace Tovaru::Game {

void DeclareKit();

}  // namespace Tovaru::Game
