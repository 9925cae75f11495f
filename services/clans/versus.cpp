/*
 * Runs the battle phases in which a clan and up to two opponents collect stars on the points of a
 * map. MapFor gives a clan its open map or makes a new one; there StartBattle takes energy and
 * FinishBattle turns a result into stars. StandingsOn works out totals, bonuses and places afresh
 * from map_stars at each call. Settle fixes the places in the prizes and marks the map, which then
 * stays for its results until it closes. Claiming the last prize can bring that closing forward.
 */
#include <numeric>

#include "services/clans/world.h"

namespace services::clans {

namespace {

enum class PrizeStatus : int32_t { Available, Taken, NotAvailable };

// ---- Standings ----

struct Standing {
  int64_t clan = 0;
  bool isGuest = false;
  std::vector<int64_t> stars;  // by point
  std::vector<size_t> held;    // the points on which it has more than every other clan
  // The total leaves the bonus out; the place is decided by the sum of both.
  int64_t total = 0, bonus = 0;
  int32_t place = 0;
};

// Rows of "point" and "stars", as a list by point.
std::vector<int64_t> StarsByPoint(const World& world, const Json& rows) {
  // One entry for each point in the rules, so that the lists of all clans can be compared by
  // index. Points without a row stay 0, and rows for points that the rules do not have are
  // dropped.
  std::vector<int64_t> stars(world.seed.versus.pointsScore.size());
  for (const Json& row : rows.AsList()) {
    if (const auto point = size_t(row["point"].AsLong()); point < stars.size())
      stars[point] = row["stars"].AsLong();
  }
  return stars;
}

int64_t SumOf(const std::vector<int64_t>& stars) { return std::reduce(stars.begin(), stars.end()); }

// Needs the stars of all clans, since a point goes to the one clan that leads on it.
void AwardPoints(const ClanSeed::Versus& rules, std::vector<Standing>& all) {
  for (size_t point = 0; point < std::min(rules.pointsScore.size(), rules.pointBonus.size()); ++point) {
    for (Standing& one : all) {
      auto keepsUp = [&](const Standing& other) { return other.stars[point] >= one.stars[point]; };
      // The clan itself is counted too, so more than 1 means that another has at least as many
      // stars. With 5, 3 and 2 stars the first clan holds the point; with 5, 5 and 2 nobody does.
      if (std::ranges::count_if(all, keepsUp) > 1) continue;
      one.held.push_back(point);
      one.bonus += rules.pointBonus[point];
    }
  }
}

// By seat. Of two clans with the same result, the earlier seat has the better place.
std::vector<Standing> StandingsOn(const World& world, int64_t map) {
  std::vector<Standing> all;
  const Json seats =
      world.db.Rows("SELECT clan_id, is_guest FROM map_clans WHERE map_id = ? ORDER BY seat", map);
  for (const Json& seat : seats.AsList()) {
    Standing& one = all.emplace_back(Standing{seat["clan_id"].AsLong(), seat["is_guest"].AsBool()});
    // Stars are summed by clan and not by its present members, so those of a player who has left
    // still count.
    one.stars = StarsByPoint(world, world.db.Rows(R"(SELECT point, sum(stars) AS stars FROM map_stars
                                                     WHERE map_id = ? AND clan_id = ? GROUP BY point)",
                                                  map, one.clan));
    one.total = SumOf(one.stars);
  }
  AwardPoints(world.seed.versus, all);
  for (Standing& one : all) {
    // A place is 1 plus the number of clans ahead. Within one vector a lower address is an earlier
    // seat, so no two clans share a place: results of 30, 42 and 30 give the places 2, 1 and 3.
    one.place = 1 + int32_t(std::ranges::count_if(all, [&](const Standing& other) {
                  const int64_t lead = other.total + other.bonus - one.total - one.bonus;
                  return lead > 0 || (lead == 0 && &other < &one);
                }));
  }
  return all;
}

// The flag changes just clans_total. The places count the bonuses in either case, so without them
// a clan may stand above one with a higher total.
Json StandingsAnswer(const World& world, const std::vector<Standing>& all, int64_t own, bool withBonuses) {
  Json answer = Json::Object({{"point_bonus", engine::Write(world.seed.versus.pointBonus)}});
  for (const Standing& one : all) {
    const std::string id = std::to_string(one.clan);
    answer.At("clans_points").Set(id, engine::Write(one.stars));
    answer.At("clans_total").Set(id, one.total + (withBonuses ? one.bonus : 0));
    answer.At("places").Set(id, one.place);
    if (one.clan == own) answer.Set("player_clan_points", engine::Write(one.held));
  }
  return answer;
}

// Lists the present members with the stars they won for this clan. Their sum can be below the
// clan's total, which also holds the stars of those who have left.
void AddPlayerTables(const World& world, int64_t map, int64_t clan, Json& info) {
  const Json members =
      world.db.Rows("SELECT player_id FROM clan_members WHERE clan_id = ? AND role > 0", clan);
  for (const Json& member : members.AsList()) {
    const std::string& id = member["player_id"].Text();
    const std::vector<int64_t> stars = StarsByPoint(
        world,
        world.db.Rows("SELECT point, stars FROM map_stars WHERE map_id = ? AND clan_id = ? AND player_id = ?",
                      map, clan, id));
    info.At("players_points").Set(id, engine::Write(stars));
    info.At("players_points_total").Set(id, SumOf(stars));
  }
}

void AddBoss(const ClanSeed::Versus& rules, const std::vector<Standing>& all, Json& info) {
  // The id counts from 1 and the stars from 0, so boss 3 is found at index 2. An id of 0 means
  // that there is no boss.
  if (rules.bossPoint < 1 || size_t(rules.bossPoint) > rules.pointsScore.size()) return;
  info.Set("boss_id", std::to_string(rules.bossPoint));
  for (const Standing& one : all)
    info.At("boss_damage")
        .Set(std::to_string(one.clan), std::to_string(one.stars[size_t(rules.bossPoint - 1)]));
}

void AwardVictoryBadge(const World& world, int64_t clan, int64_t date) {
  const ClanSeed::Versus& rules = world.seed.versus;
  // The first victory inserts level 1 and later ones raise it. At the highest level the WHERE
  // stops the update, RETURNING gives no row, and nothing is posted to the chat.
  const Json badge = world.db.Row(R"(
      INSERT INTO clan_badges VALUES (?, ?, 1) ON CONFLICT DO UPDATE SET level = level + 1 WHERE level < ?
      RETURNING badge_id, level)",
                                  clan, rules.victoryBadge, rules.victoryBadgeLevels);
  if (!badge.IsNull()) Post(world, clan, ChatType::ClanBadge, "", badge, date);
}

