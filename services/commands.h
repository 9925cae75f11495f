#pragma once
#include "services/server.h"

namespace services {

// Each area has a file of its own, and its line here and in commands.cpp.
<<<<<<< HEAD
void AddFileCommands(Server& server);
=======
void AddSaveCommands(Server& server);
>>>>>>> f6187b9 (The game's verified clock, core parameters, and a save that survives whatever happens)
void AddTimeCommands(Server& server);

void AddAllCommands(Server& server);

}  // namespace services
