#pragma once

namespace Tovaru::Game {

void DeclareCastlePage();

}  // namespace Tovaru::Game
