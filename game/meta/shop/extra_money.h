#pragma once
#include "engine/core/task.h"
#include "foundation/base/keys.h"
#include "game/meta/currencies/purchase.h"

namespace Tovaru::Game {

// What the screen that sells missing money is opened with.
struct ExtraMoneyAlertData {
  std::vector<Price> dataEnough;  // what is missing
  double currentCurrency = 0;     // what the player holds
};

// Sends the player there for what he lacks of the price. Done when he is back, and at once when he lacks
// nothing.
engine::Task<> ShowExtraMoneyAlert(Price price);
void OfferMissingMoney(const PurchaseCheck& check);  // nothing when money is not why it is refused

}  // namespace Tovaru::Game
