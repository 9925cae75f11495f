#pragma once
#include "services/core/server.h"

namespace app {

struct ChangedContent;

// The rules under which a company plays: nothing that a server gives is left to chance or forgotten, and
// there are more promo codes than anybody can use up.
void MakeAccountable(ChangedContent& content);
constexpr int32_t kPromoCodes = 40;  // "GIFT-0" and so on

// What a server has given to players and taken from them. They have to be there before anybody plays.
class Books {
 public:
  explicit Books(services::Server& server);

  // Whatever must not be there, a line for each; "" when all is well.
  std::string Faults() const;
  // What of a player's view of this server is wrong.
  std::string FaultsOf(const engine::Json& view) const;
  // By currency, since he has come.
  engine::Json GivenTo(const engine::Json& view) const;

 private:
  services::Server& server;
  engine::Json prizes;  // crystals by place
};

}  // namespace app
