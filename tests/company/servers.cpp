/*
 * Runs the company's servers on a port and a clock that the host sets, and judges on demand
 * whether all is well. ServeCompany collects logged errors as they come, and Judge adds what the
 * books and the players' view files show to be wrong. The views have to be written before the
 * judge is called.
 */
#include "tests/company/servers.h"

#include "engine/core/format.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/core/text.h"
#include "engine/data/content.h"
#include "engine/data/files.h"
#include "services/commands.h"
#include "services/core/server.h"
#include "tests/company/books.h"
#include "tests/company/member.h"

namespace app {

using engine::Format;
using engine::Json;
using engine::The;

namespace {

// Whoever has played on several servers has what all of them have given him.
std::string FaultsOfWealth(const Json& view, const Json& givenHere) {
  std::string faults;
  for (const auto& [currency, has] : view["has"].AsObject()) {
    // With 100 at first, 50 given here, 20 at home and 30 still waiting, 140 are due.
    double due = view["had"][currency].AsDouble() + givenHere[currency].AsDouble() +
                 view["home"]["given"][currency].AsDouble();
    for (const char* place : {"home", "company"}) due -= view[place]["waiting"][currency].AsDouble();
    if (std::abs(has.AsDouble() - due) > 0.01)
      faults += Format("has {0} {1} instead of {2}; ", has.AsDouble(), currency, due);
  }
  return faults;
}

// Wealth is checked wherever a player is, but his view of these servers only while he is in
// company, since otherwise it is old.
std::string Judge(const Books& books, const std::string& folder, std::span<const std::string> players) {
  std::string faults = books.Faults();
  for (const std::string& name : players) {
    const Json view = ViewOf(folder, name);
    const Json& here = view["company"];
    std::string own = FaultsOfWealth(view, here.IsObject() ? books.GivenTo(here) : Json());
    if (view["place"].Text() == "company") own += books.FaultsOf(here);
    if (!own.empty()) faults += Format("{0} {1}\n", name, own);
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
  The<engine::Content>().SetRoot(folder + "/content");
  The<engine::DataFolder>().Set(folder);
  The<engine::WallClock>().Set(std::stoll(beginning[1]));
  auto& server = The<services::Server>();
  services::AddAllCommands(server);
  // Opened before the server starts, so that nothing is given unseen.
  const Books books(server);

  std::string answer = server.Start(std::stoi(beginning[0]));
  for (std::vector<std::string> words; words = engine::Split(host.Pass(answer), " "), words[0] != "end";) {
    answer = "ok";
    if (words[0] == "time") The<engine::WallClock>().Set(std::stoll(words[1]));
    if (words[0] != "judge") continue;
    The<engine::Loop>().Step(0.1f);  // for the log
    // Takes the collected errors out, so each is reported once.
    const std::string faults =
        std::exchange(problems, "") + Judge(books, folder, std::span(words).subspan(1));
    if (faults.empty()) continue;
    answer = folder + "/faults";
    engine::WriteFileSafely(answer, faults);
  }
}

}  // namespace app
