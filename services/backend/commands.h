/*
 * Each of these functions adds its own group of commands to the given server.
 */
#pragma once
#include "services/core/server.h"

namespace services {

void AddBackendCommands(Server& server);
void AddBannerCommands(Server& server);
void AddCountryCommands(Server& server);
void AddFileCommands(Server& server);
void AddTimeCommands(Server& server);

}  // namespace services
