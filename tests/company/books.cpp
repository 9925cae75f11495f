/*
 * Checks a clan server's database against rules that have to hold whatever the players do, and
 * works out from it what a player should have gained or paid. MakeAccountable first changes the
 * configs so that what is given can be counted in currency. A Books then wraps the server's paid
 * routes, so that a deal leaves a row in the bills table, and notes the prizes for places in a
 * war. The checks return texts that are empty when nothing is wrong, while GivenTo adds up a
 * player's sums by currency.
 */
#include "tests/company/books.h"

#include "app/testing/changed_content.h"
#include "engine/core/format.h"
#include "game/core/configs/common.h"

namespace app {

using engine::Format;
using engine::Json;
using services::Database;
using services::Sql;
using Tovaru::Game::CurrencyType;

namespace {

constexpr const char *kClans = "config/remote/clans_defaults.json",
                     *kWar = "config/remote/clans_versus_config.json", *kBackend = "servers/backend.json",
                     *kQuests = "config/remote/quests_config.json";
constexpr int64_t kYear = 365 * 86400;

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

// Holds no price: GivenTo looks it up by command in the player's view.
constexpr Sql kBills = "CREATE TABLE bills (player_id TEXT NOT NULL, command TEXT NOT NULL)";
// The second part is the request's field that names the payer, which differs from command to
// command.
constexpr std::pair<const char*, const char*> kPaidCommands[] = {
    {"/clans/clan/create", "clan[player_id]"},
    {"/clans/clan/update", "admin_id"},
    {"/clans/battle/buy-energy", "player_id"},
    {"/players/player/update", "Player[player_id]"}};

void Add(Json& sums, CurrencyType type, double amount) {
  const std::string name = engine::NameOf(type);
  sums.Set(name, sums[name].AsDouble() + amount);
}

}  // namespace

void MakeAccountable(ChangedContent& content) {
  Json clans = content.Read(kClans), war = content.Read(kWar), backend = content.Read(kBackend),
       quests = content.Read(kQuests);
  clans.At("warehouse").Set("income_donation_forget_time", kYear);
  content.Replace(kClans, clans.Write());
  quests.At("quests_parameters").Set("take_count_weekly", 0);  // one pays for coming back on five days
  content.Replace(kQuests, quests.Write());

  Json chests = Json::List();
  for (Json chest : war["chests"].AsList()) {
    Json money = Json::List();
    // Drops rewards that are not a currency, since GivenTo cannot book them, and so leaves money
    // first in the list, where the constructor looks.
    for (const Json& reward : chest["rewards"].AsList()) {
      if (reward.Has("currency")) money.Add(reward);
    }
    chests.Add(chest.Set("rewards", money));
  }
  content.Replace(kWar, war.Set("chests", chests).Write());

  for (int32_t number = 0; number < kPromoCodes; ++number) {
    // Amounts differ from code to code, GIFT-0 gives 100 and GIFT-1 gives 101, so a mix-up shows
    // in the sum. The value is text, which GivenTo parses.
    const Json gift = Json::Object({{"id", CurrencyType::Hard}, {"value", std::to_string(100 + number)}});
    Json action;
    action.At("currency").Set("add", Json::List({gift}));
    backend.At("codes").Add(Json::Object({{"code", Format("GIFT-{0}", number)}, {"action_data", action}}));
  }
  content.Replace(kBackend, backend.Write());
}

// What is free comes without a deal.
Books::Books(services::Server& server) : server(server) {
  Database& db = server.Keep({"bills", {kBills}});
  for (const auto& [path, sender] : kPaidCommands) {
    services::Server::Route route = server.Routes().at(path);
    // Captures the old handler before route.run is overwritten; otherwise the new one would call
    // itself. The old handler runs first, so if it throws there is no bill.
    route.run = [&db, path, sender, run = route.run](const services::Request& request) {
      services::Answer answer = run(request);
      if (request.Has("deal_id")) db.Run("INSERT INTO bills VALUES (?, ?)", request.Need(sender), path);
      return answer;
    };
    server.AddRoute(path, route);
  }
  const Json war = engine::The<engine::Content>().ReadJson(kWar);
  for (const Json& chest : war["chests"].AsList())
    prizes.Set(chest["clan_place"].AsText(), chest["rewards"][0]["amount"]);
}

std::string Books::Faults() const {
  std::string faults;
  server.Transact([&](Database& db) {
    for (const Law& law : kLaws) {
      if (const Json broken = db.Rows(law.broken); broken.Size() > 0)
        faults += Format("{0}: {1}\n", law.fault, broken.Write());
    }
  });
  return faults;
}

std::string Books::FaultsOf(const Json& view) const {
  std::string faults;
  server.Transact([&](Database& db) {
    const Json clan = db.Value("SELECT clan_id FROM clan_members WHERE player_id = ?", view["id"]);
    if (clan.AsText() != view["clan"]["id"].AsText())
      faults +=
          Format("sees the clan \"{0}\" instead of \"{1}\"; ", view["clan"]["id"].AsText(), clan.AsText());
    // No item has an id above the highest, so a larger read mark points at nothing in the chats.
    if (view["marks"]["read"].AsLong() > db.Value("SELECT max(id) FROM chat_items").AsLong())
      faults += "has read what nobody has written; ";
  });
  return faults;
}

Json Books::GivenTo(const Json& view) const {
  Json sums;
  server.Transact([&](Database& db) {
    // Giving counts at once, receiving only after the gift is grabbed: for a gift of 1000 the
    // giver has -1000, and the receiver has 0 until he grabs it, then +1000. The columns bear the
    // currency names that Add uses as keys, so the later sums land beside them.
    sums = db.Row(R"(
        SELECT total(sum) FILTER (WHERE resource_id = 1) AS Soft,
          total(sum) FILTER (WHERE resource_id = 2) AS Keys, 0 AS Hard
        FROM (SELECT resource_id, iif(giver_id = ?1, -gift.value, gift.value) AS sum
              FROM clan_gifts gift JOIN clan_requests request ON request.id = request_id
              WHERE giver_id = ?1 OR (receiver_id = ?1 AND is_grabbed)))",
                  view["id"]);
    const Json bills = db.Rows("SELECT command FROM bills WHERE player_id = ?", view["id"]);
    for (const Json& bill : bills.AsList())
      Add(sums, CurrencyType::Hard, -view["prices"][bill["command"].Text()].AsDouble());
    const Json won = db.Rows("SELECT place FROM map_prizes WHERE player_id = ? AND is_claimed", view["id"]);
    for (const Json& prize : won.AsList())
      Add(sums, CurrencyType::Hard, prizes[prize["place"].AsText()].AsDouble());
    // Used codes are looked up by device, not by player, hence the other key of the view.
    const Json codes = db.Rows("SELECT action_data FROM used_codes WHERE udid = ?", view["device"]);
    for (const Json& code : codes.AsList()) {
      const Json& gift = code["action_data"]["currency"]["add"][0];
      Add(sums, CurrencyType(gift["id"].AsInt()), std::stod(gift["value"].Text()));
    }
  });
  return sums;
}

}  // namespace app
