#pragma once

namespace Tovaru::Game {

void DeclareModes();

}  // namespace Tovaru::Game
