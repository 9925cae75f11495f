#include "engine/data/digest.h"
#include "engine/data/settings.h"
#include "services/backend/commands.h"

namespace services {

// The time, and a digest that proves who said it: over the time, the asker's random number and the common
// secret.
void AddTimeCommands(Server& server) {
  const std::string secret = engine::The<engine::Settings>().Text("time_service_key");
  server.Add("/api/gettime", [&server, secret](const Request& request) {
    const std::string time = std::to_string(server.UnixSeconds());
    return Json::Object(
        {{"time", time}, {"out_key", engine::Md5Hex(time + request.Need("rand_key") + secret)}});
  });
}

}  // namespace services
