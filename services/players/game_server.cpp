/*
 * Runs the commands under /players that create a player, take in his reports and show players to
 * others. A report overwrites his record, and what his score has grown by goes on to CountGain,
 * from which the tops are read. PublicPlayers builds the view that others get, for the lookups
 * here and for the leagues. The tables are kept and the rivals seeded before leagues and tops are
 * added, as the first steps of those read the rivals.
 */
#include "services/players/game_server.h"

#include "engine/core/format.h"
#include "engine/data/content.h"
#include "engine/data/settings.h"
#include "services/players/commands.h"

namespace services {

namespace {

// What nobody else may know of a player, his accounts in social networks, and those whom nobody plays.
constexpr Sql kProfileTables = R"(
  CREATE TABLE player_secrets (player_id TEXT PRIMARY KEY REFERENCES players, token TEXT, crystals REAL);
  CREATE TABLE player_networks (
    player_id TEXT NOT NULL REFERENCES players,
    network TEXT NOT NULL,
    soc_id TEXT NOT NULL,
    PRIMARY KEY (player_id, network));
  CREATE INDEX player_networks_by_account ON player_networks (network, soc_id);
  CREATE TABLE rivals (player_id TEXT PRIMARY KEY REFERENCES players, weekly REAL, daily REAL))";

constexpr int32_t kMostNetworks = 10;
constexpr const char *kSender = "Player[player_id]", *kScore = "Player[score]";

// In two statements, as every first start waits for it.
void SeedRivals(Database& db, const Json& rivals, int64_t now) {
  // Rivals already stored stay as they are, so seeding again does not take back what they have
  // gained. With daysPlayed 3 and the clock at 1000000, created_at becomes 1000000 - 259200 =
  // 740800.
  db.Run(R"(
    INSERT OR IGNORE INTO players (id, private_key, created_at, nick, country, icon, score, data)
    SELECT value ->> 'id', lower(hex(randomblob(16))), ? - 86400 * (value ->> 'daysPlayed'),
           value ->> 'nick', value ->> 'country', json_object('t', 0, 'id', value ->> 'avatar'),
           value ->> 'score', json_object('core_weekly_score', value ->> 'weeklyGain')
    FROM json_each(?))",
         now, rivals);
  db.Run(R"(INSERT OR IGNORE INTO rivals
            SELECT value ->> 'id', value ->> 'weeklyGain', value ->> 'dailyGain' FROM json_each(?))",
         rivals);
}

// Null for a field that was not sent, which keeps what is stored.
Json SentText(const Request& request, const char* name, size_t least, size_t most) {
  if (!request.Has(name)) return {};
  // A field sent empty skips the length check and is stored as empty, so `least` binds only a text
  // that has something in it.
  return request.Text(name).empty() ? "" : request.Text(name, least, most);
}

// The present nick goes along to the check, so that a stored one which would be refused as new can
// still be sent again.
Json SentNick(const Request& request, const Player& player) {
  const char* field = "Player[nick]";
  return request.Text(field).empty() ? SentText(request, field, 0, 0)
                                     : request.Name(field, 3, 15, player.nick);
}

// The list sent replaces the stored one as a whole. Entries count from 0 without a gap: of 0, 1
// and 3 only the first two are stored, and a report with none clears the list.
void StoreNetworks(Database& db, const Request& request, const std::string& playerId) {
  db.Run("DELETE FROM player_networks WHERE player_id = ?", playerId);
  for (int32_t number = 0;; ++number) {
    const std::string entry = engine::Format("Player[soc][{0}]", number);
    if (!request.Has(entry + "[network]")) return;
    // Numbers 0 to 9 pass; an entry number 10 refuses the whole command, which also takes back the
    // deletion above.
    if (number == kMostNetworks) throw Refusal(kBadField, "These are too many networks");
    // Of two entries for one network the later one stays.
    db.Run("INSERT OR REPLACE INTO player_networks VALUES (?, ?, ?)", playerId,
           request.Need(entry + "[network]"), request.Need(entry + "[soc_id]"));
  }
}

