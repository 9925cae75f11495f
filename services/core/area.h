#pragma once
#include "services/core/server.h"

namespace services {

// What the digest in a request's field "key" is made of.
struct Signature {
  std::string fields;      // those that the command names, in a row and as they were sent
  std::string randKey;     // the request's field "rand_key"
  std::string privateKey;  // of the sender; "" for a command without one
};

// One of the servers. It says once how requests prove who sent them; a command then only names its fields.
//
//   Database& db = server.Keep({"clans", {kTables}});
//   Area clans(server, {.path = "/clans", .signedText = [secret](const Signature& of) {
//                         return of.fields + of.randKey + of.privateKey + secret; }});
//
//   clans.FromPlayer("/clan/delete", "admin_id", {"admin_id", "clan_id"},
//                    [&db](const Request& request, const Player& admin) {
//     if (!db.Run("DELETE FROM clans WHERE id = ? AND admin = ?", request.NeedLong("clan_id"), admin.id))
//       throw Refusal(kForbidden, "This is not your clan");
//     return Json::Object({{"successful", true}});
//   });
//
// The commands stay with the server when the area has gone.
class Area {
 public:
  using FieldNames = std::vector<std::string>;
  using PlayerCommand = std::function<Answer(const Request&, const Player& sender)>;
  struct Rules {
    std::string path;                                         // before that of each command
    std::function<std::string(const Signature&)> signedText;  // its MD5 is the key
    std::function<void(const Request&)> admit;  // what every command checks beside; it throws a Refusal
  };

  Area(Server& server, Rules rules) : server(server), rules(std::move(rules)) {}

  void Open(const std::string& path, Server::Command command);                       // for anybody
  void Signed(const std::string& path, FieldNames fields, Server::Command command);  // for any of our games
  // For the player whose id stands in the field `sender`, and nobody else.
  void FromPlayer(const std::string& path, const std::string& sender, FieldNames fields,
                  PlayerCommand command);

 private:
  void Add(const std::string& path, Server::Route route);
  Server::Route SignedRoute(const std::string& sender, FieldNames fields, Server::Command command) const;

  Server& server;
  Rules rules;
};

}  // namespace services
