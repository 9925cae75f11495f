#include "services/players/game_server.h"

namespace services {

namespace {

// What each player has gained in the last week and on the last day on which he played. A row of an earlier
// period is simply not asked for. The country is repeated here so that its top is read from an index.
constexpr Sql kTopTables = R"(
  CREATE TABLE gains (
    period TEXT NOT NULL,
    player_id TEXT NOT NULL REFERENCES players,
    start INTEGER NOT NULL,
    country TEXT NOT NULL,
    score REAL NOT NULL,
    PRIMARY KEY (period, player_id));
  CREATE INDEX gains_by_score ON gains (period, start, score DESC);
  CREATE INDEX gains_by_country ON gains (period, start, country, score DESC))";

// When the player reached that gain.
constexpr Sql kGainDates = R"(
  ALTER TABLE gains ADD COLUMN since INTEGER NOT NULL DEFAULT 0;
  DROP INDEX gains_by_score;
  DROP INDEX gains_by_country;
  CREATE INDEX gains_by_score ON gains (period, start, score DESC, since);
  CREATE INDEX gains_by_country ON gains (period, start, country, score DESC, since))";

// An earlier version did not note who reached a score first, and put the rivals first. Now they come second.
constexpr Sql kPlayersBeforeRivals =
    "UPDATE players SET score_since = 1 WHERE id IN (SELECT player_id FROM rivals)";

constexpr int64_t kTopPage = 20;

// Only scores above 0 are ranked; of equal ones the one that was reached first stands ahead. All statements
// take the same first parameters, of which each reads some: period, its start and country.
struct Ranking {
  Sql page;   // size, offset
  Sql own;    // player
  Sql ahead;  // score, since, row
};

constexpr Ranking kOfAllTime{
    R"(SELECT id AS player_id, score FROM players WHERE score > 0
       ORDER BY score DESC, score_since, rowid LIMIT ?4 OFFSET ?5)",
    "SELECT score, score_since AS since, rowid AS row FROM players WHERE id = ?4 AND score > 0",
    R"(SELECT (SELECT count(*) FROM players WHERE score > ?4) +
              (SELECT count(*) FROM players WHERE score = ?4 AND (score_since, rowid) < (?5, ?6)))"};
constexpr Ranking kOfAllTimeInCountry{
    R"(SELECT id AS player_id, score FROM players WHERE country = ?3 AND score > 0
       ORDER BY score DESC, score_since, rowid LIMIT ?4 OFFSET ?5)",
    R"(SELECT score, score_since AS since, rowid AS row FROM players
       WHERE id = ?4 AND country = ?3 AND score > 0)",
    R"(SELECT (SELECT count(*) FROM players WHERE country = ?3 AND score > ?4) +
              (SELECT count(*) FROM players
               WHERE country = ?3 AND score = ?4 AND (score_since, rowid) < (?5, ?6)))"};
constexpr Ranking kOfPeriod{
    R"(SELECT player_id, score FROM gains WHERE period = ?1 AND start = ?2 AND score > 0
       ORDER BY score DESC, since, rowid LIMIT ?4 OFFSET ?5)",
    R"(SELECT score, since, rowid AS row FROM gains
       WHERE period = ?1 AND player_id = ?4 AND start = ?2 AND score > 0)",
    R"(SELECT (SELECT count(*) FROM gains WHERE period = ?1 AND start = ?2 AND score > ?4) +
              (SELECT count(*) FROM gains
               WHERE period = ?1 AND start = ?2 AND score = ?4 AND (since, rowid) < (?5, ?6)))"};
constexpr Ranking kOfPeriodInCountry{
    R"(SELECT player_id, score FROM gains WHERE period = ?1 AND start = ?2 AND country = ?3 AND score > 0
       ORDER BY score DESC, since, rowid LIMIT ?4 OFFSET ?5)",
    R"(SELECT score, since, rowid AS row FROM gains
       WHERE period = ?1 AND player_id = ?4 AND start = ?2 AND country = ?3 AND score > 0)",
    R"(SELECT (SELECT count(*) FROM gains WHERE period = ?1 AND start = ?2 AND country = ?3 AND score > ?4) +
              (SELECT count(*) FROM gains WHERE period = ?1 AND start = ?2 AND country = ?3 AND score = ?4
                                            AND (since, rowid) < (?5, ?6)))"};

