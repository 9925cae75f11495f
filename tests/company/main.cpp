// company --seed N --rounds N
//
// Some players who have played at home come to one server: by chance they found clans, come and go, give,
// talk, fight and pay, all at once, while games and the server are killed, and now and then one goes home for
// a while. After each round everybody has to agree, and to have what all servers have given him. Prints what
// they do.
#include <gtest/gtest.h>

#include <filesystem>
#include <thread>

#include "app/testing/changed_content.h"
#include "app/testing/played_game.h"
#include "engine/core/format.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "tests/company/books.h"
#include "tests/company/member.h"
#include "tests/company/servers.h"

namespace {

using namespace app;
using engine::Format;
using engine::Json;

class Company {
 public:
  explicit Company(uint64_t seed) : random(seed) {
    MakeAccountable(content);
    std::filesystem::create_directory_symlink(content.folder.Path(), folder.Path("content"));
    StartServer();
    for (const std::string name : {"Ann", "Bob", "Cid", "Dan"}) {
      std::filesystem::create_directories(folder.Path(name));
      players.try_emplace(name);
    }
    Arrive(Names());
    Agree();
  }

  // At first everybody plays at home, for long enough to see the end of a war.
  void PlayRound() {
    constexpr std::array kRests{kMinute, 10 * kMinute, kHour, 5 * kHour, 26 * kHour};
    constexpr int32_t kRoundsAtHome = 2;
    const double rest = ++round == kRoundsAtHome ? kRests.back() : kRests[Below(int32_t(kRests.size()))];
    now += int64_t(1000 * rest);
    std::printf("%lld\n", static_cast<long long>(now / 1000));
    server->Pass(Format("time {0}", now));
    if (round > kRoundsAtHome) {
      const auto wantsTo = [&](const Player& player) {
        return round == kRoundsAtHome + 1 ? player.isAtHome : random.Chance(player.isAtHome ? 0.5 : 0.15);
      };
      Travel(wantsTo, rest);
    }
    All([this] { return Format("time {0}", now); });
    for (size_t left = 1 + Below(3); left > 0; --left) {
      All([this] { return Format("act {0}", Below(1'000'000)); }, random.Chance(0.4));
    }
    Agree();
  }

  // What somebody was killed over waits for him wherever that was.
  void End() {
    if (!hasFailed) {
      Travel([](const Player& player) { return !player.leftInHaste.empty(); });
      Agree();
    }
    for (auto& [name, player] : players) player.game->Finish("end");
    server->Finish("end");
  }
  bool HasFailed() const { return hasFailed; }

 private:
  struct Player {
    std::optional<OtherProcess> game;
    bool isAtHome = true;
    std::set<bool> leftInHaste;  // home, or the company, where he was killed and has not been since
  };

  size_t Below(int32_t end) { return size_t(random.Range(0, end)); }
  void Fail(const std::string& fault) {
    hasFailed = true;
    std::printf("FAILED %s\n", fault.c_str());
  }
  std::vector<std::string> Names() const {
    std::vector<std::string> names;
    for (const auto& [name, player] : players) names.push_back(name);
    return names;
  }

  void StartServer() {
    server.emplace([path = folder.Path()](Turns& host) { ServeCompany(path, host); });
    address = server->Pass(Format("{0} {1}", port, now));
    port = std::stoi(address.substr(address.rfind(':') + 1));  // the games know it by now
  }

  // ---- Coming and going ----

  void Travel(const std::function<bool(const Player&)>& wantsTo, double seconds = 0) {
    std::vector<std::string> travellers;
    for (auto& [name, player] : players) {
      if (!wantsTo(player)) continue;
      player.game->Finish("end");
      player.isAtHome = !player.isAtHome;
      travellers.push_back(name);
    }
    Arrive(travellers, seconds);
  }

  // Some come before the servers, lose their first answers, or are killed on the way.
  void Arrive(const std::vector<std::string>& names, double secondsAway = 0) {
    if (names.empty()) return;
    const bool isEarly = random.Chance(0.25);
    if (isEarly) server->Kill();
    for (const std::string& name : names) Start(name, secondsAway);
    if (random.Chance(0.3)) {
      const std::string& name = names[Below(int32_t(names.size()))];
      std::this_thread::sleep_for(std::chrono::milliseconds(Below(5000)));
      std::printf("  %s is killed in the start\n", name.c_str());
      players[name].game->Kill();
      Start(name);
    }
    if (isEarly) {
      std::this_thread::sleep_for(std::chrono::milliseconds(Below(5000)));
      std::printf("  the server comes late\n");
      StartServer();
    }
    for (const std::string& name : names) players[name].game->Wait();
  }

