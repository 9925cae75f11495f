/*
 * Lets clan members ask for resources in the chat, give them to one another and fetch what has
 * arrived. RequestResource and GiveResource check the player's wish and then call AskFor and Give,
 * which write without checking, so any other caller must do its own checks. A gift is a row that
 * waits with is_grabbed at 0: CheckResources lists it, and GrabResources marks it by its id. The
 * cur_value of a request is its progress and decides when it is full, while the gift rows hold
 * what was really given.
 */
#include "services/clans/world.h"

namespace services::clans {

namespace {

ClanSeed::Resource ResourceIn(const Request& request) {
  const ClanSeed::Resource resource{int32_t(NeedWithin(request, "resource_type", INT32_MIN, INT32_MAX)),
                                    request.NeedLong("resource_id"), NeedAmount(request, "value")};
  // A request for 0 would be full from the start, as cur_value begins at 0, and a gift of 0 would
  // use up one of the giver's turns.
  if (resource.value == 0) throw Refusal(kBadField, "The field value must be above 0");
  return resource;
}

// Games wait by their own clocks, which nobody sets, so whoever names his latest request has waited. Who does
// not know of it has lost the answer: he gets that again, whatever he asks for and in whichever clan.
Json RequestResource(const World& world, const Request& request, const Member& asker) {
  constexpr int64_t kEarly = 60;  // for games of a version that names none
  const ClanSeed::Resource wish = ResourceIn(request);
  asker.Need(Role::Member);
  // No date is stored with the request, so it is won back from expires: AskFor sets that to the
  // date plus requestLasts.
  const Json latest = world.db.Row(R"(SELECT id, expires - ? AS date FROM clan_requests WHERE requester_id = ?
                                      ORDER BY id DESC LIMIT 1)",
                                   world.seed.limits.requestLasts, asker.id);
  const int64_t age = world.now - latest["date"].AsLong();
  // With a requestEvery of 3600, a player who does not name his latest request gets it again up to
  // an age of 3539 seconds, and a new one from 3540. Naming it leads to a new one at any age.
  const bool isAgain = age < world.seed.limits.requestEvery - kEarly &&
                       latest["id"].AsText() != request.Text("latest_request_id");
  const int64_t id = isAgain ? latest["id"].AsLong() : AskFor(world, asker, wish, world.now);
  return Outcome(true, "requested").Set("request_id", std::to_string(id)).Set("age", isAgain ? age : 0);
}

Json GiveResource(const World& world, const Request& request, const Member& giver) {
  const ClanSeed::Resource gift = ResourceIn(request);
  giver.Need(Role::Member);
  const Json asked = world.db.Row("SELECT * FROM clan_requests WHERE id = ? AND clan_id = ?",
                                  request.Need("request_id"), giver.clan);
  // The clan is part of the query, so a request in another clan's chat counts as unknown.
  if (asked.IsNull()) throw Refusal(kUnknownRequest, "There is no such request");
  if (asked["requester_id"].Text() == giver.id) throw Refusal(kForbidden, "This is your own request");
  if (asked["resource_type"].AsInt() != gift.type || asked["resource_id"].AsLong() != gift.id)
    throw Refusal(kBadField, "The request is for another resource");
  // The limit is the whole request, not what is still missing: with 8 of 10 collected, a gift of 5
  // passes. A request for less than 1 still takes a gift of 1.
  if (gift.value > std::max(1.0, asked["value"].AsDouble()))
    throw Refusal(kBadField, "The gift is larger than the request");

  if (world.now >= asked["expires"].AsLong() || asked["cur_value"].AsDouble() >= asked["value"].AsDouble())
    throw Refusal(kRequestIsOver, "The request has ended");
  const int64_t id = asked["id"].AsLong();
  const int64_t given =
      world.db.Value("SELECT count(*) FROM clan_gifts WHERE request_id = ? AND giver_id = ?", id, giver.id)
          .AsLong();
  if (given >= world.seed.limits.giftsPerRequest)
    throw Refusal(kGiftLimit, "You have given all that you may");

  Give(world, id, giver.id, gift.value, world.now);
  // The count was taken before this gift, so part includes it: after two earlier gifts it is 3.
  return world.db.Row("SELECT cur_value AS resource_collected, ? AS part FROM clan_requests WHERE id = ?",
                      given + 1, id);
}

// His requests that still run, and the older ones whose gifts he has not fetched.
Json CheckResources(const World& world, const Request&, const Member& member) {
  // UNION drops duplicates, so a running request with unfetched gifts comes once. Despite its
  // name, expires_in carries the moment of expiry, not the seconds left.
  const Json rows = world.db.Rows(R"(
      SELECT CAST(id AS TEXT) AS request_id, requester_id, CAST(clan_id AS TEXT) AS clan_id, resource_id,
        cur_value, value, expires AS expires_in
      FROM clan_requests
      WHERE id IN (SELECT id FROM clan_requests WHERE requester_id = ?1 AND expires > ?2
                   UNION SELECT request_id FROM clan_gifts WHERE receiver_id = ?1 AND is_grabbed = 0))",
                                  member.id, world.now);
  Json requests = Json::Object();
  for (Json row : rows.AsList()) {
    row.Set("donations", world.db.Rows(R"(
        SELECT CAST(gift.id AS TEXT) AS donation_id, giver_id AS player_id, gift.value, resource_type,
          resource_id, 0 AS grab_time
        FROM clan_gifts gift JOIN clan_requests request ON request.id = request_id
        WHERE request_id = ? AND NOT is_grabbed ORDER BY gift.id)",
                                       row["request_id"]));
    requests.Set(row["request_id"].Text(), row);
  }
  return Json::Object({{"requests", requests}});
}

