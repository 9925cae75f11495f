#pragma once
#include "game/core/configs/common.h"
#include "services/core/database.h"

namespace app {

class Trader;

// Something that costs or pays the player.
struct Exchange {
  const char* name;
  const char* command;  // of the server that decides; "" without one
  // How often the servers or the store have done it for the player ?1; "" when only the game knows.
  services::Sql done;
  std::optional<Tovaru::Game::CurrencyType> price;  // what it costs
  void (*prepare)(Trader&);                         // in an earlier run
  void (*trade)(Trader&);                           // from home, as far as it gets. He may try again
  // Of his possessions the one that says how often he has got a chest. What is in it, chance decides.
  std::string_view chests = {};
};
std::span<const Exchange> AllExchanges();

}  // namespace app
