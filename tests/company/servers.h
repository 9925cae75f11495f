#pragma once
#include "app/testing/two_games.h"

namespace app {

// The servers of a company, until they are killed or hear "end". First they are told "PORT TIME" and answer
// with their address. Then "time MILLISECONDS" sets their clock, and "judge NAME..." looks for whatever must
// not be; the answer is "" or a file that names it.
void ServeCompany(const std::string& folder, Turns& host);

}  // namespace app
