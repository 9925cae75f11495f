#pragma once
#include "engine/core/task.h"
#include "game/meta/chests/merge_chests.h"

namespace Tovaru::Game {

void OpenChestScreen(const ChestTakeResult& chest);  // which only shows it: the player has it already
engine::Task<> OpenChestScreens(std::vector<ChestTakeResult> chests);  // each once the one before is put away

}  // namespace Tovaru::Game
