#pragma once
#include "game/core/configs/common.h"
#include "services/core/database.h"

namespace app {

class Trader;

// Something that costs or pays the player. Where one function of the game takes the price and gives the
// goods, no save can part them, and one such exchange stands for all. So what is listed here has a server,
// the store, chance, time or a screen in between.
struct Exchange {
  const char* name;
  const char* command;  // of the server that decides; "" without one
  // How often the servers or the store have done it for the player ?1; "" when only the game knows.
  services::Sql done;
  std::optional<Tovaru::Game::CurrencyType> price;  // what it costs
  void (*prepare)(Trader&);                         // in an earlier run
  void (*trade)(Trader&);                           // from home, as far as it gets. He may try again
  // The servers know when they have done it. So it needs no room on the disk, and he hears of it by trying
  // again.
  bool isRemembered = false;
};
std::span<const Exchange> AllExchanges();

}  // namespace app
