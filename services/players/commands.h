#pragma once
#include "services/core/server.h"

namespace services {

void AddSaveCommands(Server& server);

}  // namespace services
