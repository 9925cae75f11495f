#pragma once

namespace Tovaru::Game {

void DeclareBattleFlow();

}  // namespace Tovaru::Game