// All or none, as the game keeps or drops the whole batch.
Json GrabResources(const World& world, const Request& request, const Member& member) {
  // An empty list has to be stopped here, since below it would match a count of 0 and be answered
  // as grabbed.
  request.Need("donations[0]");
  const Json ids = ListIn(request, "donations");
  const Json waiting = world.db.Value(R"(
      SELECT count(*) FROM clan_gifts
      WHERE id IN (SELECT value FROM json_each(?)) AND receiver_id = ? AND is_grabbed = 0)",
                                      ids, member.id);
  // The count covers rows, not list entries, so an id named twice fails the batch: for 7 and 7 it
  // is 1 against a size of 2. Gifts already fetched or meant for someone else fail it too.
  if (waiting != Json(ids.Size())) return Outcome(false, "grabbed");
  world.db.Run("UPDATE clan_gifts SET is_grabbed = 1 WHERE id IN (SELECT value FROM json_each(?))", ids);
  return Outcome(true, "grabbed");
}

}  // namespace

int64_t AskFor(const World& world, const Member& asker, const ClanSeed::Resource& wish, int64_t date) {
  // The chat item comes first because its id becomes that of the request.
  const int64_t id = Post(world, asker.clan, ChatType::ResourceRequest, asker.id, Json::Object(), date);
  world.db.Run(
      R"(INSERT INTO clan_requests (id, clan_id, requester_id, resource_type, resource_id, value, expires,
                    last_seeded_gift) VALUES (?, ?, ?, ?, ?, ?, ?, ?))",
      id, asker.clan, asker.id, wish.type, wish.id, wish.value, date + world.seed.limits.requestLasts, date);
  world.db.Run("UPDATE clan_members SET donations_requested = donations_requested + ? WHERE player_id = ?",
               wish.value, asker.id);
  return id;
}

// It arrives whole, also where less was missing: the giver has paid for it.
void Give(const World& world, int64_t requestId, const std::string& giverId, double value, int64_t date) {
  // The receiver is read from the request itself. The request must exist: for an unknown id no
  // gift is written, yet the giver's counts below would still rise.
  world.db.Run(R"(
      INSERT INTO clan_gifts (request_id, giver_id, receiver_id, value)
      SELECT id, ?, requester_id, ? FROM clan_requests WHERE id = ?)",
               giverId, value, requestId);
  // Inside min, value is the request's own column: 8 of 10 plus a gift of 5 stays at 10, while the
  // gift row keeps the 5.
  world.db.Run("UPDATE clan_requests SET cur_value = min(value, cur_value + ?) WHERE id = ?", value,
               requestId);
  // The max keeps a gift with an older date from moving the giver's last visit back.
  world.db.Run(R"(UPDATE clan_members SET donation_count = donation_count + 1,
                    donations_given = donations_given + ?, last_online_date = max(last_online_date, ?)
                  WHERE player_id = ?)",
               value, date, giverId);
}

void AddGiftCounts(const World& world, const Member& member, Json& mainInfo) {
  mainInfo.Set(
      "amount_donations",
      world.db.Value("SELECT count(*) FROM clan_gifts WHERE receiver_id = ? AND is_grabbed = 0", member.id));
  // EXISTS names a request once however many gifts he gave to it. Without any, json_group_array
  // yields an empty array, so the text can always be parsed.
  const Json served = world.db.Value(R"(
      SELECT json_group_array(id) FROM clan_requests request WHERE clan_id = ? AND expires > ?
        AND EXISTS (SELECT 1 FROM clan_gifts WHERE request_id = request.id AND giver_id = ?))",
                                     member.clan, world.now, member.id);
  mainInfo.Set("given_resources", Json::Parse(served.Text()));
}

void AddGifts(Commands& commands) {
  commands.FromPlayer("/clan-user/request-resource", RequestResource);
  commands.FromPlayer("/clan-user/give-resource", "player_id", {"player_id", "request_id"}, GiveResource);
  commands.FromPlayer("/clan-user/check-resource", CheckResources);
  commands.FromPlayer("/clan-user/grab-resources", GrabResources);
}

}  // namespace services::clans
