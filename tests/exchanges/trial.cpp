/*
 * Finds out whether both sides of an exchange still agree after something went wrong in it. Trial
 * queues its runs step by step: one prepares the device, one trades undisturbed and reports the
 * terms, then come the troubles, and from the pictures taken during these the game goes on again.
 * Runs have processes of their own, so what they learn comes back as Json to the function that
 * queues the next ones. TryAll fills the queue, has RunApart work it off, and only then adds up
 * the results.
 */
#include "tests/exchanges/trial.h"

#include <filesystem>

#include "engine/core/format.h"
#include "engine/core/loop.h"
#include "tests/exchanges/absence.h"

namespace app {

using engine::Format;
using engine::Json;
namespace fs = std::filesystem;

namespace {

// Lateness runs from 0 to this, which makes five cases; GoOn divides by the same five.
constexpr int32_t kMostLateness = 4;

// What an exchange changes, as a run without trouble has shown.
struct Terms {
  Account before, after;
  // Where only the game knows, it has happened once something has changed.
  double Times(const Account& now) const {
    // With done at 3 before and 4 now this gives 1. Without a query it can only be 0 or 1.
    return now.done ? *now.done - *before.done : double(now.has != before.has);
  }

  static void Fields(auto& self, auto& field) {
    field("before", self.before);
    field("after", self.after);
  }
};

// "" when he has what he should after it was done so many times.
std::string Faults(const Terms& terms, const Account& now) {
  // TradeInPeace refuses terms in which nothing happened, so this never divides by zero. Say the
  // undisturbed trade counted once and left 70 of 100 coins: when it was done twice, the share is
  // 2 and 40 are due.
  const double times = terms.Times(now), share = times / terms.Times(terms.after);
  std::string faults;
  for (const auto& [name, value] : terms.before.has.AsObject()) {
    const double before = value.AsDouble(), after = terms.after.has[name].AsDouble();
    const double due = before + share * (after - before), has = now.has[name].AsDouble();
    if (std::abs(has - due) > 0.01) faults += Format(", has {0} {1} instead of {2}", has, name, due);
  }
  return faults.empty() ? "" : Format("It was done {0} times, and the player{1}", times, faults.substr(1));
}

// An exchange without a query has an empty done on both sides. These are equal, so it gets its
// second try too.
void ExpectAgreement(Trader& trader, const Terms& terms) {
  trader.GoOn();
  if (Faults(terms, trader.Count()).empty()) return;
  // What the servers have not heard of, he can do again.
  if (trader.exchange.isRemembered || trader.Count().done == terms.before.done) {
    trader.exchange.trade(trader);
    trader.GoOn();
  }
  if (const std::string faults = Faults(terms, trader.Count()); !faults.empty())
    throw std::runtime_error(faults);
}

// ---- The runs, each in a process of its own ----

Json Prepare(const Exchange& exchange, const std::string& device) {
  // Works on the device itself and not on a copy, since the later runs start from what it leaves
  // there.
  Trader trader(device, exchange);
  if (exchange.prepare) exchange.prepare(trader);
  trader.GoOn();
  engine::The<engine::Loop>().Quit();
  return {};
}

Json TradeInPeace(const Exchange& exchange, const std::string& device) {
  const Copy own(device);
  Trader trader(own.Path(), exchange);
  // What waits for him at the start has to be in before the first count, or it would pass for a
  // part of the exchange.
  trader.GoOn();
  Terms terms{trader.Count(), {}};
  exchange.trade(trader);
  trader.GoOn();
  terms.after = trader.Count();
  if (terms.Times(terms.after) == 0) throw std::runtime_error("It does not happen");
  return engine::Write(terms);
}

Json ComeHome(const Exchange& exchange, const std::string& device, const Terms& terms) {
  Trader trader(device, exchange);
  ExpectAgreement(trader, terms);
  engine::The<engine::Loop>().Quit();
  return {};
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
      // Ends with its block, so that the second trade below finds the disk and the servers well
      // again.
      const Misfortune misfortune(trader, trouble);
      exchange.trade(trader);
      // On a full disk the game has to refuse before it asks the servers, so their count must not
      // have moved.
      if (trouble == Trouble::FullDisk && *exchange.command && !exchange.isRemembered &&
          trader.Count().done != terms.before.done)
        throw std::runtime_error("It was asked for though it could not be noted");
    }
    const bool isRefused = trouble == Trouble::FullDisk && *exchange.command;
    if (isRefused) trader.GoOn();  // he has read that the game cannot save
    if (isRefused || trouble >= Trouble::LostAnswer) exchange.trade(trader);
    trader.GoOn();
    // Sends the request if too few answers came to set it off; otherwise this does nothing.
    late.Arrive();
  }
  ExpectAgreement(trader, terms);
  // Nothing done and nothing changed would agree as well, so it also has to have happened.
  if (terms.before.done && trader.Count().done == terms.before.done)
    throw std::runtime_error("It does not happen, though the servers are well again");
  return {};
}