  void Start(const std::string& name, double secondsAway = 0) {
    Player& player = players[name];
    Arrival arrival{player.isAtHome ? "" : address, secondsAway};
    if (random.Chance(0.2)) arrival.firstLost = int32_t(Below(50)) + 1;
    if (arrival.firstLost > 0) arrival.lastLost = arrival.firstLost + int32_t(Below(200)) + 1;
    std::printf("  %s starts %s%s\n", name.c_str(), player.isAtHome ? "at home" : "in company",
                arrival.firstLost > 0
                    ? Format(", without answers from {0} to {1}", arrival.firstLost, arrival.lastLost).c_str()
                    : "");
    player.game.emplace([name, path = folder.Path()](Turns& host) { PlayInCompany(name, path, host); });
    player.game->Tell(engine::Write(arrival).Write());
  }

  // ---- What they do ----

  // At once, and sometimes with a misfortune on the way.
  void All(const std::function<std::string()>& word, bool isUpset = false) {
    for (auto& [name, player] : players) player.game->Tell(word());
    const std::string killed = isUpset ? Upset() : "";
    for (auto& [name, player] : players) {
      if (name != killed) Hear(name, player.game->Wait(), isUpset);
    }
    if (killed.empty()) return;
    Player& player = players[killed];
    player.leftInHaste.insert(player.isAtHome);
    if (random.Chance(0.3)) player.isAtHome = !player.isAtHome;
    Arrive({killed});
  }
  void Hear(const std::string& name, const std::string& said, bool isUpset = false) {
    if (said.starts_with("FAULT") && !isUpset) return Fail(name + " " + said);
    if (said != "ok") std::printf("  %s:%s\n", name.c_str(), said.c_str());
  }

  std::string Upset() {
    std::this_thread::sleep_for(std::chrono::milliseconds(Below(1500)));
    const auto victim = std::next(players.begin(), ptrdiff_t(Below(int32_t(players.size()))));
    const bool isServer = random.Chance(0.4);
    std::printf("  %s is killed\n", isServer ? "the server" : victim->first.c_str());
    isServer ? server->Kill() : victim->second.game->Kill();
    if (!isServer) return victim->first;
    StartServer();
    return "";
  }

  // Their scores and gifts reach the server with the first look, so the second one shows the same to all.
  void Agree() {
    All([this] { return Format("refresh {0}", Below(2)); });
    for (const char* word : {"refresh 0", "look"}) All([word] { return word; });
    if (hasFailed) return;
    std::string judge = "judge";
    std::map<std::string, Json> clans;
    for (auto& [name, player] : players) {
      player.leftInHaste.erase(player.isAtHome);
      if (player.leftInHaste.empty()) judge += " " + name;
      const Json clan = ViewOf(folder.Path(), name)["company"]["clan"];
      if (player.isAtHome || !clan.Has("members")) continue;
      const Json& first = clans.try_emplace(clan["id"].Text(), clan).first->second;
      if (first != clan) Fail(Format("{0} sees {1} instead of {2}", name, clan.Write(), first.Write()));
    }
    const std::string faults = server->Pass(judge);
    if (faults != "ok") Fail(engine::ReadFile(faults).value());
  }

  ChangedContent content;
  const engine::TemporaryFolder folder;
  engine::Random random;
  int port = 0;
  int64_t now = Tovaru::Game::kTestStartTime * 1000;
  std::string address;
  std::optional<OtherProcess> server;
  std::map<std::string, Player> players;
  int32_t round = 0;
  bool hasFailed = false;
};

}  // namespace

int main(int count, char** arguments) try {
  if (count != 5) throw std::runtime_error("company --seed N --rounds N");
  std::setvbuf(stdout, nullptr, _IOLBF, 0);
  Company company(std::strtoull(arguments[2], nullptr, 10));
  for (int32_t left = std::atoi(arguments[4]); left > 0 && !company.HasFailed(); --left) company.PlayRound();
  company.End();
  const bool isWell = !company.HasFailed() && !testing::Test::HasFailure();
  std::printf("%s seed %s\n", isWell ? "ok" : "FAILED", arguments[2]);
  return isWell ? 0 : 1;
} catch (const std::exception& problem) {
  std::fprintf(stderr, "%s\n", problem.what());
  return 1;
}
