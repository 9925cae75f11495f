#include "services/commands.h"

namespace services {

void AddAllCommands(Server& server) {
  AddFileCommands(server);
  AddSaveCommands(server);
  AddTimeCommands(server);
}

}  // namespace services
