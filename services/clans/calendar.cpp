/*
 * Tells players which clan battles were, are and will be, and lets them claim the prizes they are
 * owed. Real maps come from the database; where there is none, phases are computed from a schedule
 * anchored at firstStart. GetEvents picks the current event and the next start, and History and
 * CalendarAnswer fill in the past and the future around it. The two prize commands share one
 * check.
 */
#include "services/clans/world.h"

namespace services::clans {

namespace {

constexpr int32_t kVersusEvent = 0;

Json EventItem(int64_t id, int64_t start, int64_t end, int32_t place = 0, bool owesPrize = false) {
  return Json::Object({{"event_type", kVersusEvent},
                       {"event_id", id},
                       {"got_reward", !owesPrize},
                       {"place", place},
                       {"start_date", start},
                       {"end_date", end},
                       {"additional_data", Json::Object()}});
}

// A battle phase for which there is no map. Its id is below 0, so it is never that of one.
Json Scheduled(const World& world, int64_t start) {
  const int64_t length = world.seed.versus.battlePhase;
  // With a length of 100, a start of 250 gives -1 - 2 = -3. The extra 1 keeps a start below 100
  // from giving 0.
  return EventItem(-1 - start / length, start, start + length);
}

int64_t ScheduledStart(const World& world, int64_t moment) {
  const int64_t length = world.seed.versus.battlePhase;
  // The scheduled start at or before the moment. The second modulo is for moments before
  // firstStart, where the first one can be negative: with length 100, firstStart 1030 and moment
  // 1000, -30 becomes 70, and the start is 930.
  return moment - ((moment - world.seed.calendar.firstStart) % length + length) % length;
}

// The newest first: the last maps of his clan and every one that owes him a prize, then the schedule's.
Json History(const World& world, const Member& member, int64_t before) {
  const int64_t clan = member.Is(Role::Member) ? member.clan : 0;
  // UNION lists a map once even if it is both recent and owed. The limit holds only for the clan's
  // maps, so unclaimed prizes can make the list longer than calendar.ended.
  const Json maps = world.db.Rows(R"(
      SELECT id, start_time, end_time, place, NOT is_claimed AS owes_prize
      FROM maps LEFT JOIN map_prizes ON map_id = id AND player_id = ?1
      WHERE id IN (SELECT map_id FROM map_prizes WHERE player_id = ?1 AND is_claimed = 0
                   UNION SELECT * FROM (SELECT map_id FROM map_clans JOIN maps ON id = map_id
                                        WHERE clan_id = ?2 AND is_guest = 0 AND is_settled
                                        ORDER BY map_id DESC LIMIT ?3))
      ORDER BY end_time DESC)",
                                  member.id, clan, world.seed.calendar.ended);
  Json history = Json::List();
  for (const Json& row : maps.AsList()) {
    const auto map = engine::Read<Map>(row);
    const int32_t place = row["place"].IsNull() ? PlaceOn(world, map.id, clan) : row["place"].AsInt();
    history.Add(EventItem(map.id, map.start, map.end, place, row["owes_prize"].AsBool()));
    before = std::min(before, map.start);
  }
  // Fills up from the earliest start found. Each step goes back one phase before adding, so a
  // scheduled phase ends no later than that start.
  for (int64_t start = ScheduledStart(world, before);
       std::cmp_less(history.Size(), world.seed.calendar.ended);)
    history.Add(Scheduled(world, start -= world.seed.versus.battlePhase));
  return history;
}

Json CalendarAnswer(const World& world, const Json& history, const Json& current, int64_t next,
                    int64_t pause) {
  Json future = Json::List();
  // With next 1000, a phase of 100 and a pause of 20, these start at 1000, 1120 and so on.
  for (int32_t i = 0; i < world.seed.calendar.coming; ++i)
    future.Add(Scheduled(world, next + i * (world.seed.versus.battlePhase + pause)));
  return Json::Object({{"history", history}, {"current_event", current}, {"future_events", future}});
}

// A member sees the maps of his clan; while their results stay, none runs. Others see the schedule.
Json GetEvents(const World& world, const Request&, const Member& member) {
  const ClanSeed::Versus& rules = world.seed.versus;
  if (!member.Is(Role::Member)) {
    const int64_t start = ScheduledStart(world, world.now);
    return CalendarAnswer(world, History(world, member, start), Json::List({Scheduled(world, start)}),
                          start + rules.battlePhase, 0);
  }
  const Map map = MapFor(world, member.clan);
  Json current = Json::List();
  if (!map.isSettled) current.Add(EventItem(map.id, map.start, map.end, PlaceOn(world, map.id, member.clan)));
  // After a settled map the next one is expected when it closes; otherwise at its end plus the
  // shortest stay of the results.
  return CalendarAnswer(world, History(world, member, map.start), current,
                        map.isSettled ? map.closes : map.end + rules.leastResults, rules.leastResults);
}

bool IsPrizeClaimed(const World& world, const Request& request, const Member& member) {
  const Json isClaimed =
      world.db.Value("SELECT is_claimed FROM map_prizes WHERE map_id = ? AND player_id = ?",
                     request.NeedLong("event_id"), member.id);
  // No row means that this player was never owed a prize for the map, which differs from one
  // already claimed.
  if (isClaimed.IsNull()) throw Refusal(kUnknown, "No such event owes you a prize");
  return isClaimed.AsBool();
}

Json CheckEventReward(const World& world, const Request& request, const Member& member) {
  return Outcome(IsPrizeClaimed(world, request, member), "got_reward");
}

Json ClaimEventReward(const World& world, const Request& request, const Member& member) {
  if (IsPrizeClaimed(world, request, member)) throw Refusal(kConflict, "The prize has been claimed before");
  return Outcome(ClaimPrize(world, request.NeedLong("event_id"), member.id));
}

}  // namespace

void AddCalendar(Commands& commands) {
  commands.FromPlayer("/events/get", GetEvents);
  commands.FromPlayer("/events/check-reward", CheckEventReward);
  commands.FromPlayer("/events/event-reward", ClaimEventReward);
}

}  // namespace services::clans
