/*
 * Ranks the clans by all-time, weekly and daily score and answers the command that pages through
 * these tops. TurnPeriods starts a new day or week by resetting its top, takes over the seeded
 * players' scores by the week, and then notes the old places. Between the turns, Recount sets the
 * all-time score from the members, while AddGain adds to the other two. Listing and places share
 * one order, which must change everywhere together: the higher score, then the earlier since, then
 * the lower clan_id.
 */
#include "services/clans/world.h"

namespace services::clans {

namespace {

// Seeded players bring their clans what the game server's tops say that they gain in every period.
bool Turn(const World& world, const char* period, int64_t start) {
  // The stored start lets each period turn once. Before the first turn there is no row, so the
  // value is null and differs from the start.
  if (world.db.Value("SELECT start FROM clan_periods WHERE period = ?", period) == Json(start)) return false;
  world.db.Run("REPLACE INTO clan_periods VALUES (?, ?)", period, start);
  // This must come first: the update below reaches just the clans with rivals among their members,
  // and the others stay at 0.
  world.db.Run("UPDATE clan_tops SET score = 0, since = ? WHERE period = ?", start, period);
  world.db.Run(R"(
      UPDATE clan_tops SET score = gain
      FROM (SELECT clan_id AS clan, total(iif(?1 = 'daily', daily, weekly)) AS gain
            FROM rivals CROSS JOIN clan_members USING (player_id) WHERE role > 0 GROUP BY clan_id)
      WHERE clan_id = clan AND period = ?1)",
               period);
  return true;
}

// Those of the seeded players grow by the week.
void TakeOverScores(const World& world) {
  // The order counts: the rivals play, their scores are copied to clan_members, and Recount sums
  // up the copies.
  LetRivalsPlay(world.db, world.now);
  world.db.Run(
      "UPDATE clan_members SET score = players.score FROM players WHERE id = player_id AND is_seeded");
  const Json clans = world.db.Rows("SELECT id FROM clans WHERE NOT is_deleted");
  for (const Json& clan : clans.AsList()) Recount(world, clan["id"].AsLong());
}

Json TopPage(const World& world, const std::string& period, const std::string& country, int64_t offset) {
  if (country.empty()) {
    return world.db.Rows(
        R"(SELECT clan_id, score FROM clan_tops WHERE period = ?
           ORDER BY score DESC, since, clan_id LIMIT ? OFFSET ?)",
        period, kPageSize, offset);
  }
  return world.db.Rows(R"(SELECT clan_id, score FROM clan_tops WHERE period = ? AND country = ?
                          ORDER BY score DESC, since, clan_id LIMIT ? OFFSET ?)",
                       period, country, kPageSize, offset);
}

Json GetTop(const World& world, const Request& request) {
  const std::string& period = request.Need("type");
  if (period != "all_time" && period != "weekly" && period != "daily")
    throw Refusal(kBadField, "The field type names no period");
  const std::string country = CountryIn(request, "country");
  // The offset is the number of clans before this page, so the first row gets offset + 1.
  int64_t place = PageOffset(request);
  const Json rows = TopPage(world, period, country, place);
  Json top = Json::List();
  for (const Json& row : rows.AsList())
    top.Add(
        Json::Object({{"clan_id", row["clan_id"].AsText()}, {"score", row["score"]}, {"place", ++place}}));
  return Json::Object({{"top", top}, {"place", PlaceOf(world, request.Long("clan_id"), period, country)}});
}

}  // namespace

void TurnPeriods(const World& world) {
  // Within the same day this ends after one query, and the week is not looked at.
  if (!Turn(world, "daily", StartOfDay(world.now))) return;
  if (Turn(world, "weekly", StartOfWeek(world.now))) TakeOverScores(world);
  // After TakeOverScores, so that old_place already reflects the growth of the seeded players.
  world.db.Run(R"(
      UPDATE clans SET old_place = place
      FROM (SELECT clan_id, row_number() OVER (ORDER BY score DESC, since, clan_id) AS place FROM clan_tops
            WHERE period = 'all_time')
      WHERE id = clan_id AND old_place != place)");
}

void Recount(const World& world, int64_t clan) {
  const Json sums = world.db.Row(
      "SELECT count(*) AS members, total(score) AS score FROM clan_members WHERE clan_id = ? AND role > 0",
      clan);
  world.db.Run("UPDATE clans SET amount_users = ? WHERE id = ?", sums["members"], clan);
  // An unchanged score keeps its since. A new one would put the clan behind others with the same
  // score.
  world.db.Run(R"(UPDATE clan_tops SET score = ?1, since = ?2
                  WHERE clan_id = ?3 AND period = 'all_time' AND score != ?1)",
               sums["score"], world.now, clan);
}

void AddGain(const World& world, int64_t clan, double gain) {
  world.db.Run(R"(UPDATE clan_tops SET score = score + ?, since = ?
                  WHERE clan_id = ? AND period IN ('weekly', 'daily'))",
               gain, world.now, clan);
}

// 0 for a clan that is not in that top.
int64_t PlaceOf(const World& world, int64_t clan, std::string_view period, const std::string& country) {
  const Json own = world.db.Row(
      "SELECT score, since, country FROM clan_tops WHERE clan_id = ? AND period = ?", clan, period);
  if (own.IsNull() || (!country.empty() && country != own["country"].Text())) return 0;
  if (country.empty()) {
    // The clan counts itself among its equals, so the best gets 1. With scores 90, 70 and 70, the
    // later of the equals gets 1 + 2 = 3.
    return world.db
        .Value(R"(SELECT (SELECT count(*) FROM clan_tops WHERE period = ?1 AND score > ?2)
                       + (SELECT count(*) FROM clan_tops
                          WHERE period = ?1 AND score = ?2 AND (since, clan_id) <= (?3, ?4)))",
               period, own["score"], own["since"], clan)
        .AsLong();
  }
  return world.db
      .Value(R"(SELECT count(*) FROM clan_tops WHERE period = ?1 AND country = ?5 AND score >= ?2
                  AND (score > ?2 OR (since, clan_id) <= (?3, ?4)))",
             period, own["score"], own["since"], clan, country)
      .AsLong();
}

void AddTops(Commands& commands) { commands.Open("/top/get-top", GetTop); }

}  // namespace services::clans
