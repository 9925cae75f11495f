#pragma once
#include "game/meta/chests/merge_chests.h"

namespace Tovaru::Game {

void OpenChestScreen(const ChestTakeResult& chest);  // which only shows it: the player has it already

}  // namespace Tovaru::Game
