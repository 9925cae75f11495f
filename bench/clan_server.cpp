// With 1,000 clans and 30,000 players in its database, the clan server must answer 99 of 100 requests of
// every command within 5 ms. Each command's time is a counter; "worst" is the largest of them.
#include <benchmark/benchmark.h>
#include <httplib.h>

#include <chrono>

#include "engine/data/files.h"
#include "services/commands.h"

using engine::Json;
using engine::The;
using namespace services;

namespace {

using Fields = std::vector<std::pair<std::string, std::string>>;
// 500 rounds over 1,000 clans take every second clan: round 3 plays clan 3 * 1000 / 500 = 6.
constexpr int kClans = 1000, kPlayersEach = 30, kRounds = 500;
constexpr int kGuest = kPlayersEach - 1;  // the last player of each clan's share stays outside

// Ids do not overlap as long as number stays below kPlayersEach: player 3 of clan 2 is 100,000 +
// 60 + 3 = 100063.
std::string PlayerOf(int clan, int number) { return std::to_string(100'000 + clan * kPlayersEach + number); }

// Fills a server with clans, then plays the requests of a game's players against it over HTTP and
// notes how long each took. Select() must come before any Ask(), because Compose() takes the
// sender and the clan from current and clanId. PlayDuringMap() is for the time while the clan
// battle runs, PlayAfterMap() for the time after it.
class Realm {
 public:
  Realm() {
    The<engine::DataFolder>().Set(folder.Path());
    // A fixed time, which then moves only when the benchmark advances it, decides when the clan
    // battle is over.
    The<engine::WallClock>().Set(1'700'000'000'000);
    ClanSeed seed = ClanSeed::Load();
    seed.clanBattles = {{.lasts = 3600, .personalPrizes = 3}};
    AddPlayerCommands(The<Server>());
    AddClanCommands(The<Server>(), seed);
    // Taken after both groups of commands are added, since Populate() and Ask() look up each path
    // here, and at() throws for one that is not in the map.
    routes = The<Server>().Routes();
    // The whole population goes into one transaction, before the server starts and the client
    // connects.
    The<Server>().Transact([this](Database& db) { Populate(db); });
    client.emplace(The<Server>().Start());
    // Otherwise small packets could be held back to be joined with later ones, and that wait would
    // count as the server's time.
    client->set_tcp_nodelay(true);
  }

  void PlayDuringMap(int clan) {
    Select(clan);
    Browse();
    Manage();
    Talk();
    Share();
    Fight();
  }
  void PlayAfterMap(int clan) {
    Select(clan);
    Ask(0, "battle/get-info");
    Ask(0, "battle/grab-reward");
    // The event's id is not known beforehand, so it is read from the first entry of the history
    // and passed on to both reward commands.
    const Fields event{{"event_id", Ask(1, "events/get")["history"][0]["event_id"].AsText()}};
    for (const char* command : {"events/check-reward", "events/event-reward"}) Ask(1, command, event);
    Ask(0, "clan-user/grab-battle-reward", {{"battle_id", "1"}});
  }

  std::map<std::string, std::vector<double>> milliseconds;  // by command

 private:
  // A game's request: what the command does not need, it ignores.
  Request Compose(int sender, const std::string& command, Fields fields) const {
    // Scores spread over 100 to 399: for sender 3 of clan 10 it is 100 + 373 % 300 = 173.
    const std::string player = PlayerOf(current, sender),
                      score = std::to_string(100 + (current * 37 + sender) % 300);
    const Fields usual{{"player_id", player},
                       {"cur_player_id", player},
                       {"admin_id", player},
                       {"clan[player_id]", player},
                       {"clan_id", clanId},
                       {"id", clanId},
                       {"clan[id]", clanId},
                       {"clan[title]", "Clan " + std::to_string(current)},
                       {"clan[is_public]", "1"},
                       {"clan[icon]", R"({"t":0,"id":1})"},
                       {"clan[join_requirement]", "0"},
                       {"clan[country]", current % 2 ? "us" : "ru"},
                       {"country", "us"},
                       {"score", score},
                       {"message", "To the walls, everybody!"},
                       {"rand_key", "0a1b2c"}};
    // Fields given by the caller win over the usual ones of the same name. To kick somebody,
    // Manage() passes the victim's player_id, while cur_player_id still names the sender.
    for (const auto& field : usual) {
      if (std::ranges::count(fields, field.first, &Fields::value_type::first) == 0) fields.push_back(field);
    }
    return {.path = "/clans/" + command, .fields = std::move(fields)};
  }

  // A reply without "response" throws with its body as the text, so a refused command ends the run
  // instead of passing for a quick one.
  static Json ResponseIn(const std::string& body) {
    const Json reply = Json::Parse(body);
    if (!reply.Has("response")) throw std::runtime_error(body);
    return reply["response"];
  }

  Json Ask(int sender, const std::string& command, Fields fields = {}) {
    const Request request = Compose(sender, command, std::move(fields));
    httplib::Params form(request.fields.begin(), request.fields.end());
    // Some routes want a key made from the request. It is computed in a transaction and before the
    // clock starts, so its cost stays out of the measured time.
    if (const auto& key = routes.at(request.path).key)
      The<Server>().Transact([&](Database&) { form.emplace("key", key(request)); });
    // The time covers the whole round trip as the client sees it, and is noted before the reply is
    // parsed. A request that got no reply at all becomes "{}", which ResponseIn() rejects.
    const auto start = std::chrono::steady_clock::now();
    const httplib::Result reply = client->Post(request.path, form);
    const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
    milliseconds[command].push_back(time.count());
    return ResponseIn(reply ? reply->body : "{}");
  }

  void Populate(Database& db) {
    // Calls the command's handler directly, without HTTP, key or timing, as this already runs
    // inside the constructor's transaction.
    auto run = [this](int sender, const std::string& command, Fields fields = {}) {
      const Request request = Compose(sender, command, std::move(fields));
      return ResponseIn(routes.at(request.path).run(request).body);
    };
    // The loop counts in the member itself, because Compose() derives the sender's id from it.
    for (current = 0; current < kClans; ++current) {
      for (int number = 0; number < kPlayersEach; ++number)
        db.Run("INSERT INTO players (id, private_key, created_at) VALUES (?, 'key', 0)",
               PlayerOf(current, number));
      // Player 0 founds the clan. Its id must be stored before the next loop, whose requests take
      // it from clanId.
      clanIds.push_back(clanId = run(0, "clan/create")["id"].Text());
      // Players 1 to 28 join, which makes 29 members with the founder; player 29 stays out for
      // Manage(). Numbers 10 and 20 write through chat/send-clan, the other 26 through
      // clan-user/send-message.
      for (int number = 1; number < kGuest; ++number) {
        run(number, "clan-user/join-clan", {{"score", "100"}});
        run(number, "clan-user/update-score", {{"spheres_count", "20"}});
        run(number, number % 10 ? "clan-user/send-message" : "chat/send-clan");
      }
    }
  }

  void Select(int clan) { clanId = clanIds[size_t(current = clan)]; }

  // Player 1 of 20 clans, 47 apart and wrapping round: from clan 900 they are 900, 947, 994, 41
  // and so on. The largest offset is 19 * 47 = 893, below 1,000, so no clan comes twice.
  Fields Many(const std::string& name) const {
    Fields list;
    for (int i = 0; i < 20; ++i) {
      const int clan = (current + i * 47) % kClans;
      list.emplace_back(name + "[" + std::to_string(i) + "]", PlayerOf(clan, 1));
    }
    return list;
  }

  void Browse() {
    for (const char* command : {"clan-user/view", "clan/view", "clan-user/main-info", "clan/search-recommend",
                                "clan/incoming-players", "clan/get-perks", "events/get"}) {
      Ask(0, command);
    }
    const std::string page = std::to_string(1 + current % 50);
    Ask(0, "clan/search", {{"search", "clan"}, {"country", ""}, {"page", page}});
    Ask(0, "top/get-top", {{"type", current % 2 ? "weekly" : "all_time"}, {"country", ""}, {"page", page}});
    Ask(0, "clan/get-clans", {{"ids[0]", clanId}, {"ids[1]", clanIds.front()}, {"ids[2]", clanIds.back()}});
    Ask(0, "clan/get-players-clans", Many("ids"));
    Ask(0, "clan-user/perk-list", Many("player_ids"));
    for (const char* command : {"clan-user/battle-info", "clan-user/battle-top-users"})
      Ask(0, command, {{"battle_id", "1"}});
  }

  void Manage() {
    // The inner request runs first: the guest founds a clan of their own, and its id replaces the
    // usual clan_id in the deletion. The guest is then free to join the selected clan.
    Ask(kGuest, "clan/delete", {{"clan_id", Ask(kGuest, "clan/create")["id"].Text()}});
    Ask(kGuest, "clan-user/join-clan");
    // The order matters: the guest has just joined, is promoted, demoted and at last kicked, and
    // so ends outside the clan again.
    for (const char* command : {"clan-user/promote-user", "clan-user/demote-user", "clan-user/kick-user"})
      Ask(0, command, {{"player_id", PlayerOf(current, kGuest)}});
    // Player 28 leaves for good. That works because the rounds visit each clan once during the
    // map, and no later step needs this player.
    Ask(kGuest - 1, "clan-user/leave-clan");
    Ask(0, "clan/update");
    Ask(0, "clan-user/update-score", {{"spheres_count", "100"}});
    Ask(0, "clan-user/accept-pushes", {{"accept", "2"}});
    Ask(0, "clan-user/ping", {{"receiver_id", PlayerOf(current, 1)}});
    Ask(0, "clan/spend-perk", {{"perk_id", "1"}});
    Ask(0, "clan/reset-perks");
  }

  void Talk() {
    for (const char* command : {"clan-user/send-message", "chat/send", "chat/send-clan", "chat/read-all",
                                "chat/read-region", "clan/unstick-timeline"}) {
      Ask(0, command);
    }
    Ask(1, "clan-user/send-sticker", {{"sticker_id", "hello"}});
    Ask(1, "clan-user/send-badge", {{"badge_id", "player_life_time"}, {"level", "1"}});
    // The timeline is read first, and its first entry is the one to stick.
    Ask(0, "clan/stick-timeline",
        {{"timeline_id", Ask(0, "clan/get-timeline")["timeline"][0]["id"].AsText()}});
  }

  // One gift from end to end, each step using an id from the step before: player 0 asks, player 1
  // finds the request as the first entry of the timeline and gives, and player 0 looks up the
  // donation under that request and grabs it. Nothing may write to the timeline between the
  // request and its reading.
  void Share() {
    Fields gold{{"resource_type", "0"}, {"resource_id", "1"}, {"value", "100"}};
    Ask(0, "clan-user/request-resource", gold);
    const std::string request = Ask(1, "clan/get-timeline")["timeline"][0]["id"].AsText();
    gold.emplace_back("request_id", request);
    Ask(1, "clan-user/give-resource", gold);
    const Json gifts = Ask(0, "clan-user/check-resource")["requests"][request]["donations"];
    Ask(0, "clan-user/grab-resources", {{"donations[0]", gifts[0]["donation_id"].Text()}});
  }

  void Fight() {
    // Both players go through the same steps, and "finish" names the battle_id that "start" was
    // given.
    for (const int player : {0, 1}) {
      Ask(player, "battle/get-info");
      Ask(player, "battle/start", {{"battle_id", "b"}, {"spend_energy", "1"}});
      Ask(player, "battle/finish", {{"battle_id", "b"}, {"point_id", "6"}, {"result", "1"}, {"score", "4"}});
      Ask(player, "battle/buy-energy");
    }
  }

  engine::TemporaryFolder folder;
  engine::Context context;
  std::map<std::string, Server::Route> routes;
  std::optional<httplib::Client> client;
  std::vector<std::string> clanIds;
  int current = 0;  // the clan whose players act, and its id
  std::string clanId;
};

void EveryClanCommand(benchmark::State& state) {
  Realm realm;
  for (auto _ : state) {
    for (int round = 0; round < kRounds; ++round) realm.PlayDuringMap(round * kClans / kRounds);
    // Moves the clock by 90,000, far past the 3,600 that a clan battle lasts, so all rounds during
    // the map must be done before this.
    The<engine::WallClock>().Advance(25 * 3600);
    for (int round = 0; round < kRounds; ++round) realm.PlayAfterMap(round * kClans / kRounds);
  }
  double worst = 0;
  for (auto& [command, times] : realm.milliseconds) {
    std::ranges::sort(times);
    // The 99th percentile: of 500 sorted times it is the one at index 495, with four slower. The
    // index is always below the size, so even a single time is a valid case.
    worst = std::max<double>(worst, state.counters[command] = times[times.size() * 99 / 100]);
  }
  state.counters["worst"] = worst;
  state.counters["commands"] = double(realm.milliseconds.size());
}
// One iteration, since the rounds change the clans: players leave and rewards are taken. The
// samples come from the rounds inside.
BENCHMARK(EveryClanCommand)->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
