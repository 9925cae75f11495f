#include "engine/data/digest.h"
#include "engine/data/settings.h"
#include "services/players/commands.h"

namespace services {

namespace {

// Whole saves that games have sent, by the name under which they were sent.
struct Saves {
  std::map<std::string, std::string> archives;  // in Base64
  std::vector<std::string> awaited;             // players whose saves are wanted, to look into a problem

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("archives", self.archives);
    field("awaited", self.awaited);
  }
};

enum class Status : int32_t { Error, NewState, Overwritten };

}  // namespace

void AddSaveCommands(Server& server) {
  auto& saves = server.Keep<Saves>("saves");
  const std::string secret = engine::The<engine::Settings>().Text("save_exchange_secret");

  server.Add("/state/check", [&saves](const Request& request) {
    const auto& awaited = saves->awaited;
    const bool isAwaited =
        std::find(awaited.begin(), awaited.end(), request.Need("player_id")) != awaited.end();
    return Json::Object({{"need_save", isAwaited}});
  });

  server.Add("/state/save", [&saves, secret](const Request& request) {
    const std::string &name = request.Need("state_meta[name]"),
                      &package = request.Need("state_meta[package_name]");
    request.CheckKey({request.Text("rand_key"), package, name, secret});
    std::string archive = engine::ToBase64(request.File("state_file").data);
    const bool isNew = saves.Change().archives.insert_or_assign(name, std::move(archive)).second;
    return Json::Object({{"status", isNew ? Status::NewState : Status::Overwritten}});
  });

  // The archive itself; nothing at all when there is none of this name.
  server.Add("/state/get-by-name", [&saves, secret](const Request& request) {
    const std::string &name = request.Need("state_meta[name]"),
                      &package = request.Need("state_meta[package_name]");
    request.CheckKey({request.Text("rand_key"), name, package, secret});
    const auto at = saves->archives.find(name);
    return Answer::Bytes(at == saves->archives.end() ? "" : engine::FromBase64(at->second).value_or(""));
  });
}

}  // namespace services
