#pragma once
#include "game/battle/flow/records/battle_info.h"

namespace Tovaru::Game {

// Each of these pays once for a record, however often it is asked.
// The first pays its currencies and the keys for the box; with that the battle is over.
void PayBattle(const BattleInfo& info);
void PayDoubledReward(BattleResultInfo& earned);

bool OffersDoubledReward(const BattleInfo& info);  // not once it is taken

}  // namespace Tovaru::Game
