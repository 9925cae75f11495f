// company --seed N --rounds N
//
// Some players share one server: by chance they found clans, come and go, give, talk, fight and pay, all at
// once, while games and the server are killed. After each round everybody has to agree. Prints what they do.
#include <gtest/gtest.h>

#include <filesystem>
#include <thread>

#include "app/testing/played_game.h"
#include "engine/core/format.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "tests/company/member.h"
#include "tests/company/servers.h"

namespace {

using namespace app;
using engine::Format;
using engine::Json;

class Company {
 public:
  explicit Company(uint64_t seed) : random(seed) {
    StartServer();
    for (const std::string name : {"Ann", "Bob", "Cid", "Dan"}) {
      std::filesystem::create_directories(folder.Path(name));
      Start(name);
    }
    Agree();
  }

  void PlayRound() {
    now += int64_t(1000 * std::array{kMinute, 10 * kMinute, kHour, 5 * kHour, 26 * kHour}[Below(5)]);
    std::printf("%lld\n", static_cast<long long>(now / 1000));
    server->Pass(Format("time {0}", now));
    All([this] { return Format("time {0}", now); });
    for (size_t left = 1 + Below(3); left > 0; --left) {
      All([this] { return Format("act {0}", Below(1'000'000)); }, random.Chance(0.4));
    }
    Agree();
  }

  void End() {
    for (auto& [name, player] : players) player.Finish("end");
    server->Finish("end");
  }
  bool HasFailed() const { return hasFailed; }

 private:
  size_t Below(int32_t end) { return size_t(random.Range(0, end)); }
  void Fail(const std::string& fault) {
    hasFailed = true;
    std::printf("FAILED %s\n", fault.c_str());
  }

  void StartServer() {
    server.emplace([path = folder.Path()](Turns& host) { ServeCompany(path, host); });
    address = server->Pass(Format("{0} {1}", port, now));
    port = std::stoi(address.substr(address.rfind(':') + 1));  // the games know it by now
  }
  void Start(const std::string& name) {
    players.erase(name);
    auto play = [name, path = folder.Path()](Turns& host) { PlayInCompany(name, path, host); };
    players.try_emplace(name, play).first->second.Pass(address);
  }

  // At once, and sometimes with a misfortune on the way.
  void All(const std::function<std::string()>& word, bool isUpset = false) {
    for (auto& [name, player] : players) player.Tell(word());
    const std::string killed = isUpset ? Upset() : "";
    for (auto& [name, player] : players) {
      if (name != killed) Hear(name, player.Wait(), isUpset);
    }
    if (killed.empty()) return;
    Start(killed);
    players.at(killed).Pass(Format("time {0}", now));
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
    isServer ? server->Kill() : victim->second.Kill();
    if (!isServer) return victim->first;
    StartServer();
    return "";
  }

  // Their scores and gifts reach the server with the first look, so the second one shows the same to all.
  void Agree() {
    All([] { return "refresh"; });
    std::string judge = "judge";
    for (const char* word : {"refresh", "look"}) {
      for (auto& [name, player] : players) Hear(name, player.Pass(word));
    }
    std::map<std::string, Json> clans;
    for (const auto& [name, player] : players) {
      const Json clan = ViewOf(folder.Path(), name)["clan"];
      const Json& first = clans.try_emplace(clan["id"].Text(), clan).first->second;
      if (first != clan) Fail(Format("{0} sees {1} instead of {2}", name, clan.Write(), first.Write()));
      judge += " " + name;
    }
    const std::string faults = server->Pass(judge);
    if (faults != "ok") Fail(engine::ReadFile(faults).value());
  }

  const engine::TemporaryFolder folder;
  engine::Random random;
  int port = 0;
  int64_t now = Tovaru::Game::kTestStartTime * 1000;
  std::string address;
  std::optional<OtherProcess> server;
  std::map<std::string, OtherProcess> players;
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
