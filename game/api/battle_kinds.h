#pragma once
#include <cstdint>

namespace Tovaru::Game {

enum class BattleType : int32_t { None = 0, ClansVersus = 1, HardMode = 2, HellMode = 3 };  // None: the story
enum class BattleResult : int32_t { None = 0, Win = 1, Defeat = 2 };

}  // namespace Tovaru::Game