Json UpdatePlayer(Database& db, const Request& request, const Player& player, int64_t now) {
  const double score = request.NeedDouble(kScore);
  // Without a row of secrets this is his first report. That has to be asked before the row is
  // written below.
  const bool hasArrived = request.Has("arrived") ||
                          db.Row("SELECT 1 FROM player_secrets WHERE player_id = ?", player.id).IsNull();
  const Json data = request.Parsed("Player[data]");
  // A JSON null that was sent would otherwise pass for a field that was not.
  if (request.Has("Player[data]") && !data.IsObject())
    throw Refusal(kBadField, "The field Player[data] is no object");
  // SQLite compares with the score from before this statement, so sending the same score again
  // keeps the time at which it was first reached. Equal scores are ranked by that time.
  db.Run(R"(UPDATE players SET nick = coalesce(?1, nick), icon = coalesce(?2, icon),
              country = coalesce(?3, country), data = coalesce(?4, data), score = ?5,
              score_since = iif(score = ?5, score_since, ?6) WHERE id = ?7)",
         SentNick(request, player), SentText(request, "Player[icon]", 1, 200),
         SentText(request, "Player[country]", 1, 8), data, score, now, player.id);
  db.Run("INSERT OR REPLACE INTO player_secrets VALUES (?, ?, ?)", player.id,
         request.Text("Player[and_token]"), request.Double("Player[crystals]"));
  StoreNetworks(db, request, player.id);
  if (hasArrived) db.Run("UPDATE players SET brought = ? WHERE id = ?", score, player.id);
  // `player` still holds the old score: 600 stored and 1000 sent count 400. A score he arrives
  // with counts 0. This comes after the update of his record, from which CountGain reads the
  // country.
  CountGain(db, player.id, hasArrived ? 0 : score - player.score, now);
  return Json::Object({{"score", score}, {"recalc_id", request.Text("recalc_id")}});
}

Json NeedList(const Request& request, const std::string& name) {
  request.Need(name + "[0]");
  return engine::Write(request.List(name));
}

}  // namespace

Json PublicPlayers(Database& db, const Json& ids) {
  // The key of json_each is the place in the list, and grouping folds repeats into the first: 7,
  // 3, 7 gives 7, 3. CROSS JOIN makes SQLite start from the list rather than from all players.
  return db.Rows(R"(
    SELECT p.id AS player_id, nick, country, icon, coalesce(m.type, 0) AS league, created_at AS time,
           score, data
    FROM json_each(?) AS asked
    CROSS JOIN players p ON p.id = asked.value
    LEFT JOIN league_members m ON m.player_id = p.id
    GROUP BY p.id ORDER BY min(asked.key))",
                 ids);
}

void AddPlayerCommands(Server& server) {
  const auto seed = engine::The<engine::Content>().ReadRecord<PlayersSeed>("servers/players.json");
  Database& db = server.Keep(
      {"profiles", {kProfileTables}, {}, [&server, rivals = engine::Write(seed.rivals)](Database& db) {
         SeedRivals(db, rivals, server.UnixSeconds());
       }});
  const std::string secret = engine::The<engine::Settings>().Text("game_server_secret");
  Area area(server, {"/players", [secret](const Signature& of) {
                       return of.randKey + of.fields + of.privateKey + secret;
                     }});

  area.Signed("/player/create", {}, [&server](const Request&) {
    const std::string id = server.GetPlayers().Create(server.UnixSeconds());
    return Json::Object({{"player_id", id}, {"privk", server.GetPlayers().PrivateKey(id)}});
  });

  // Games send the same "update_id" each time, so it tells nothing about repeats.
  area.FromPlayer("/player/update", kSender, {kSender, kScore},
                  [&db, &server](const Request& request, const Player& player) {
                    return UpdatePlayer(db, request, player, server.UnixSeconds());
                  });

  area.FromPlayer("/player/close-deal", "player_id", {"player_id"}, [](const Request&, const Player&) {
    return Json::Object({{"successful", false}});  // none of its own has been made
  });

  area.Open("/player/getByIds", [&db](const Request& request) {
    return Json::Object({{"players", PublicPlayers(db, NeedList(request, "player_ids"))}});
  });

  area.Open("/player/getBySoc", [&db](const Request& request) {
    // The aggregate gives an empty list when nothing matches. Several players may share an
    // account, and then all are listed.
    const Json ids = db.Value(R"(SELECT json_group_array(player_id) FROM player_networks
                                 WHERE network = ? AND soc_id IN (SELECT value FROM json_each(?)))",
                              request.Need("network"), NeedList(request, "soc_id"));
    return Json::Object({{"players", PublicPlayers(db, ids)}});
  });

  AddLeagueCommands(server, area, seed);
  AddTopCommands(server, area);
}

}  // namespace services
