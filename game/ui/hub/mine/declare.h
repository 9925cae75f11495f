#pragma once

namespace Tovaru::Game {

void DeclareMine();

}  // namespace Tovaru::Game
