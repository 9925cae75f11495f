#pragma once
#include "services/backend/commands.h"
#include "services/clans/commands.h"
#include "services/players/commands.h"

namespace services {

void AddAllCommands(Server& server);  // each area has its own in its commands.h

}  // namespace services
