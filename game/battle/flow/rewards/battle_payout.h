#pragma once
#include "game/meta/story/battle_result_info.h"

namespace Tovaru::Game {

// What a battle has earned becomes the player's. Each of these pays once, however often it is asked.
void PayBattle(BattleResultInfo& earned);
void PayDoubledReward(BattleResultInfo& earned);

}  // namespace Tovaru::Game
