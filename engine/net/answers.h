#pragma once
#include "engine/net/http.h"

namespace engine {

// What a test does to the answers of servers. A command names every address whose path ends in it.
//
//   auto& answers = The<Answers>();
//   answers.Replace("state/save", Answers::NoConnection());   // this server is not asked any more
//   answers.Hold("clan/view");                                // these answers come late ...
//   answers.Release("clan/view", 1);                          // ... here the second one before the first
//
class Answers {
 public:
  static HttpReply NoConnection() { return {HttpReply::Outcome::NoConnection, 0, "There is no connection"}; }
  static HttpReply Status(int32_t status);
  static HttpReply Text(std::string body);

  // The answer from now on, or to the next so many requests.
  void Replace(std::string command, HttpReply answer, int32_t times = std::numeric_limits<int32_t>::max());

  // The server is asked, but what it says waits; for longer than the request's time-out, and it is a
  // time-out.
  void Hold(std::string command) { held.push_back(std::move(command)); }
  size_t Held(std::string_view command) const;           // how many wait just now
  void Release(std::string_view command);                // lets go what waits; later answers are held again
  void Release(std::string_view command, size_t index);  // only one, counted from the oldest

  // The servers are asked, and this may change what each says, or the file that it sends.
  using Tamperer = std::function<void(const std::string& url, std::string& body)>;
  void Tamper(Tamperer change) { tamperer = std::move(change); }

  // Ends Replace and Hold, and lets go what waits.
  void Restore(std::string_view command);

 private:
  friend class Http;
  struct Replacement {
    std::string command;
    HttpReply answer;
    int32_t times = 0;
  };
  struct Waiting {
    const void* call = nullptr;
    std::string url;
    bool released = false;
  };
  std::optional<HttpReply> TakeReplacement(std::string_view url);
  bool MustWait(const void* call, std::string_view url);
  void Forget(const void* call);

  std::vector<Replacement> replacements;
  std::vector<std::string> held;
  std::vector<Waiting> waiting;
  Tamperer tamperer;
};

}  // namespace engine