// The results stay for as long as a prize waits, within their limits.
void CloseWhenClaimed(const World& world, int64_t map, int64_t date) {
  // Closing can only move forward in time towards the end of the battle, never further away. With
  // an end at 1000, leastResults of 100 and closes at 1500, a last claim at 1050 gives 1100 and
  // one at 1300 gives 1300.
  world.db.Run(R"(UPDATE maps SET closes = min(closes, max(end_time + ?1, ?2))
                  WHERE id = ?3 AND NOT EXISTS (SELECT 1 FROM map_prizes WHERE map_id = ?3 AND NOT is_claimed))",
               world.seed.versus.leastResults, date, map);
}

// ---- Energy ----

// Each map begins with full energy and all refills.
struct Energy {
  Energy(const World& world, int64_t map, std::string playerId)
      : world(world), rules(world.seed.versus), map(map), playerId(std::move(playerId)) {
    // The member is read through this, because the parameter of the same name has been moved from.
    // A player without a row gets the defaults below: full energy and all refills.
    const Json row =
        world.db.Row("SELECT * FROM map_energy WHERE map_id = ? AND player_id = ?", map, this->playerId);
    since = row["since"].AsLong(world.now);
    buysLeft = row["buys_left"].AsInt(rules.buysLeft);
    // Energy grows by the clock and is worked out on loading. With a unit every 600 seconds, at
    // most 5, and 2 stored since 1000, the time 2500 gives 2 more units: amount is 4 and since
    // moves to 2200, which keeps the 300 seconds already waited.
    const int64_t grown = (world.now - since) / rules.energyEvery;
    amount = std::min<int64_t>(rules.mostEnergy, row["energy"].AsLong(rules.mostEnergy) + grown);
    // While the energy is full no time is saved up, so the first unit spent begins to grow back
    // from now.
    since = IsFull() ? world.now : since + grown * rules.energyEvery;
  }
  bool IsFull() const { return amount == rules.mostEnergy; }
  // Nothing is stored before this call; commands that just show the energy leave the row as it is.
  void Keep() const {
    world.db.Run("REPLACE INTO map_energy VALUES (?, ?, ?, ?, ?)", map, playerId, amount, since, buysLeft);
  }
  Json Write() const {
    return Json::Object(
        {{"energy", amount},
         {"max_energy", rules.mostEnergy},
         {"regen", IsFull() ? -1 : since + rules.energyEvery},
         {"buys_left", buysLeft},
         {"full_regen_time", IsFull() ? -1 : since + (rules.mostEnergy - amount) * rules.energyEvery}});
  }
  Json AsAnswer() const { return Json::Object({{"energy", Write()}}); }

