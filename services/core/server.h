#pragma once
#include <mutex>
#include <thread>

#include "engine/core/clock.h"
#include "engine/core/event.h"
#include "engine/core/random.h"
#include "engine/data/record_file.h"

namespace httplib {
class ContentReader;
class Server;
struct Request;
struct Response;
}  // namespace httplib

namespace services {

using engine::Json;

// What a command says no with. The game receives the code and the message.
struct Refusal : std::runtime_error {
  Refusal(int64_t code, const std::string& message) : std::runtime_error(message), code(code) {}
  int64_t code;
};
constexpr int64_t kMissingField = 400;
constexpr int64_t kWrongKey = 403;

struct UploadedFile {
  std::string name;
  std::string type;
  std::string data;
};

// One request, with the fields of its form or its address.
class Request {
 public:
  bool Has(std::string_view name) const { return Find(name) != nullptr; }
  std::string Text(std::string_view name) const;         // "" when it was not sent
  const std::string& Need(std::string_view name) const;  // refuses the request when it was not sent, or empty
  int64_t Long(std::string_view name, int64_t otherwise = 0) const;
  double Double(std::string_view name, double otherwise = 0) const;
  bool Flag(std::string_view name) const;
  Json Parsed(std::string_view name) const;  // a field that holds JSON; null when it holds none
  std::vector<std::string> List(std::string_view name) const;  // name[0], name[1] and so on
  const UploadedFile& File(std::string_view name) const;       // refuses the request when it was not sent

  // Signed requests carry a random text in "rand_key" and, in "key", the digest over some texts in a row.
  // Each command knows which ones: request.CheckKey({request.Text("rand_key"), id, secret});
  void CheckKey(std::initializer_list<std::string_view> signedTexts) const;

  std::string path;
  std::vector<std::pair<std::string, std::string>> fields;  // in the order sent
  std::vector<std::pair<std::string, UploadedFile>> files;

 private:
  const std::string* Find(std::string_view name) const;
};

// What goes back. A command returns its response, and the envelope comes by itself.
struct Answer {
  Answer(const Json& response);
  template <class T>
  Answer(const T& response) : Answer(ToJson(response)) {}  // a record, a list of them, a number
  Answer(const Refusal& refusal);
  static Answer Whole(const Json& reply);  // without an envelope
  static Answer Bytes(std::string data, std::string type = "application/octet-stream");

  std::string body;
  std::string type = "application/json";

 private:
  Answer() = default;
  template <class T>
  static Json ToJson(const T& value) {
    if constexpr (std::is_convertible_v<const T&, Json>) {
      return value;
    } else {
      return engine::Write(value);
    }
  }
};

// What an area of the servers knows. Read it through *, and change it through Change: then it is written to
// its file when the command has succeeded, and goes back to what it was when it fails.
class AnyState {
 public:
  virtual ~AnyState() = default;

 protected:
  friend class Server;
  virtual void Keep() = 0;
  virtual void TakeBack() = 0;
  bool changed = false;
};

template <class T>
class State : public AnyState {
 public:
  explicit State(const std::string& name) : file("servers/" + name + ".json") {}
  const T& operator*() const { return *file; }
  const T* operator->() const { return &*file; }
  T& Change() {
    changed = true;
    return *file;
  }

 private:
  void Keep() override { file.SaveOrThrow(); }
  void TakeBack() override { file.TakeBack(); }
  engine::RecordFile<T> file;
};

// The servers that the game talks to, in one: for players without a network, and for tests. Each area adds
// its commands in a file of its own:
//
//   void AddClanCommands(Server& server) {
//     auto& clans = server.Keep<Clans>("clans");
//     server.Add("/clans/clan/view", [&clans](const Request& request) -> Answer {
//       const Clan* clan = clans->Find(request.Need("clan_id"));
//       if (!clan) throw Refusal(5, "There is no such clan");
//       return *clan;
//     });
//   }
//
// Commands run one at a time on a thread of the server. So they use what they get here, and never The<...>().
class Server {
 public:
  using Command = std::function<Answer(const Request&)>;

  Server();
  ~Server();

  // A later command takes the place of an earlier one: so tests script what a server does.
  void Add(const std::string& path, Command command);
  std::vector<std::string> Commands() const;
  template <class T>
  State<T>& Keep(const std::string& name) {
    auto state = std::make_unique<State<T>>(name);
    State<T>& result = *state;
    std::lock_guard lock(turn);
    states.push_back(std::move(state));
    return result;
  }

  // Listens on this computer only. Port 0 takes one that is free. Returns "http://127.0.0.1:PORT".
  std::string Start(int port = 0);
  const std::string& Address() const { return address; }

  int64_t UnixSeconds() const { return clock.UnixSeconds(); }  // the clock of the game
  engine::Random& Chance() { return chance; }                  // seeded by the game's, then on its own

 private:
  void Reply(const httplib::Request& asked, httplib::Response& response, const httplib::ContentReader* body);
  std::optional<Answer> Run(const Request& request);  // none: there is no such command
  void Settle(bool succeeded);
  void LogProblems();

  engine::WallClock& clock;
  engine::Random chance;
  mutable std::mutex turn;  // held by the command that runs
  std::map<std::string, Command, std::less<>> commands;
  std::vector<std::unique_ptr<AnyState>> states;

  std::mutex problemsTurn;
  std::vector<std::string> problems;  // for the log, which belongs to the main thread
  engine::Subscription frames;

  std::string address;
  std::unique_ptr<httplib::Server> http;
  std::thread thread;
};

}  // namespace services
