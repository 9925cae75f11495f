#pragma once
#include "game/meta/currencies/purchase.h"

namespace Tovaru::Game {

// A toast, for where no screen sells what is missing.
void TellOfMissingMoney(const Price& missing);
void TellOfMissingMoney(const PurchaseCheck& check);  // nothing when money is not why it is refused

}  // namespace Tovaru::Game
