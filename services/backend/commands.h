#pragma once
#include "services/core/server.h"

namespace services {

void AddFileCommands(Server& server);
void AddTimeCommands(Server& server);

}  // namespace services