  const World& world;
  const ClanSeed::Versus& rules;
  int64_t map;
  std::string playerId;
  int64_t amount = 0;
  int64_t since = 0;  // when the next unit began to grow
  int32_t buysLeft = 0;
};

// ---- Commands ----

Map RunningMap(const World& world, const Member& member) {
  member.Need(Role::Member);
  // MapFor also returns a settled map that is still open for its results, hence the check that
  // follows.
  const Map map = MapFor(world, member.clan);
  if (map.isSettled) throw Refusal(kForbidden, "The battle phase is over");
  return map;
}

// The map pays for the place of his clan. Who has gone over to another one since finds his prize in the
// calendar, which names the place.
PrizeStatus StatusOfPrize(const World& world, int64_t map, const Member& member) {
  const Json prize = world.db.Row(
      "SELECT place, is_claimed FROM map_prizes WHERE map_id = ? AND player_id = ?", map, member.id);
  if (prize["is_claimed"].AsBool()) return PrizeStatus::Taken;
  // Without a prize row the place is null and equals no number. PlaceOn gives 0 for a clan that is
  // not on the map, which matches no prize either, as places begin at 1.
  const bool isForThisClan = prize["place"] == Json(PlaceOn(world, map, member.clan));
  return isForThisClan ? PrizeStatus::Available : PrizeStatus::NotAvailable;
}

Json GetMapInfo(const World& world, const Request&, const Member& member) {
  member.Need(Role::Member);
  const ClanSeed::Versus& rules = world.seed.versus;
  const Map map = MapFor(world, member.clan);
  const std::vector<Standing> all = StandingsOn(world, map.id);
  Json info = Json::Object({{"points", StandingsAnswer(world, all, member.clan, false)},
                            {"results", StandingsAnswer(world, all, member.clan, true)},
                            {"energy", Energy(world, map.id, member.id).Write()},
                            {"battle_finished", int32_t(map.isSettled)},
                            {"event_id", map.id},
                            {"end_time", map.end},
                            {"points_score", engine::Write(rules.pointsScore)},
                            {"reward_available", StatusOfPrize(world, map.id, member)},
                            {"min_stars", rules.minStars}});
  AddPlayerTables(world, map.id, member.clan, info);
  AddBoss(rules, all, info);
  return Json::Object({{"info", info}});
}

Json StartBattle(const World& world, const Request& request, const Member& member) {
  const std::string id = NeedText(request, "battle_id", 64);
  const Map map = RunningMap(world, member);
  // The insert comes before the energy, so a repeated battle_id is refused without costing a unit.
  if (!world.db.Run("INSERT OR IGNORE INTO map_battles (player_id, id, map_id, clan_id) VALUES (?, ?, ?, ?)",
                    member.id, id, map.id, member.clan)) {
    throw Refusal(kConflict, "This battle has been started before");
  }
  Energy energy(world, map.id, member.id);  // every battle costs one, whatever its "spend_energy" says
  if (energy.amount == 0) throw Refusal(kForbidden, "You have no energy");
  --energy.amount;
  energy.Keep();
  return energy.AsAnswer();
}

