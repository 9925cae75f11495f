#pragma once

namespace Tovaru::Game {

// What all currency bars share, as The<CurrencyBars>().
struct CurrencyBars {
  // They keep showing the old amounts, so as not to give away what a chest holds. Every chest sets it; the
  // screen that shows the chest clears it.
  bool isBlockUpdate = false;
};

}  // namespace Tovaru::Game
