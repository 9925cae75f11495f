#pragma once

namespace Tovaru::Game {

void DeclareMeta();

}  // namespace Tovaru::Game
