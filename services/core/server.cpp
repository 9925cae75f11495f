#include "services/core/server.h"

#include <httplib.h>

#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/core/url.h"
#include "engine/data/files.h"

namespace services {

using engine::The;

namespace {

constexpr size_t kLargestRequest = 32 << 20;

constexpr Sql kDeals = R"(
  CREATE TABLE deals (sender TEXT, id TEXT, answer TEXT NOT NULL, PRIMARY KEY (sender, id)) WITHOUT ROWID)";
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

void AddFields(std::string_view text, Request& request) {
  if (text.starts_with('?')) text.remove_prefix(1);
  while (!text.empty()) {
    const std::string_view field = text.substr(0, text.find('&'));
    text.remove_prefix(std::min(text.size(), field.size() + 1));
    const size_t sign = std::min(field.find('='), field.size());
    if (field.empty()) continue;
    request.fields.emplace_back(engine::PercentDecode(field.substr(0, sign), true),
                                engine::PercentDecode(field.substr(std::min(field.size(), sign + 1)), true));
  }
}

// Only quotes and line ends are escaped in the names of parts.
std::string PartName(std::string name) {
  for (auto [escaped, plain] : {std::pair{"%22", "\""}, {"%0D", "\r"}, {"%0A", "\n"}}) {
    for (size_t at = 0; (at = name.find(escaped, at)) != name.npos; ++at) name.replace(at, 3, plain);
  }
  return name;
}

bool ReadParts(const httplib::ContentReader& read, Request& request) {
  std::string* data = nullptr;
  return read(
      [&](const httplib::MultipartFormData& part) {
        if (part.filename.empty()) {
          data = &request.fields.emplace_back(PartName(part.name), "").second;
        } else {
          data = &request.files
                      .emplace_back(PartName(part.name),
                                    UploadedFile{PartName(part.filename), part.content_type})
                      .second.data;
        }
        return true;
      },
      [&](const char* bytes, size_t size) {
        data->append(bytes, size);
        return true;
      });
}

bool ReadForm(const httplib::ContentReader& read, Request& request) {
  std::string text;
  const bool complete = read([&](const char* bytes, size_t size) {
    text.append(bytes, size);
    return true;
  });
  AddFields(text, request);
  return complete;
}

}  // namespace

Server::Server()
    : clock(The<engine::WallClock>()),
      chance(uint64_t(The<engine::Random>().Range(0, INT32_MAX))),
      database(DatabasePath(), clock, [this](std::string problem) { Report(std::move(problem)); }),
      http(std::make_unique<httplib::Server>()) {
  database.Declare({"deals", {kDeals, kDealsInTheirOrder}});
  frames = The<engine::Loop>().On(engine::Phase::Input, [this] { LogProblems(); });
}

Server::~Server() {
  if (thread.joinable()) {
    while (!http->is_running()) std::this_thread::yield();  // a stop before that would be missed
    http->stop();
    thread.join();
  }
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
  http->Get(".*", [this](const auto& asked, auto& response) { Reply(asked, response, nullptr); });
  http->Post(".*",
             [this](const auto& asked, auto& response, const auto& body) { Reply(asked, response, &body); });
  http->new_task_queue = [] { return new httplib::ThreadPool(4); };
  http->set_keep_alive_max_count(1);  // or a connection at rest would hold up the end of the game
  http->set_tcp_nodelay(true);
  http->set_payload_max_length(kLargestRequest);

  if (port == 0) {
    port = http->bind_to_any_port("127.0.0.1");
  } else if (!http->bind_to_port("127.0.0.1", port)) {
    throw std::runtime_error("Port " + std::to_string(port) + " is taken: give the servers another one");
  }
  address = "http://127.0.0.1:" + std::to_string(port);
  thread = std::thread([this] { http->listen_after_bind(); });
  return address;
}

void Server::Reply(const httplib::Request& asked, httplib::Response& response,
                   const httplib::ContentReader* body) {
  Request request;
  request.path = asked.path;
  const std::string_view target = asked.target;
  AddFields(target.substr(std::min(target.size(), target.find('?'))), request);
  // A request that broke off halfway changes nothing.
  if (body && !(asked.is_multipart_form_data() ? ReadParts : ReadForm)(*body, request)) return;
  try {
    if (std::optional<Answer> answer = Run(request)) {
      response.status = answer->status;
      response.set_content(answer->body, answer->type);
    } else {
      response.status = 404;
    }
  } catch (const std::exception& problem) {
    response.status = 500;
    Report("The local servers failed over " + request.path + ": " + problem.what());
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
  if (deal.empty()) return route.run(request);
  const std::string sender = route.sender.empty() ? "" : request.Text(route.sender);
  const Json given = database.Value("SELECT answer FROM deals WHERE sender = ? AND id = ?", sender, deal);
  if (given.IsText()) return Answer::Bytes(given.Text(), "application/json");
  Answer answer = route.run(request);
  database.Run("INSERT INTO deals (sender, id, answer) VALUES (?, ?, ?)", sender, deal, answer.body);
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
