#pragma once

namespace Tovaru::Game {

void DeclareSkins();

}  // namespace Tovaru::Game
