#pragma once
#include "engine/core/task.h"
#include "game/meta/chests/merge_chests.h"

namespace Tovaru::Game {

// Sends the player to the screen that shows what a chest held; he has it all already. Chests follow each
// other. Done when he has put this one away, or when its screen did not open.
engine::Task<> ShowChest(ChestTakeResult chest);
// The same as soon as he is on a page of the hub and nothing else opens.
engine::Task<> ShowChestOnPage(ChestTakeResult chest);
// If that was one: now, or with other rewards that are given late, once the player has been told of them.
void ShowIfChest(const TakeResult& taken);

}  // namespace Tovaru::Game
