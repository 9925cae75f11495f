#include "services/commands.h"

namespace services {

void AddAllCommands(Server& server) {
<<<<<<< HEAD
  AddFileCommands(server);
=======
  AddSaveCommands(server);
>>>>>>> f6187b9 (The game's verified clock, core parameters, and a save that survives whatever happens)
  AddTimeCommands(server);
}

}  // namespace services
