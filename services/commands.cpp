#include "services/commands.h"

namespace services {

void AddAllCommands(Server& server) { AddTimeCommands(server); }

}  // namespace services
