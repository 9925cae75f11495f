#pragma once
#include "engine/core/random.h"
#include "services/core/database.h"

namespace services {

// What everybody may know of a player. His private key is not part of it, so no answer carries it by mistake.
struct Player {
  std::string id;
  std::string nick, country, icon;
  double score = 0;
  Json data;  // the game's own

  static void Fields(auto& self, auto& field) {
    field("player_id", self.id);
    field("nick", self.nick);
    field("country", self.country);
    field("icon", self.icon);
    field("score", self.score);
    field("data", self.data);
  }
};

// The table "players", which all areas share: their own tables refer to it, and their queries join it.
class Players {
 public:
  Players(Database& db, engine::Random& chance);

  std::string Create(int64_t unixSeconds);  // a new one with a private key; returns his id
  std::optional<Player> Find(std::string_view id) const;
  // These refuse the request when there is no such player.
  Player Need(std::string_view id) const;
  std::string PrivateKey(std::string_view id) const;

 private:
  Database& db;
  engine::Random& chance;
};

}  // namespace services