Json FinishBattle(const World& world, const Request& request, const Member& member) {
  const ClanSeed::Versus& rules = world.seed.versus;
  // The upper bound makes the point a valid index into pointsScore further down. With an empty
  // list the range is 0 to -1, and each number is refused.
  const auto point = size_t(NeedWithin(request, "point_id", 0, std::ssize(rules.pointsScore) - 1));
  const bool isWon = NeedWithin(request, "result", 0, 1) == 1;
  const int64_t score = request.Has("score") ? NeedWithin(request, "score", 0, rules.mostBattleScore) : 0;
  const std::string& id = request.Need("battle_id");
  const Json battle = world.db.Row("SELECT * FROM map_battles WHERE player_id = ? AND id = ?", member.id, id);
  if (battle.IsNull()) throw Refusal(kUnknown, "There is no such battle");
  if (battle["is_finished"].AsBool()) throw Refusal(kConflict, "This battle has been finished before");
  // The battle belongs to the clan for which it was started; a player who has changed clans since
  // cannot finish it for the new one.
  member.NeedIn(battle["clan_id"].AsLong(), Role::Member);
  const Map map = RunningMap(world, member);
  // If the old map has closed meanwhile, MapFor has given the clan another one, on which this
  // battle must not count.
  if (map.id != battle["map_id"].AsLong()) throw Refusal(kForbidden, "The battle phase is over");

  world.db.Run("UPDATE map_battles SET is_finished = 1 WHERE player_id = ? AND id = ?", member.id, id);
  // The score counts in defeat too, the point's own value just for a victory. With a score of 30
  // on a point worth 50, a victory brings 80 stars and a defeat 30.
  AddStars(world, map.id, member, point, score + (isWon ? rules.pointsScore[point] : 0));
  return Energy(world, map.id, member.id).AsAnswer();
}

Json BuyEnergy(const World& world, const Request&, const Member& member) {
  Energy energy(world, RunningMap(world, member).id, member.id);
  if (energy.buysLeft == 0) throw Refusal(kForbidden, "There is no refill left");
  --energy.buysLeft;
  // The since that is kept with this may lie in the past. The next load finds full energy and sets
  // it to that moment.
  energy.amount = energy.rules.mostEnergy;
  energy.Keep();
  return energy.AsAnswer();
}

Json GrabReward(const World& world, const Request&, const Member& member) {
  member.Need(Role::Member);
  // FindMap and not MapFor, since asking for a prize must not start a new map. With no prize to
  // take, the answer is false and not a refusal.
  const std::optional<Map> map = FindMap(world, member.clan);
  return Outcome(map && StatusOfPrize(world, map->id, member) == PrizeStatus::Available &&
                 ClaimPrize(world, map->id, member.id));
}

// The two clans nearest in score that are free, or seeded: those may stand on several maps.
Json OpponentsOf(const World& world, int64_t clan) {
  // A clan is a guest if its own map is still open or if it has no real player. A guest takes a
  // seat here, but its map_id stays as it is. Fewer than two rows come back when too few clans
  // qualify.
  return world.db.Rows(R"(
      SELECT clans.id, coalesce(closes, 0) > ?2
          OR NOT EXISTS (SELECT 1 FROM clan_members WHERE clan_id = clans.id AND is_seeded = 0) AS is_guest
      FROM clan_tops CROSS JOIN clans ON clans.id = clan_id LEFT JOIN maps ON maps.id = map_id
      WHERE period = 'all_time' AND clans.id != ?1 AND (is_seeded OR coalesce(closes, 0) <= ?2)
      ORDER BY abs(score - (SELECT score FROM clan_tops WHERE clan_id = ?1 AND period = 'all_time')), clans.id
      LIMIT 2)",
                       clan, world.now);
}

}  // namespace

// Gives the clan's latest map even after it has closed; callers that need an open one must compare
// closes themselves.
std::optional<Map> FindMap(const World& world, int64_t clan) {
  const Json row =
      world.db.Row("SELECT * FROM maps WHERE id = (SELECT map_id FROM clans WHERE id = ?)", clan);
  return row.IsNull() ? std::nullopt : std::optional(engine::Read<Map>(row));
}

