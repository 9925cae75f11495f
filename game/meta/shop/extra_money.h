#pragma once
#include "engine/core/task.h"
#include "foundation/base/keys.h"
#include "game/meta/currencies/currency_manager.h"

namespace Tovaru::Game {

// What the screen that sells missing money is opened with.
struct ExtraMoneyAlertData {
  std::vector<Price> dataEnough;  // what is missing
  double currentCurrency = 0;     // what the player holds
};

// Opens that screen for what the player lacks of the price; nothing can be touched meanwhile. Done when it is
// open. False when nothing is missing or it could not be opened.
engine::Task<bool> ShowExtraMoneyAlert(Price price, LoadingScreenKey loading = {});

}  // namespace Tovaru::Game
