#include "services/commands.h"

namespace services {

void AddAllCommands(Server& server) {
  AddBackendCommands(server);
  AddBannerCommands(server);
  AddCountryCommands(server);
  AddFileCommands(server);
  AddPlayerCommands(server);
  AddReferralCommands(server);
  AddSaveCommands(server);
  AddTimeCommands(server);
  AddClanCommands(server);  // its seed is made of the game server's players
}

}  // namespace services
