/*
 * Prepares what the clan commands work with and ties them to the server's routes. For each
 * request, begin builds a World with one fixed time and turns the periods that are over. For a
 * command from a player, Arrive then brings his clan up to date and reads his membership before
 * the handler runs. The checks of roles and of request fields throw a Refusal, which ends the
 * command.
 */
#include "services/clans/world.h"

#include "engine/core/format.h"
#include "engine/data/digest.h"
#include "engine/data/settings.h"

namespace services::clans {

namespace {

// Serves both the area and the route that AboutPlayer adds by itself, so the two stay under one
// prefix.
constexpr const char* kAreaPath = "/clans";

Refusal OutOfRange(std::string_view field) {
  return Refusal(kBadField, engine::Format("The field {0} is out of its range", field));
}

}  // namespace

// The caller's code is for those outside the clan; a member whose role is too low gets kForbidden.
void Member::Need(Role least, int64_t code) const {
  if (!Is(Role::Member)) throw Refusal(code, "You are no member of the clan");
  if (!Is(least)) throw Refusal(kForbidden, "Your role does not allow this");
}

// For another clan than his own, the check runs on a Member that carries just the id, so his role
// at home counts for nothing there.
void Member::NeedIn(int64_t named, Role least, int64_t code) const {
  (clan == named ? *this : Member{id}).Need(least, code);
}

// A player without a row gets clan 0 and role 0.
Member World::MemberOf(const std::string& playerId) const {
  const Json row = db.Row("SELECT clan_id, role FROM clan_members WHERE player_id = ?", playerId);
  return {playerId, row["clan_id"].AsLong(), Role(row["role"].AsInt())};
}

Member World::Arrive(const std::string& playerId) const {
  const Member member = MemberOf(players.Need(playerId).id);
  TalkToTheWorld(*this);
  if (member.clan == 0) return member;
  // Before the command, so that it sees what has happened in the clan since the last visit.
  CatchUp(*this, member.clan);
  // By the minute, so that most commands that only read also write nothing.
  db.Run("UPDATE clan_members SET last_online_date = ?1 WHERE player_id = ?2 AND last_online_date < ?1 - 60",
         now, playerId);
  return MemberOf(playerId);  // he may have been accepted meanwhile
}

int64_t World::NeedClan(const Request& request, std::string_view field) const {
  // A deleted clan is refused just like one that never existed.
  const Json id = db.Value("SELECT id FROM clans WHERE id = ? AND NOT is_deleted", request.NeedLong(field));
  if (id.IsNull()) throw Refusal(kUnknown, "There is no such clan");
  return id.AsLong();
}

// ---- Commands ----

Commands::Commands(Server& server, Database& db, std::shared_ptr<const ClanSeed> seed)
    : server(server),
      signedText([secret = engine::The<engine::Settings>().Text("clan_server_secret")](const Signature& of) {
        // The order of the parts belongs to the signature: whoever signs a request must join them
        // in the same way.
        return of.fields + of.randKey + of.privateKey + secret;
      }),
      begin([&server, &db, seed] {
        // World refers to the seed, which the captured shared_ptr keeps alive. The server and the
        // database are captured by reference and must outlive the routes.
        const World world{db, server.GetPlayers(), server.Chance(), *seed, server.UnixSeconds()};
        TurnPeriods(world);
        return world;
      }),
      area(server, {kAreaPath, signedText}) {}

void Commands::Open(const std::string& path, Command command) {
  area.Open(path, [begin = begin, command](const Request& request) { return command(begin(), request); });
}

void Commands::Signed(const std::string& path, Area::FieldNames fields, Command command) {
  area.Signed(path, std::move(fields),
              [begin = begin, command](const Request& request) { return command(begin(), request); });
}

void Commands::FromPlayer(const std::string& path, PlayerCommand command) {
  FromPlayer(path, "player_id", {"player_id"}, command);
}

void Commands::FromPlayer(const std::string& path, const std::string& sender, Area::FieldNames fields,
                          PlayerCommand command) {
  area.FromPlayer(path, sender, std::move(fields),
                  [begin = begin, command](const Request& request, const Player& player) {
                    // One World serves both Arrive and the command, so they share the same now.
                    const World world = begin();
                    return command(world, request, world.Arrive(player.id));
                  });
}

void Commands::AboutPlayer(const std::string& path, const std::string& asker, Command command) {
  auto key = [&players = server.GetPlayers(), signedText = signedText, asker](const Request& request) {
    Signature signature{request.Need("player_id"), request.Need("rand_key")};
    // The private key goes into the signed text only if the asker is the player asked about.
    if (request.Text(asker) == signature.fields) signature.privateKey = players.PrivateKey(signature.fields);
    return engine::Md5Hex(signedText(signature));
  };
  auto run = [begin = begin, command](const Request& request) { return command(begin(), request); };
  server.AddRoute(kAreaPath + path, {run, key, "player_id", false});
}

// ---- Fields and answers ----

int64_t PageOffset(const Request& request) {
  // Page 3 skips two pages, and 0 or less gives the first. The upper limit keeps the product
  // within 64 bits.
  return (std::clamp<int64_t>(request.Long("page"), 1, INT32_MAX) - 1) * kPageSize;
}

double NeedAmount(const Request& request, std::string_view field) {
  const double amount = request.NeedDouble(field);
  if (amount < 0 || amount > 1e100) throw OutOfRange(field);
  return amount;
}

// Both bounds are allowed values.
int64_t NeedWithin(const Request& request, std::string_view field, int64_t least, int64_t most) {
  const int64_t number = request.NeedLong(field);
  if (number < least || number > most) throw OutOfRange(field);
  return number;
}

std::string NeedText(const Request& request, std::string_view field, size_t most) {
  // Refuses a missing field before its length is checked.
  request.Need(field);
  return request.Text(field, 1, most);
}

// May be empty, which the tops take as all countries.
std::string CountryIn(const Request& request, std::string_view field) { return request.Text(field, 0, 8); }

Json ListIn(const Request& request, std::string_view field) { return engine::Write(request.List(field)); }

Json Outcome(bool value, std::string_view key) { return Json::Object({{key, value}}); }

}  // namespace services::clans
