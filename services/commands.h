#pragma once
#include "services/server.h"

namespace services {

// Each area has a file of its own, and its line here and in commands.cpp.
void AddFileCommands(Server& server);
void AddSaveCommands(Server& server);
void AddTimeCommands(Server& server);

void AddAllCommands(Server& server);

}  // namespace services
