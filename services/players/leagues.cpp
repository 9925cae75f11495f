/*
 * Sorts players into leagues by score and shows a player the league he is in. A league is known by
 * its type and a number within that type; each player has at most one row, which ties him to both.
 * Activating puts him into the newest league of the type that fits his score, and asking for a
 * league reads its members by that row, best first.
 */
#include "services/players/game_server.h"

namespace services {

namespace {

// A league is a group of players of one type, which says in which range their scores lay when they joined.
constexpr Sql kLeagueTables = R"(
  CREATE TABLE league_members (
    player_id TEXT PRIMARY KEY REFERENCES players,
    type INTEGER NOT NULL,
    number INTEGER NOT NULL);
  CREATE INDEX league_members_by_league ON league_members (type, number))";

// The last league whose lower bound is reached wins, so they must come lowest first. With bounds
// 0, 100 and 500, a score of 250 gives the second and 9000 the third; one below every bound gets
// the first type.
int32_t LeagueTypeOf(const std::vector<PlayersSeed::League>& leagues, double score) {
  int32_t type = leagues.empty() ? 1 : leagues.front().type;
  for (const PlayersSeed::League& league : leagues) {
    if (score >= league.least) type = league.type;
  }
  return type;
}

// The newest league of the type, or a new one when that is full.
void JoinLeague(Database& db, const std::string& playerId, int32_t type, int32_t size) {
  // Whoever is in this type already keeps his league, however full it is. A change of type
  // replaces his row.
  if (!db.Row("SELECT 1 FROM league_members WHERE player_id = ? AND type = ?", playerId, type).IsNull())
    return;
  // No league of this type yet: max gives null, and counting starts at 1.
  const int64_t newest = db.Value("SELECT max(number) FROM league_members WHERE type = ?", type).AsLong(1);
  const int64_t members =
      db.Value("SELECT count(*) FROM league_members WHERE type = ? AND number = ?", type, newest).AsLong();
  // With a size of 50, the 50th player still joins the newest league and the next one opens
  // another.
  db.Run("INSERT OR REPLACE INTO league_members VALUES (?, ?, ?)", playerId, type,
         members < size ? newest : newest + 1);
}

}  // namespace

void AddLeagueCommands(Server& server, Area& area, const PlayersSeed& seed) {
  const Json bounds = engine::Write(seed.leagues);
  Database& db = server.Keep({"leagues", {kLeagueTables}, {}, [bounds](Database& db) {
                                // Rivals go into league 1 of their type, whatever leagueSize says.
                                // Those who have a row keep it.
                                db.Run(R"(
    INSERT OR IGNORE INTO league_members
    SELECT p.id, value ->> 'type', 1 FROM json_each(?) CROSS JOIN rivals JOIN players p ON p.id = player_id
    WHERE score BETWEEN value ->> 'start_bound' AND value ->> 'end_bound')",
                                       bounds);
                              }});

  area.FromPlayer(
      "/player/activate-leagues", "player_id", {"player_id", "score"},
      [&db, leagues = seed.leagues, size = seed.leagueSize](const Request& request, const Player& player) {
        JoinLeague(db, player.id, LeagueTypeOf(leagues, request.NeedDouble("score")), size);
        return Json::Object({{"success", true}});
      });

  area.Open("/player/get-league",
            [&db, &server, bounds, flags = engine::Write(seed.flagsDelta)](const Request& request) {
              const Json league = db.Row("SELECT type, number FROM league_members WHERE player_id = ?",
                                         request.Need("player_id"));
              if (league.IsNull()) throw Refusal(kUnknown, "This player is in no league");
              // Equal scores stand by who reached them first, then by id, so the order is the same
              // each time. PublicPlayers keeps it.
              const Json ids = db.Value(R"(
      SELECT json_group_array(id) FROM (SELECT id FROM league_members JOIN players ON id = player_id
                                        WHERE type = ? AND number = ? ORDER BY score DESC, score_since, id))",
                                        league["type"], league["number"]);
              // The next Monday at 0:00 UTC; asked at that very second, it is a full week ahead.
              return Json::Object({{"players", PublicPlayers(db, ids)},
                                   {"league_num", league["number"]},
                                   {"league_type", league["type"]},
                                   {"flags_delta", flags},
                                   {"leagues_boundaries", bounds},
                                   {"next_recalc_time", StartOfWeek(server.UnixSeconds()) + kSecondsInWeek}});
            });
}

}  // namespace services
