#pragma once

namespace Tovaru::Game {

void DeclareSkinViews();

}  // namespace Tovaru::Game