Json GoOnFrom(const std::string& picture, Way way, int32_t lateness, const Exchange& exchange,
              const Terms& terms) {
  const Copy own(picture);
  Travel(way, own.Path(), exchange);
  Trader trader(own.Path(), exchange);
  // Takes up a request that was still on its way when the picture was taken.
  LateRequest late(trader, lateness);
  trader.GoOn();
  late.Arrive();
  ExpectAgreement(trader, terms);
  return {};
}

// All that is tried with one exchange.
class Trial final : public Attempts {
 public:
  // Queues the first run only; the others follow from its result. They hold a pointer to this
  // Trial, so it must not move, and TryAll keeps the trials in a deque, which leaves them in place
  // as it grows.
  Trial(const Exchange& exchange, const Plan& plan, std::deque<Work>& waiting)
      : Attempts(exchange.name, plan.isWhole, waiting),
        exchange(exchange),
        plan(plan),
        folder(plan.folder + "/" + exchange.name) {
    turn = size_t(&exchange - AllExchanges().data());
    Try(
        "before it", [this] { return Prepare(this->exchange, home.Path()); },
        [this](bool isRight, const Json&) {
          if (isRight) LearnTerms();
        });
  }

 private:
  void LearnTerms() {
    Try(
        "without trouble", [this] { return TradeInPeace(exchange, home.Path()); },
        [this](bool isRight, const Json& learnt) {
          if (!isRight) return;
          terms = engine::Read<Terms>(learnt);
          if (!plan.picture.empty()) return GoOn(plan.picture);
          plan.ways.size() > 1 ? SeeTheWorld() : MeetTroubles();
        });
  }

  // Who has once been elsewhere is never as he was before.
  void SeeTheWorld() {
    // If he comes home well, his device becomes a second one from which troubles start. If not,
    // they go on with the first alone.
    Try(
        "a first visit to another server",
        [this] {
          CopyDevice(home.Path(), travelled.Path());
          Travel(Way::Elsewhere, travelled.Path(), exchange);
          return ComeHome(exchange, travelled.Path(), terms);
        },
        [this](bool isRight, const Json&) {
          if (isRight) players.push_back({", of a traveller", travelled.Path()});
          MeetTroubles();
        });
  }

  void MeetTroubles() {
    for (const auto& [name, trouble] : EnumNames(Trouble())) {
      if (!plan.troubles.contains(trouble) || !CanMeet(trouble)) continue;
      for (int32_t lateness = 0; lateness <= (trouble == Trouble::LateRequest ? kMostLateness : 0);
           ++lateness) {
        for (const Player& player : Choose(players))
          TradeIn(trouble, lateness, player.device, Format("{0} ({1}){2}", name, lateness, player.name));
      }
    }
  }

  // From Spending on, a trouble holds back the answer to a command, so the exchange needs to have
  // one. Spending also needs a price that can be hidden.
  bool CanMeet(Trouble trouble) const {
    if (trouble == Trouble::Saving) return !*exchange.done.text;  // the others save at each step themselves
    return trouble < Trouble::Spending ||
           (*exchange.command && (trouble != Trouble::Spending || exchange.price));
  }

  // Pictures are taken at lateness 0 alone, because GoOn gives each of them a lateness of its own.
  // They are followed even when this run failed.
  void TradeIn(Trouble trouble, int32_t lateness, const std::string& device, const std::string& name) {
    const std::string pictures = lateness == 0 ? folder + "/" + name : "";
    if (!pictures.empty()) fs::create_directories(pictures);
    Try(
        name, [=, this] { return TradeInTrouble(trouble, lateness, exchange, device, terms, pictures); },
        [=, this](bool, const Json&) {
          if (pictures.empty()) return;
          for (const auto& picture : fs::directory_iterator(pictures)) GoOn(picture.path());
        });
  }

  // The number that begins the picture's name sets the lateness, so --from repeats the same case:
  // 7 % 5 gives 2. All ways share one Picture, and a single failure marks it as wanted.
  void GoOn(const std::string& path) {
    const int32_t lateness = std::stoi(fs::path(path).filename()) % (kMostLateness + 1);
    const auto picture = std::make_shared<Picture>(path, path == plan.picture);
    for (const Way way : Choose(plan.ways)) {
      Try(
          Format("{0}, {1}", path, engine::NameOf(way)),
          [=, this] { return GoOnFrom(path, way, lateness, exchange, terms); },
          [picture](bool isRight, const Json&) { picture->isWanted |= !isRight; });
    }
  }

  struct Player {
    std::string name, device;
  };
  const Exchange& exchange;
  const Plan& plan;
  const std::string folder;
  const engine::TemporaryFolder home, travelled;
  std::vector<Player> players{{"", home.Path()}};
  Terms terms;
};

}  // namespace

Verdict TryAll(const Plan& plan) {
  std::deque<Work> waiting;
  std::deque<Trial> trials;
  for (const Exchange* exchange : plan.exchanges) trials.emplace_back(*exchange, plan, waiting);
  std::optional<Absence> absence;
  if (!plan.waits.empty()) absence.emplace(plan, waiting);
  RunApart(plan.jobs, waiting);
  Verdict all = absence ? absence->Result() : Verdict();
  for (const Trial& each : trials) all += each.Result();
  return all;
}

}  // namespace app