int64_t StartOfPeriod(std::string_view period, int64_t now) {
  if (period == "weekly") return StartOfWeek(now);
  if (period == "daily") return StartOfDay(now);
  throw Refusal(kBadField, "The field type names no period");
}

Json Top(Database& db, const Request& request, const Player& player, int64_t now) {
  const std::string period = request.Need("type"), country = request.Text("country");
  const bool isAllTime = period == "all_time";
  const int64_t start = isAllTime ? 0 : StartOfPeriod(period, now);
  LetRivalsPlay(db, now);
  const Ranking& ranking = isAllTime ? (country.empty() ? kOfAllTime : kOfAllTimeInCountry)
                                     : (country.empty() ? kOfPeriod : kOfPeriodInCountry);

  int64_t place = (std::clamp<int64_t>(request.Long("page"), 1, INT32_MAX) - 1) * kTopPage;
  Json top = db.Rows(ranking.page, period, start, country, kTopPage, place);
  for (size_t row = 0; row < top.Size(); ++row) top.FindAt(row)->Set("place", ++place);

  const Json own = db.Row(ranking.own, period, start, country, player.id);
  int64_t ownPlace = 0;
  if (!own.IsNull()) {
    const Json ahead =
        db.Value(ranking.ahead, period, start, country, own["score"], own["since"], own["row"]);
    ownPlace = ahead.AsLong() + 1;
  }
  return Json::Object(
      {{"top", top},
       {"player_stat",
        Json::Object({{"player_id", player.id}, {"place", ownPlace}, {"score", own["score"].AsDouble()}})}});
}

// The weeks that are over go into the scores of the rivals, who gain no more once they have won the story.
void AddPastWeeks(Database& db, int64_t thisWeek) {
  constexpr double kScoreOfWonStory = 1000;
  const int64_t grown = db.Run(R"(
    UPDATE players SET score_since = ?2,
      score = players.score + max(0, min(?1 - players.score, weekly * ((?2 - start) / ?3)))
    FROM rivals JOIN gains USING (player_id)
    WHERE id = player_id AND weekly > 0 AND period = 'weekly' AND start < ?2)",
                               kScoreOfWonStory, thisWeek, kSecondsInWeek);
  if (grown == 0) return;
  db.Run(R"(UPDATE rivals SET weekly = min(weekly, max(0, ?1 - score)), daily = min(daily, max(0, ?1 - score))
            FROM players WHERE id = player_id)",
         kScoreOfWonStory);
  db.Run(R"(UPDATE players SET data = json_set(data, '$.core_weekly_score', weekly)
            FROM rivals WHERE id = player_id)");
}

}  // namespace

// They gain the same in every period.
void LetRivalsPlay(Database& db, int64_t now) {
  AddPastWeeks(db, StartOfWeek(now));
  for (const char* period : {"weekly", "daily"}) {
    db.Run(R"(
      INSERT INTO gains
      SELECT ?1, id, ?2, country, iif(?1 = 'daily', daily, weekly), ?2
      FROM rivals CROSS JOIN players ON id = player_id
      WHERE true ON CONFLICT DO UPDATE SET start = excluded.start, score = excluded.score, since = excluded.since
      WHERE start != excluded.start)",
           period, StartOfPeriod(period, now));
  }
}

void CountGain(Database& db, const std::string& playerId, double gain, int64_t now) {
  for (const char* period : {"weekly", "daily"}) {
    db.Run(R"(
      INSERT INTO gains SELECT ?1, id, ?2, country, ?3, ?5 FROM players WHERE id = ?4
      ON CONFLICT DO UPDATE SET
        since = iif(start = excluded.start AND excluded.score = 0, since, excluded.since),
        score = max(-1e300, min(1e300, excluded.score + iif(start = excluded.start, score, 0))),
        start = excluded.start, country = excluded.country)",
           period, StartOfPeriod(period, now), gain, playerId, now);
  }
}

void AddTopCommands(Server& server, Area& area) {
  Database& db =
      server.Keep({"tops",
                   {kTopTables, kGainDates, kPlayersBeforeRivals},
                   {{"gains", "start", {}, "iif(period = 'weekly', 604800, 86400)"}, {"gains", "since"}}});
  area.FromPlayer("/top/get-timed-top", "player_id", {"player_id"},
                  [&db, &server](const Request& request, const Player& player) {
                    return Top(db, request, player, server.UnixSeconds());
                  });
}

}  // namespace services
