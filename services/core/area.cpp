#include "services/core/area.h"

#include "engine/data/digest.h"

namespace services {

void Area::Open(const std::string& path, Server::Command command) { Add(path, {std::move(command)}); }

void Area::Signed(const std::string& path, FieldNames fields, Server::Command command) {
  Add(path, SignedRoute("", std::move(fields), std::move(command)));
}

void Area::FromPlayer(const std::string& path, const std::string& sender, FieldNames fields,
                      PlayerCommand command) {
  auto run = [&players = server.GetPlayers(), sender, command](const Request& request) {
    return command(request, players.Need(request.Need(sender)));
  };
  Add(path, SignedRoute(sender, std::move(fields), run));
}

Server::Route Area::SignedRoute(const std::string& sender, FieldNames fields, Server::Command command) const {
  auto key = [&players = server.GetPlayers(), signedText = rules.signedText, sender,
              fields](const Request& request) {
    Signature signature{.randKey = request.Need("rand_key")};
    for (const std::string& name : fields) signature.fields += request.Text(name);
    if (!sender.empty()) signature.privateKey = players.PrivateKey(request.Need(sender));
    return engine::Md5Hex(signedText(signature));
  };
  return {std::move(command), key, sender};
}

void Area::Add(const std::string& path, Server::Route route) {
  if (rules.admit) {
    route.run = [admit = rules.admit, run = std::move(route.run)](const Request& request) {
      admit(request);
      return run(request);
    };
  }
  server.AddRoute(rules.path + path, std::move(route));
}

}  // namespace services
