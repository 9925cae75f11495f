#pragma once
#include <mutex>

#include "engine/core/clock.h"
#include "engine/core/event.h"
#include "services/core/listener.h"
#include "services/core/players.h"

namespace services {

// The servers that the game talks to, in one: for players without a network, and for tests. Each area adds
// its tables and commands in files of its own; area.h shows how.
//
// Commands run one at a time on a thread of the server. So they use what they get here, and never The<...>().
// One that is refused, or fails, has changed nothing.
//
// A game whose request costs or pays something may lose the answer. So it adds a field "deal_id" of its own
// making, and whatever it sends again under that id gets the first answer again and does nothing more. That
// holds for commands whose sender is proven: nobody can use up the deals of another.
class Server {
 public:
  using Command = std::function<Answer(const Request&)>;
  struct Route {
    Command run;
    std::function<std::string(const Request&)> key;  // what its field "key" must hold; unset for open ones
    std::string sender;                              // the field that names whose private key is in that
    bool provesSender = true;                        // each time, so the deals are his
  };

  Server();
  ~Server();

  // A later command takes the place of an earlier one: so tests script what a server does.
  void Add(const std::string& path, Command command) { AddRoute(path, {std::move(command)}); }
  void AddRoute(const std::string& path, Route route);
  std::map<std::string, Route> Routes() const;

  Database& Keep(Database::Schema schema);  // adds an area's tables to the one database
  Players& GetPlayers() { return players; }
  void Transact(const std::function<void(Database&)>& work);  // as a command does, from any other thread

  // Listens on this computer only. Port 0 takes one that is free. Returns "http://127.0.0.1:PORT".
  std::string Start(int port = 0);
  const std::string& Address() const { return address; }

  int64_t UnixSeconds() const { return clock.UnixSeconds(); }  // the clock of the game
  engine::Random& Chance() { return chance; }                  // seeded by the game's, then on its own

 private:
  Answer Reply(const Request& request);
  std::optional<Answer> Run(const Request& request);  // none: there is no such command
  Answer RunOnce(const Route& route, const Request& request);
  void Report(std::string problem);
  void LogProblems();

  engine::WallClock& clock;
  engine::Random chance;
  mutable std::mutex turn;  // held by the command that runs
  std::map<std::string, Route> routes;
  Database database;
  Players players{database, chance};

  std::mutex problemsTurn;
  std::vector<std::string> problems;  // for the log, which belongs to the main thread
  engine::Subscription frames;

  std::string address;
  std::optional<Listener> listener;
};

}  // namespace services
