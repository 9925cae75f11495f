#pragma once
#include "engine/core/task.h"
#include "game/meta/chests/merge_chests.h"

namespace Tovaru::Game {

// Send the player to the screen that shows what a chest held; he has it all already. Done when he has put
// that away, or when it did not open. Several follow each other.
engine::Task<> ShowChest(ChestTakeResult chest);
engine::Task<> ShowChests(std::vector<ChestTakeResult> chests);
// As soon as he is on a page of the hub and nothing else opens.
engine::Task<> ShowChestOnPage(ChestTakeResult chest);

}  // namespace Tovaru::Game
