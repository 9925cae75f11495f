#pragma once
#include <sys/types.h>

#include <cstdio>

namespace app {

// For popen: this word as the shell reads it back, whatever is in it.
std::string Quoted(const std::string& word);

// The servers as the program that several games share. It is stopped when this ends.
class SharedServers {
 public:
  explicit SharedServers(const std::string& data);
  SharedServers(const SharedServers&) = delete;
  ~SharedServers();

  std::string address;  // another one at each start

 private:
  FILE* output = nullptr;
  pid_t process = 0;
};

// How two processes take turns. Whoever waits throws when the other one has ended.
class Turns {
 public:
  explicit Turns(int socket = -1) : socket(socket) {}
  Turns(const Turns&) = delete;

  std::string Wait();                                // returns what the other one has passed
  std::string Pass(const std::string& word = "go");  // and waits for the next turn
  void Tell(const std::string& word);                // and goes on at once

 protected:
  int socket;
};

// Plays in a process of its own, whose failures fail the test. It is forked, so make it before any game:
//
//   OtherProcess bob([](Turns& ann) {
//     PlayedGame game({.server = ann.Wait()});
//     ...
//     ann.Pass();
//   });
//   SharedServers servers(folder.Path());
//   bob.Pass(servers.address);
//   bob.Finish();
class OtherProcess final : public Turns {
 public:
  explicit OtherProcess(const std::function<void(Turns&)>& play);
  ~OtherProcess() { End(); }
  void Finish(const std::string& word = "go");  // passes the last turn, and waits for the end
  void Kill();                                  // at once, as a crash would

 private:
  void End();
  pid_t process = 0;
};

}  // namespace app
