#pragma once
#include "game/meta/view_config/reward_display.h"
#include "game/ui/kit/basics/pictures.h"

namespace Tovaru::Game {

// The picture of so much money: the more, the higher the pile.
inline Picture PileOfMoney(CurrencyType type, double amount) {
  const CurrencyReward money(type, amount);
  return BaseRewardExtension::GetSpriteRewardIcon(&money);
}

}  // namespace Tovaru::Game