Map MapFor(const World& world, int64_t clan) {
  if (const auto map = FindMap(world, clan); map && world.now < map->closes) return *map;
  const ClanSeed::Versus& rules = world.seed.versus;
  const int64_t end = world.now + rules.battlePhase;
  // Games know a map by its id, also one that they have met on another server. So each begins somewhere else.
  constexpr int32_t kLeastFirst = 1'000'000, kMostFirst = 900'000'000;
  // The first map gets a random id from the range, each later one the highest such id plus 1.
  // Closes starts at the latest moment allowed, and CloseWhenClaimed can only shorten it.
  const auto map = engine::Read<Map>(world.db.Row(
      R"(INSERT INTO maps (id, start_time, end_time, closes, last_attack)
         VALUES (coalesce((SELECT max(id) + 1 FROM maps WHERE id >= ?4), ?5), ?1, ?2, ?3, ?1) RETURNING *)",
      world.now, end, end + rules.mostResults, kLeastFirst, world.chance.Range(kLeastFirst, kMostFirst)));
  Json seats = OpponentsOf(world, clan);
  // The clan itself takes seat 0, which wins ties. Its entry has no is_guest, which reads as
  // false, so it always gets the new map as its own.
  seats.Insert(0, Json::Object({{"id", clan}}));
  for (size_t seat = 0; seat < seats.Size(); ++seat) {
    const int64_t id = seats[seat]["id"].AsLong();
    const bool isGuest = seats[seat]["is_guest"].AsBool();
    world.db.Run("INSERT INTO map_clans VALUES (?, ?, ?, ?)", map.id, seat, id, isGuest);
    if (isGuest) continue;
    // This has to happen before map_id is overwritten, because FindMap reaches the old map through
    // that field alone.
    CatchUp(world, id);  // its last map may still owe prizes
    world.db.Run("UPDATE clans SET map_id = ? WHERE id = ?", map.id, id);
  }
  return map;
}

// Adds to what the player already has on this point, booked under the clan in member.
void AddStars(const World& world, int64_t map, const Member& member, size_t point, int64_t stars) {
  world.db.Run(
      "INSERT INTO map_stars VALUES (?1, ?2, ?3, ?4, ?5) ON CONFLICT DO UPDATE SET stars = stars + ?5", map,
      member.clan, member.id, point, stars);
}

int32_t PlaceOn(const World& world, int64_t map, int64_t clan) {
  for (const Standing& one : StandingsOn(world, map)) {
    if (one.clan == clan) return one.place;
  }
  return 0;
}

void Settle(const World& world, const Map& map) {
  for (const Standing& one : StandingsOn(world, map.id)) {
    // The total without bonus must be above 0, so a map on which nobody won stars gives no badge,
    // although the seats still yield a first place. Guests can win the badge, but the next line
    // keeps them from prizes.
    if (one.place == 1 && one.total > 0) AwardVictoryBadge(world, one.clan, map.end);
    if (one.isGuest) continue;
    // Prizes go to real players who are members now and whose stars for this clan, over all
    // points, reach minStars. With a minimum of 100, 60 on one point and 50 on another are enough.
    // The place is stored, so later changes do not touch it.
    world.db.Run(R"(
        INSERT OR IGNORE INTO map_prizes (map_id, player_id, place)
        SELECT ?1, player_id, ?2 FROM clan_members member WHERE clan_id = ?3 AND is_seeded = 0 AND role > 0
          AND (SELECT total(stars) FROM map_stars
               WHERE map_id = ?1 AND clan_id = ?3 AND player_id = member.player_id) >= ?4)",
                 map.id, one.place, one.clan, world.seed.versus.minStars);
  }
  world.db.Run("UPDATE maps SET is_settled = 1 WHERE id = ?", map.id);
  // Must follow the inserts: with no prize waiting, the map closes leastResults after its end, and
  // before the inserts that would hold for each map.
  CloseWhenClaimed(world, map.id, map.end);
}

bool ClaimPrize(const World& world, int64_t map, const std::string& playerId) {
  // The condition on is_claimed lets a prize be claimed once; a second call changes no row and
  // returns false.
  if (!world.db.Run(
          "UPDATE map_prizes SET is_claimed = 1 WHERE map_id = ? AND player_id = ? AND NOT is_claimed", map,
          playerId)) {
    return false;
  }
  CloseWhenClaimed(world, map, world.now);
  return true;
}

// Through FromPlayer, each of these handlers gets a Member whose clan Arrive has already caught
// up.
void AddVersus(Commands& commands) {
  commands.FromPlayer("/battle/get-info", GetMapInfo);
  commands.FromPlayer("/battle/start", StartBattle);
  commands.FromPlayer("/battle/finish", FinishBattle);
  commands.FromPlayer("/battle/buy-energy", BuyEnergy);
  commands.FromPlayer("/battle/grab-reward", GrabReward);
}

}  // namespace services::clans
