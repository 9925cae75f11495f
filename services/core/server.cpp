/*
 * Runs the commands of the local servers, each in one database transaction under the lock "turn".
 * A request enters at Reply on the listener's thread; Run finds its route and checks form and key,
 * and RunOnce repeats a stored answer or runs the command. A Refusal becomes an ordinary answer,
 * any other exception a status 500 and a report. Reports wait in a list with its own lock until
 * the loop's Answers phase logs them.
 */
#include "services/core/server.h"

#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/data/files.h"

namespace services {

using engine::The;

namespace {

constexpr Sql kDeals = R"(
  CREATE TABLE deals (sender TEXT, id TEXT, answer TEXT NOT NULL, PRIMARY KEY (sender, id)) WITHOUT ROWID)";
// The number records the order of insertion, which RunOnce needs to find the oldest deals. SELECT
// * fits because the old table has just these three columns in this order.
constexpr Sql kDealsInTheirOrder = R"(
  ALTER TABLE deals RENAME TO unordered;
  CREATE TABLE deals (number INTEGER PRIMARY KEY, sender TEXT, id TEXT, answer TEXT NOT NULL,
    UNIQUE (sender, id));
  INSERT INTO deals (sender, id, answer) SELECT * FROM unordered;
  DROP TABLE unordered)";
constexpr int kKeptDeals = 100;  // of each sender: a game that asks for an older one has settled it long ago

std::string DatabasePath() {
  const auto& folder = The<engine::DataFolder>();
  return folder.IsSet() ? folder.Path("servers/servers.db") : "";
}

}  // namespace

Server::Server()
    : clock(The<engine::WallClock>()),
      chance(uint64_t(The<engine::Random>().Range(0, INT32_MAX))),
      database(DatabasePath(), clock, [this](std::string problem) { Report(std::move(problem)); }) {
  database.Declare({"deals", {kDeals, kDealsInTheirOrder}});
  frames = The<engine::Loop>().On(engine::Phase::Answers, [this] { LogProblems(); });
}

Server::~Server() {
  // Goes first, so that no command runs any more while the last reports are logged and the members
  // are destroyed.
  listener.reset();
  LogProblems();
}

void Server::AddRoute(const std::string& path, Route route) {
  std::lock_guard lock(turn);
  routes.insert_or_assign(path, std::move(route));
}

std::map<std::string, Server::Route> Server::Routes() const {
  std::lock_guard lock(turn);
  return routes;
}

Database& Server::Keep(Database::Schema schema) {
  std::lock_guard lock(turn);
  database.Declare(std::move(schema));
  return database;
}

// The lock is not recursive: work, and so every command, must not call Transact, Keep, AddRoute or
// Routes. A Commit that throws is taken back too.
void Server::Transact(const std::function<void(Database&)>& work) {
  std::lock_guard lock(turn);
  try {
    work(database);
    database.Commit();
  } catch (...) {
    database.TakeBack();
    throw;
  }
}

std::string Server::Start(int port) {
  std::lock_guard lock(turn);  // commands name the address too, and may be asked at once
  listener.emplace(port, [this](const Request& request) { return Reply(request); });
  address = "http://127.0.0.1:" + std::to_string(listener->Port());
  return address;
}

Answer Server::Reply(const Request& request) {
  try {
    return Run(request).value_or(Answer::Status(404));
  } catch (const std::exception& problem) {
    Report("The local servers failed over " + request.path + ": " + problem.what());
    return Answer::Status(500);
  }
}

std::optional<Answer> Server::Run(const Request& request) {
  std::optional<Answer> answer;
  try {
    Transact([&](Database&) {
      const auto found = routes.find(request.path);
      if (found == routes.end()) return;
      const Route& route = found->second;
      request.CheckForm();
      if (route.key && request.Need("key") != route.key(request))
        throw Refusal(kForbidden, "The key is wrong");
      answer = RunOnce(route, request);
    });
  } catch (const Refusal& refusal) {
    answer = Answer(refusal);
  }
  return answer;
}

Answer Server::RunOnce(const Route& route, const Request& request) {
  const std::string deal = request.Text("deal_id", 0, 64);
  if (deal.empty() || route.sender.empty() || !route.provesSender) return route.run(request);
  const std::string& sender = request.Need(route.sender);
  const Json given = database.Value("SELECT answer FROM deals WHERE sender = ? AND id = ?", sender, deal);
  // The stored body has its envelope already, so it goes out as bytes and is not wrapped again.
  if (given.IsText()) return Answer::Bytes(given.Text(), "application/json");
  // A refusal leaves here before the INSERT, so its deal_id stays unused and can be tried again.
  Answer answer = route.run(request);
  database.Run("INSERT INTO deals (sender, id, answer) VALUES (?, ?, ?)", sender, deal, answer.body);
  // OFFSET 100 finds the 101st newest deal. With numbers 1 to 101 that is 1, and it goes; with
  // fewer deals the subquery is NULL and nothing is deleted.
  database.Run(R"(DELETE FROM deals WHERE sender = ?1 AND number <= (
      SELECT number FROM deals WHERE sender = ?1 ORDER BY number DESC LIMIT 1 OFFSET ?2))",
               sender, kKeptDeals);
  return answer;
}

void Server::Report(std::string problem) {
  std::lock_guard lock(problemsTurn);
  problems.push_back(std::move(problem));
}

void Server::LogProblems() {
  std::vector<std::string> reports;
  {
    std::lock_guard lock(problemsTurn);
    reports.swap(problems);
  }
  for (auto& report : reports) engine::LogError(report);
}

}  // namespace services
