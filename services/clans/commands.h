#pragma once
#include "services/clans/seed.h"
#include "services/core/server.h"

namespace services {

// Everything under "/clans". The seeded players of the game server have to be added before.
// Called again, it goes on with the same clans under the rules of the other seed.
void AddClanCommands(Server& server, ClanSeed seed = ClanSeed::Load());

}  // namespace services
