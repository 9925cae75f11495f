#pragma once
#include <chrono>
#include <list>
#include <thread>

#include "services/core/request.h"

namespace services {

// Takes requests over HTTP, from this computer only. One thread reads and answers them all, each as far as it
// has come: so whoever is slow keeps nobody waiting. Nor does he stay for ever, as there is a time limit from
// his first byte to the last of his answer.
class Listener {
 public:
  using Reply = std::function<Answer(const Request&)>;  // called on the listener's thread

  // Port 0 takes one that is free. Throws when it cannot have the port.
  Listener(int port, Reply reply, std::chrono::milliseconds patience = std::chrono::seconds(20));
  Listener(const Listener&) = delete;
  ~Listener();  // at once, whoever is still talking

  int Port() const;

 private:
  class Visit;
  void Run();
  void Welcome();

  const int socket;
  const Reply reply;
  const std::chrono::milliseconds patience;
  std::list<Visit> visits;  // the oldest first
  std::thread thread;
};

}  // namespace services
