#pragma once
#include "services/core/server.h"
#include "tests/exchanges/trader.h"

namespace app {

void CopyDevice(const std::string& from, const std::string& to);  // as a kill would leave it

// Pictures of the device, each as a kill would leave it: after every file that has changed, and whenever the
// servers have done something of which the game has not heard yet. Without a folder none are taken.
class Album {
 public:
  Album(Trader& trader, std::string folder);
  ~Album();

 private:
  void Take();
  void TakeIfNew(services::Database& db);

  const std::string device, folder;
  const services::Sql done;
  const std::string player;  // "" when the exchange does not ask for him
  const engine::WallClock& clock;
  services::Server& server;
  std::set<std::string> taken;
  engine::Bag bag;
};

}  // namespace app
