#pragma once
#include "services/core/server.h"

namespace services {

// Turns the clock back by ten years and says which columns still lie years ahead, like "maps.end_time": those
// are missing from the dates of their area. It sees only what the test has written.
std::vector<std::string> DatesLeftAhead(Server& server);

}  // namespace services
