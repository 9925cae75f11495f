#include "services/commands.h"

namespace services {

void AddAllCommands(Server& server) {
  AddBackendCommands(server);
  AddCountryCommands(server);
  AddFileCommands(server);
  AddPlayerCommands(server);
  AddReferralCommands(server);
  AddSaveCommands(server);
  AddTimeCommands(server);
}

}  // namespace services
