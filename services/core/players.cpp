#include "services/core/players.h"

#include <random>

#include "engine/data/digest.h"
#include "services/core/request.h"

namespace services {

namespace {

constexpr Sql kPlayersTable = R"(
  CREATE TABLE players (
    id TEXT PRIMARY KEY NOT NULL,
    private_key TEXT NOT NULL,
    created_at INTEGER NOT NULL,
    nick TEXT NOT NULL DEFAULT '',
    country TEXT NOT NULL DEFAULT '',
    icon TEXT NOT NULL DEFAULT '',
    score REAL NOT NULL DEFAULT 0,
    data JSON TEXT NOT NULL DEFAULT '{}');
  CREATE INDEX players_by_score ON players (score DESC);
  CREATE INDEX players_by_country ON players (country, score DESC))";

// Of equal scores the one that was reached first stands ahead.
constexpr Sql kScoreDates = R"(
  ALTER TABLE players ADD COLUMN score_since INTEGER NOT NULL DEFAULT 0;
  DROP INDEX players_by_score;
  DROP INDEX players_by_country;
  CREATE INDEX players_by_score ON players (score DESC, score_since);
  CREATE INDEX players_by_country ON players (country, score DESC, score_since))";

// What a player had won when he came, for the first time or from another server. It is no gain of that day.
constexpr Sql kBroughtScores = "ALTER TABLE players ADD COLUMN brought REAL NOT NULL DEFAULT 0";

// Not from the servers' chance, which a seed makes known.
std::string NewPrivateKey() {
  std::random_device device;
  std::string bytes(16, '\0');
  for (char& byte : bytes) byte = char(device());
  return engine::ToHex(bytes);
}

Refusal UnknownPlayer() { return Refusal(kUnknown, "There is no such player"); }

}  // namespace

Players::Players(Database& db, engine::Random& chance) : db(db), chance(chance) {
  db.Declare({"players",
              {kPlayersTable, kScoreDates, kBroughtScores},
              {{"players", "created_at"}, {"players", "score_since"}}});
}

// Ids are drawn, not counted: games keep theirs when a database begins anew, and should not meet a namesake.
std::string Players::Create(int64_t unixSeconds) {
  while (true) {
    const std::string id = std::to_string(chance.Range(100'000'000, 1'000'000'000));
    const int64_t added =
        db.Run("INSERT OR IGNORE INTO players (id, private_key, created_at) VALUES (?, ?, ?)", id,
               NewPrivateKey(), unixSeconds);
    if (added > 0) return id;
  }
}

std::optional<Player> Players::Find(std::string_view id) const {
  const Json row =
      db.Row("SELECT id AS player_id, nick, country, icon, score, data FROM players WHERE id = ?", id);
  if (row.IsNull()) return std::nullopt;
  return engine::Read<Player>(row);
}

Player Players::Need(std::string_view id) const {
  if (std::optional<Player> player = Find(id)) return *player;
  throw UnknownPlayer();
}

std::string Players::PrivateKey(std::string_view id) const {
  const Json key = db.Value("SELECT private_key FROM players WHERE id = ?", id);
  if (key.IsNull()) throw UnknownPlayer();
  return key.Text();
}

}  // namespace services
