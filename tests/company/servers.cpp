#include "tests/company/servers.h"

#include "engine/core/format.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/core/text.h"
#include "engine/data/files.h"
#include "services/commands.h"
#include "services/core/server.h"
#include "tests/company/member.h"

namespace app {

using engine::Format;
using engine::Json;
using engine::The;
using services::Database;
using services::Sql;

namespace {

struct Law {
  const char* fault;
  Sql broken;  // by whom
};
const Law kLaws[] = {
    {"A clan has not one leader", R"(
        SELECT id FROM clans WHERE NOT is_deleted
          AND 1 != (SELECT count(*) FROM clan_members WHERE clan_id = clans.id AND role = 3))"},
    {"A clan that was disbanded has members",
     "SELECT clan_id FROM clan_members JOIN clans ON id = clan_id WHERE is_deleted"},
    {"A clan has too many members, or counts them wrongly", R"(
        SELECT id FROM clans WHERE amount_users > max_users
          OR amount_users != (SELECT count(*) FROM clan_members WHERE clan_id = clans.id AND role > 0))"},
    {"A clan's score is not that of its members", R"(
        SELECT clan_id FROM clan_tops top WHERE period = 'all_time' AND 0.01 < abs(score -
          (SELECT total(score) FROM clan_members WHERE clan_id = top.clan_id AND role > 0)))"},
    {"A request has not collected its gifts", R"(
        SELECT id FROM clan_requests request WHERE requester_id NOT IN clan_seeded_players AND 0.01 <
          abs(cur_value - min(value, (SELECT total(value) FROM clan_gifts WHERE request_id = request.id))))"},
    {"A clan is in two wars at once", R"(
        SELECT clan_id FROM map_clans JOIN maps ON id = map_id WHERE NOT is_guest AND NOT is_settled
        GROUP BY clan_id HAVING count(*) > 1)"},
    {"The database is damaged", "SELECT * FROM pragma_integrity_check WHERE integrity_check != 'ok'"}};

// ---- Money ----

constexpr Sql kBills = "CREATE TABLE bills (player_id TEXT NOT NULL, command TEXT NOT NULL)";
constexpr std::pair<const char*, const char*> kPaidCommands[] = {
    {"/clans/clan/create", "clan[player_id]"},
    {"/clans/clan/update", "admin_id"},
    {"/clans/battle/buy-energy", "player_id"},
    {"/players/player/update", "Player[player_id]"}};

// What is free comes without a deal.
void KeepBills(services::Server& server) {
  Database& db = server.Keep({"bills", {kBills}});
  for (const auto& [path, sender] : kPaidCommands) {
    services::Server::Route route = server.Routes().at(path);
    route.run = [&db, path, sender, run = route.run](const services::Request& request) {
      services::Answer answer = run(request);
      if (request.Has("deal_id")) db.Run("INSERT INTO bills VALUES (?, ?)", request.Need(sender), path);
      return answer;
    };
    server.AddRoute(path, route);
  }
}

// By the servers' account, since he has come.
Json ChangeOfWealth(Database& db, const Json& player, const Json& prices) {
  Json change = db.Row(R"(
      SELECT total(sum) FILTER (WHERE resource_id = 1) AS Soft, total(sum) FILTER (WHERE resource_id = 2) AS Keys
      FROM (SELECT resource_id, iif(giver_id = ?1, -gift.value, gift.value) AS sum
            FROM clan_gifts gift JOIN clan_requests request ON request.id = request_id
            WHERE giver_id = ?1 OR (receiver_id = ?1 AND is_grabbed)))",
                       player);
  double crystals = 0;
  const Json bills = db.Rows("SELECT command FROM bills WHERE player_id = ?", player);
  for (const Json& bill : bills.AsList()) crystals -= prices[bill["command"].Text()].AsDouble();
  return change.Set("Hard", crystals);
}

std::string Judge(Database& db, const std::string& folder, std::span<const std::string> players) {
  std::string faults;
  for (const Law& law : kLaws) {
    if (const Json broken = db.Rows(law.broken); broken.Size() > 0)
      faults += Format("{0}: {1}\n", law.fault, broken.Write());
  }
  for (const std::string& name : players) {
    const Json view = ViewOf(folder, name);
    const Json change = ChangeOfWealth(db, view["id"], view["prices"]);
    for (const auto& [currency, due] : change.AsObject()) {
      const double has = view["has"][currency].AsDouble() - view["had"][currency].AsDouble();
      if (std::abs(has - due.AsDouble()) > 0.01)
        faults += Format("{0} has {1} {2} more than in the beginning instead of {3}\n", name, has, currency,
                         due.AsDouble());
    }
  }
  return faults;
}

}  // namespace

void ServeCompany(const std::string& folder, Turns& host) {
  const std::vector<std::string> beginning = engine::Split(host.Wait(), " ");
  engine::Context context;
  std::string problems;
  The<engine::Log>().SilenceConsole();
  const auto listening = The<engine::Log>().OnLine().Subscribe([&](const engine::LogLine& line) {
    if (line.level == engine::LogLevel::Error) problems += line.text + "\n";
  });
  The<engine::DataFolder>().Set(folder);
  The<engine::WallClock>().Set(std::stoll(beginning[1]));
  auto& server = The<services::Server>();
  services::AddAllCommands(server);
  KeepBills(server);

  std::string answer = server.Start(std::stoi(beginning[0]));
  for (std::vector<std::string> words; words = engine::Split(host.Pass(answer), " "), words[0] != "end";) {
    answer = "ok";
    if (words[0] == "time") The<engine::WallClock>().Set(std::stoll(words[1]));
    if (words[0] != "judge") continue;
    The<engine::Loop>().Step(0.1f);  // for the log
    std::string faults = std::exchange(problems, "");
    server.Transact([&](Database& db) { faults += Judge(db, folder, std::span(words).subspan(1)); });
    if (faults.empty()) continue;
    answer = folder + "/faults";
    engine::WriteFileSafely(answer, faults);
  }
}

}  // namespace app
