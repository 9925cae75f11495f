#pragma once
#include "engine/core/task.h"
#include "game/meta/currencies/purchase.h"

namespace Tovaru::Game {

// What a tap on a price does, wherever it stands. It buys, with this sound ("" when buying has one of its
// own), or is refused; and when only money was missing, that is offered. Returns whether it has bought.
bool BuyOrOffer(const PurchaseCheck& check, const std::string& sound, const std::function<void()>& buy);

// What the screen that sells missing money is opened with.
struct ExtraMoneyAlertData {
  std::vector<Price> dataEnough;  // what is missing
  double currentCurrency = 0;     // what the player holds
};

// Sends the player there for what he lacks of the price. Done when he is back, and at once when he lacks
// nothing.
engine::Task<> ShowExtraMoneyAlert(Price price);

}  // namespace Tovaru::Game
