#include "tests/exchanges/trial.h"

#include <filesystem>

#include "app/testing/apart.h"
#include "engine/core/format.h"
#include "engine/core/loop.h"
#include "tests/exchanges/album.h"

namespace app {

using engine::Format;
using engine::Json;
namespace fs = std::filesystem;

namespace {

constexpr int32_t kMostLateness = 4;

// What an exchange changes, as a run without trouble has shown.
struct Terms {
  Account before, after;
  // Where only the game knows, it has happened once something has changed.
  double Times(const Account& now) const {
    return now.done ? *now.done - *before.done : double(now.has != before.has);
  }

  static void Fields(auto& self, auto& field) {
    field("before", self.before);
    field("after", self.after);
  }
};

// "" when he has what he should after it was done so many times.
std::string Faults(const Terms& terms, const Account& now) {
  const double times = terms.Times(now), share = times / terms.Times(terms.after);
  std::string faults;
  for (const auto& [name, value] : terms.before.has.AsObject()) {
    const double before = value.AsDouble(), after = terms.after.has[name].AsDouble();
    const double due = before + share * (after - before), has = now.has[name].AsDouble();
    if (std::abs(has - due) > 0.01) faults += Format(", has {0} {1} instead of {2}", has, name, due);
  }
  return faults.empty() ? "" : Format("It was done {0} times, and the player{1}", times, faults.substr(1));
}

void ExpectAgreement(Trader& trader, const Terms& terms) {
  trader.GoOn();
  if (Faults(terms, trader.Count()).empty()) return;
  if (trader.Count().done == terms.before.done) {  // what the servers have not heard of, he can do again
    trader.exchange.trade(trader);
    trader.GoOn();
  }
  if (const std::string faults = Faults(terms, trader.Count()); !faults.empty())
    throw std::runtime_error(faults);
}

// ---- The runs, each in a process of its own ----

struct Copy : engine::TemporaryFolder {
  explicit Copy(const std::string& device) { CopyDevice(device, Path()); }
};

Json Prepare(const Exchange& exchange, const std::string& device) {
  Trader trader(device, exchange);
  if (exchange.prepare) exchange.prepare(trader);
  trader.GoOn();
  engine::The<engine::Loop>().Quit();
  return {};
}

Json TradeInPeace(const Exchange& exchange, const std::string& device) {
  const Copy own(device);
  Trader trader(own.Path(), exchange);
  trader.GoOn();
  Terms terms{trader.Count(), {}};
  exchange.trade(trader);
  trader.GoOn();
  terms.after = trader.Count();
  if (terms.Times(terms.after) == 0) throw std::runtime_error("It does not happen");
  return engine::Write(terms);
}

// How late a request is, is counted in answers of the servers.
Json TradeInTrouble(Trouble trouble, int32_t lateness, const Exchange& exchange, const std::string& device,
                    const Terms& terms, const std::string& pictures) {
  const Copy own(device);
  Trader trader(own.Path(), exchange);
  trader.GoOn();
  {
    const Album album(trader, pictures);
    LateRequest late(trader, lateness);
    if (trouble == Trouble::LateRequest) late.CatchNext();
    {
      const Misfortune misfortune(trader, trouble);
      exchange.trade(trader);
    }
    if (trouble >= Trouble::LostAnswer) exchange.trade(trader);
    trader.GoOn();
    late.Arrive();
  }
  ExpectAgreement(trader, terms);
  if (terms.before.done && trader.Count().done == terms.before.done)
    throw std::runtime_error("It does not happen, though the servers are well again");
  return {};
}

Json GoOnFrom(const std::string& picture, const Exchange& exchange, const Terms& terms, int32_t lateness) {
  const Copy own(picture);
  Trader trader(own.Path(), exchange);
  LateRequest late(trader, lateness);
  trader.GoOn();
  late.Arrive();
  ExpectAgreement(trader, terms);
  return {};
}

// One exchange, and all that is tried with it.
class Case {
 public:
  Case(const Exchange& exchange, const std::set<Trouble>& troubles, std::string folder,
       std::deque<Work>& waiting)
      : exchange(exchange), troubles(troubles), folder(std::move(folder)), waiting(waiting) {
    Try(
        "before it", [this] { return Prepare(this->exchange, device.Path()); },
        [this](bool isRight, const Json&) {
          if (isRight) LearnTerms();
        });
  }

  Verdict verdict;

 private:
  void LearnTerms() {
    Try(
        "without trouble", [this] { return TradeInPeace(exchange, device.Path()); },
        [this](bool isRight, const Json& learnt) {
          if (!isRight) return;
          terms = engine::Read<Terms>(learnt);
          for (const auto& [name, trouble] : EnumNames(Trouble())) {
            if (troubles.contains(trouble) && CanMeet(trouble)) TradeIn(name, trouble);
          }
        });
  }

  bool CanMeet(Trouble trouble) const {
    if (trouble == Trouble::Saving) return !*exchange.done.text;  // the others save at each step themselves
    return trouble < Trouble::Spending ||
           (*exchange.command && (trouble != Trouble::Spending || exchange.price));
  }

  void TradeIn(const std::string& name, Trouble trouble) {
    const std::string pictures = folder + "/" + name;
    fs::create_directories(pictures);
    for (int32_t lateness = 0; lateness <= (trouble == Trouble::LateRequest ? kMostLateness : 0);
         ++lateness) {
      Try(
          Format("{0} ({1})", name, lateness),
          [=, this] {
            return TradeInTrouble(trouble, lateness, exchange, device.Path(), terms,
                                  lateness == 0 ? pictures : "");
          },
          [=, this](bool, const Json&) {
            if (lateness > 0) return;
            for (const auto& picture : fs::directory_iterator(pictures)) GoOn(picture.path());
          });
    }
  }

  void GoOn(const std::string& picture) {
    const int32_t lateness = std::stoi(fs::path(picture).filename()) % (kMostLateness + 1);
    Try(
        picture, [=, this] { return GoOnFrom(picture, exchange, terms, lateness); },
        [picture](bool isRight, const Json&) {
          if (isRight) fs::remove_all(picture);
        });
  }

  void Try(const std::string& name, std::function<Json()> run, std::function<void(bool, const Json&)> next) {
    waiting.push_back({std::move(run), [=, this](const std::string& failure, const Json& result) {
                         ++verdict.tried;
                         if (!failure.empty()) {
                           ++verdict.failed;
                           std::printf("FAILED %s, %s\n  %s\n", exchange.name, name.c_str(), failure.c_str());
                         }
                         next(failure.empty(), result);
                       }});
  }

  const Exchange& exchange;
  const std::set<Trouble>& troubles;
  const std::string folder;
  std::deque<Work>& waiting;
  const engine::TemporaryFolder device;
  Terms terms;
};

}  // namespace

Verdict TryExchanges(const std::vector<const Exchange*>& exchanges, const std::set<Trouble>& troubles,
                     int32_t jobs, const std::string& folder) {
  std::deque<Work> waiting;
  std::deque<Case> cases;
  for (const Exchange* exchange : exchanges)
    cases.emplace_back(*exchange, troubles, folder + "/" + exchange->name, waiting);
  RunApart(jobs, waiting);
  Verdict verdict;
  for (const Case& each : cases) {
    verdict.tried += each.verdict.tried;
    verdict.failed += each.verdict.failed;
  }
  return verdict;
}

}  // namespace app
