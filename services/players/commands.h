#pragma once
#include "services/core/server.h"

namespace services {

// The game server with its rivals. Areas that are seeded with those come after it.
void AddPlayerCommands(Server& server);
void AddReferralCommands(Server& server);
void AddSaveCommands(Server& server);

}  // namespace services
