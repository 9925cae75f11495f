#pragma once
#include "engine/data/fields.h"
#include "engine/net/http.h"
#include "foundation/base/callbacks.h"

// How the game talks to its servers:
//
//   NetworkApiRequest request(address + "/code/use");
//   request.AddRequestValue("code", code);
//   AsyncResultOf<Json> reply = co_await request.Start();
//   if (!reply.Success()) ...
//
// A request is sent once. It ends in exactly one result, also when the request object or whoever sent it has
// gone. A cancelled one throws Cancelled, as every wait does.

namespace Tovaru::GameCore::Networking {

class NetworkRequest {
 public:
  explicit NetworkRequest(std::string url, engine::Json data = engine::Json::Object());

  // A second value takes the place of the first. Null adds nothing.
  void AddRequestValue(const std::string& name, engine::Json value);
  void AddHeader(const std::string& name, std::string value);
  const engine::Json& Data() const { return data; }

  int32_t RequestTimeout = 10;  // seconds

 protected:
  engine::HttpRequest Complete(engine::HttpRequest request) const;  // with headers and time-out
  std::string url;
  engine::Json data;

 private:
  engine::HttpFields headers;
};

// A form, as multipart when it has files. Lists are sent as name[0], name[1] and so on, objects as JSON.
class NetworkApiRequest : public NetworkRequest {
 public:
  using NetworkRequest::NetworkRequest;
  void AddFile(const std::string& name, std::string bytes, std::string fileName, std::string mime);
  // The "response" of the server's envelope.
  engine::Task<AsyncResultOf<engine::Json>> Start(engine::CancelToken token = {});

 private:
  std::vector<engine::HttpPart> files;
};

// Its data stands in the address.
class NetworkGetRequest : public NetworkRequest {
 public:
  using NetworkRequest::NetworkRequest;
  engine::Task<AsyncResultOf<engine::Json>> Start(engine::CancelToken token = {});
};

// Downloads into a file of its own, whose path is the result. From then on the file is the caller's, and no
// other download takes its name before this object goes.
class NetworkFileRequest : public NetworkRequest {
 public:
  NetworkFileRequest(std::string fileNameTemplate, std::string url);  // "archive_{0}.zip"
  engine::Task<AsyncResultOf<std::string>> Start(engine::CancelToken token = {});

 private:
  std::string fileNameTemplate;
  std::shared_ptr<const std::string> file;
};

// What every server wraps its answers in: {"error_code": 0, "response": ...}, or a code with an "error_msg".
// A code of 0 without a response is a failure too.
AsyncResultOf<engine::Json> ReadEnvelope(const engine::Json& reply);

// The answer as a record of its fields. One that is no object fails with "Parse server answer error".
//   Task<AsyncResultOf<Player>> asking = ReadReply<Player>(request.Start());
template <class T>
engine::Task<AsyncResultOf<T>> ReadReply(engine::Task<AsyncResultOf<engine::Json>> sending) {
  AsyncResultOf<engine::Json> reply = co_await sending;
  if (!reply.Success()) co_return AsyncResultOf<T>(*reply.ErrorCode, reply.ErrorMessage);
  if (!reply.Result.IsObject()) co_return AsyncResultOf<T>(kLocalFailure, "Parse server answer error");
  co_return AsyncResultOf<T>(engine::Read<T>(reply.Result));
}

}  // namespace Tovaru::GameCore::Networking
