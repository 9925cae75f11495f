#pragma once
#include "game/meta/rewards/take_result.h"

namespace Tovaru::Game {

// What several chests held, as one: equal entries are added up. It looks like the first.
ChestTakeResult MergeChests(std::span<const ChestTakeResult> chests);

}  // namespace Tovaru::Game
