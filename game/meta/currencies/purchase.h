#pragma once
#include "game/meta/currencies/currency_manager.h"

namespace Tovaru::Game {

enum class Refusal : int32_t {
  None,
  Unknown,  // there is no such thing
  Closed,   // not the player's, or not its turn yet
  AtMaximum,
  NotEnoughCards,
  NotEnoughMoney
};

// Whether something can be bought now. The action and the look of its button ask the same one.
struct PurchaseCheck {
  Refusal refusal = Refusal::None;
  Price price;  // where it has one, also while something else is in the way

  static PurchaseCheck Refused(Refusal why) { return {why, {}}; }
  static PurchaseCheck Of(const Price& price, const BaseCurrencyManager& wallet) {
    return {wallet.CanBuy(price) ? Refusal::None : Refusal::NotEnoughMoney, price};
  }
  explicit operator bool() const { return refusal == Refusal::None; }
};

}  // namespace Tovaru::Game
