/*
 * Starts the waits of a plan on one device, then brings the player back to copies of it by several
 * ways and checks that each wait has shrunk by the time that has passed. Begin runs first, and its
 * result is kept in begun, against which the later attempts are measured. Its callback queues
 * Leave, whose returns fill folders with pictures, and each picture is then queued by GoOn for a
 * return of its own. A plan that names a picture goes straight to GoOn.
 */
#include "tests/exchanges/absence.h"

#include "engine/core/format.h"
#include "engine/core/loop.h"
#include "engine/net/answers.h"

namespace app {

using engine::Format;
using engine::Json;
using engine::The;
namespace fs = std::filesystem;

namespace {

constexpr double kFirstAbsence = 40 * kMinute, kSecondAbsence = 15 * kMinute, kQuestion = 10 * kMinute;
constexpr double kTolerance = 60;
constexpr const char *kTimeService = "/api/gettime", *kTime = "time";
constexpr Exchange kNoExchange{"", "", "", {}, nullptr, nullptr};

double Now() { return double(The<engine::WallClock>().UnixSeconds()); }

Json Begin(const std::vector<const Wait*>& waits, const std::string& device) {
  Trader trader(device, kNoExchange);
  for (const Wait* wait : waits) wait->begin(trader);
  trader.Wait(5);
  // The time of the start lies beside the waits under their names, so no wait may be called
  // "time".
  Json begun = Json::Object({{kTime, Now()}});
  for (const Wait* wait : waits) {
    const double left = wait->secondsLeft();
    if (left <= 0) throw std::runtime_error(Format("Nobody waits for {0}", wait->name));
    begun.Set(wait->name, left);
  }
  The<engine::Loop>().Quit();
  return begun;
}

void ExpectRightTime(const std::vector<const Wait*>& waits, const Json& begun) {
  std::string faults;
  for (const Wait* wait : waits) {
    // With 3600 seconds left at the start and 2400 passed, 1200 are due; 1150 is accepted, 1100 is
    // not. A wait that is over counts as 0 on both sides.
    const double due = std::max(0.0, begun[wait->name].AsDouble() - (Now() - begun[kTime].AsDouble()));
    const double left = std::max(0.0, wait->secondsLeft());
    if (std::abs(left - due) > kTolerance)
      faults += Format("\n  {0} takes {1:0} more seconds instead of {2:0}", wait->name, left, due);
  }
  if (!faults.empty())
    throw std::runtime_error(
        Format("{0:0} seconds have passed:{1}", Now() - begun[kTime].AsDouble(), faults));
}

// Nobody can say what time it is, and the player does not look for a while.
void LeaveQuestionOpen(Trader& trader) {
  auto& answers = The<engine::Answers>();
  answers.Replace(kTimeService, engine::Answers::NoConnection());
  const auto isAsked = [&] { return trader.game.driver->SeesText("Try again"); };
  if (!trader.WaitUntil(isAsked)) throw std::runtime_error("The start asks nothing");
  trader.game.BeAway(kQuestion);
  trader.Wait(kQuestion);
  // The service must answer again before the tap, or the new try would fail like the first.
  answers.Restore(kTimeService);
  trader.game.driver->TapText("Try again");
}

Json ComeBack(Way way, bool hasQuestion, const std::string& device, const std::vector<const Wait*>& waits,
              const Json& begun, const std::string& pictures) {
  // Works on a copy, so that the device stays as Begin left it for the other ways.
  const Copy own(device);
  GoElsewhere(way, own.Path());
  std::optional<Album> album;
  const auto meanwhile = [&](Trader& trader) {
    album.emplace(trader, pictures);
    if (hasQuestion) LeaveQuestionOpen(trader);
  };
  Trader trader(own.Path(), kNoExchange, {.secondsAway = kFirstAbsence, .way = way, .meanwhile = meanwhile});
  trader.GoOn();
  // Declared before the trader, the album would outlive him, so it is closed here while he still
  // exists.
  album.reset();
  ExpectRightTime(waits, begun);
  return {};
}

Json ComeBackFrom(const std::string& picture, Way way, const std::vector<const Wait*>& waits,
                  const Json& begun) {
  const Copy own(picture);
  // The picture may have been taken while he was elsewhere, so his own servers are put back before
  // the next journey.
  GoHome(own.Path());
  Travel(way, own.Path(), kNoExchange);
  const Trader trader(own.Path(), kNoExchange, {.secondsAway = kSecondAbsence});
  ExpectRightTime(waits, begun);
  return {};
}

}  // namespace

Absence::Absence(const Plan& plan, std::deque<Work>& waiting)
    : Attempts("waits", plan.isWhole, waiting), plan(plan), folder(plan.folder + "/waits") {
  Try(
      "the beginning", [this] { return Begin(this->plan.waits, device.Path()); },
      [this](bool isRight, const Json& result) {
        begun = result;
        if (!this->plan.picture.empty()) return GoOn(this->plan.picture);
        if (isRight) Leave();
      });
}

void Absence::Leave() {
  for (const bool hasQuestion : {false, true}) {
    for (const Way way : plan.ways) {
      const std::string name = engine::NameOf(way) + (hasQuestion ? ", with a question at the start" : "");
      const std::string pictures = folder + "/" + name;
      fs::create_directories(pictures);
      Try(
          name, [=, this] { return ComeBack(way, hasQuestion, device.Path(), plan.waits, begun, pictures); },
          [=, this](bool, const Json&) {
            // Runs once the attempt is over, when its pictures are complete, and follows them even
            // if that attempt failed.
            for (const auto& picture : fs::directory_iterator(pictures)) GoOn(picture.path());
          });
    }
  }
}

void Absence::GoOn(const std::string& path) {
  // The callbacks share the picture, so its folder is removed when the last of them is gone,
  // unless one failed or the plan named it.
  const auto picture = std::make_shared<Picture>(path, path == plan.picture);
  for (const Way way : Choose(plan.ways)) {
    Try(
        Format("{0}, {1}", path, engine::NameOf(way)),
        [=, this] { return ComeBackFrom(path, way, plan.waits, begun); },
        [picture](bool isRight, const Json&) { picture->isWanted |= !isRight; });
  }
}

}  // namespace app
