#pragma once
#include "engine/core/cancel.h"
#include "engine/core/event.h"
#include "engine/core/task.h"

namespace engine {

using HttpFields = std::vector<std::pair<std::string, std::string>>;

// One part of a multipart form; one with a file name counts as a file.
struct HttpPart {
  std::string name;
  std::string data;
  std::string type;  // its content type, such as "application/json"
  std::string fileName;
};

struct HttpRequest {
  static HttpRequest Get(std::string url, const HttpFields& query = {});
  static HttpRequest Post(std::string url, HttpFields form);
  static HttpRequest PostParts(std::string url, std::vector<HttpPart> parts);
  // The file appears, with everything in it, only when the download succeeded.
  static HttpRequest Download(std::string url, std::string file);

  std::string url;
  // Sent in this order; without a body it is a GET.
  std::variant<std::monostate, HttpFields, std::vector<HttpPart>> body;
  HttpFields headers;
  int32_t timeout = 10;  // whole seconds for all of it; 0 waits for ever
  std::string file;
  std::shared_ptr<std::atomic<float>> progress;  // 0 to 1, for whoever wants to watch
};

struct HttpReply {
  enum class Outcome : int32_t {
    Done,
    NoConnection,  // no reply, or only a part of one: refused, timed out, broken off
    BadStatus,     // the server answered with a status of 400 or above
    Cancelled,
  };

  Outcome outcome = Outcome::Done;
  int32_t status = 0;  // 0 when no whole reply came
  std::string error;   // what went wrong, in words
  std::string body;    // empty for downloads
  int64_t size = 0;    // bytes received

  bool IsDone() const { return outcome == Outcome::Done; }
};

// Talks HTTP in the background. Each request ends in exactly one call, on the main thread at the start of a
// frame, also when whoever asked is gone by then: so let callbacks hold a Ref, and ask it.
//
//   HttpReply reply = co_await The<Http>().Fetch(HttpRequest::Post(url, {{"code", code}}));
//   if (!reply.IsDone()) co_return Fail(reply.status, reply.error);
//
class Http {
 public:
  using Callback = std::function<void(const HttpReply&)>;

  Http();
  ~Http();

  // A cancelled request ends with Outcome::Cancelled in the next frame.
  void Send(HttpRequest request, Callback callback, CancelToken token = {});
  // The same to wait for. Waiting for a cancelled one throws Cancelled.
  Task<HttpReply> Fetch(HttpRequest request, CancelToken token = {});

  // For runs that have to repeat: requests go out one after another, and every frame first waits for the
  // answers to all that was asked before it.
  void FinishBeforeFrame(bool on);

 private:
  struct Call;
  class Courier;
  void BeginFrame();
  std::optional<HttpReply> TakeReply(Call& call);

  std::vector<std::shared_ptr<Call>> calls;  // in the order asked
  std::unique_ptr<Courier> courier;
  int64_t sent = 0;
  bool finishBeforeFrame = false;
  Subscription frames;
};

}  // namespace engine
