#include "foundation/net/network_request.h"

#include <filesystem>

#include "engine/core/format.h"
#include "engine/data/files.h"
#include "foundation/base/logger.h"

using engine::HttpFields;
using engine::HttpReply;
using engine::HttpRequest;
using engine::Json;
using engine::Task;
using engine::The;

namespace Tovaru::GameCore::Networking {

using JsonResult = AsyncResultOf<Json>;
using FileResult = AsyncResultOf<std::string>;

namespace {

void Set(HttpFields& fields, std::string name, std::string value) {
  auto at = std::find_if(fields.begin(), fields.end(), [&](auto& field) { return field.first == name; });
  if (at != fields.end()) {
    at->second = std::move(value);
  } else {
    fields.emplace_back(std::move(name), std::move(value));
  }
}

// None when an item of a list has no value. The log gets its name only: values may be secret.
std::optional<HttpFields> Flatten(const std::string& url, const Json& data) {
  HttpFields fields;
  for (auto& [name, value] : data.AsObject()) {
    if (!value.IsList()) Set(fields, name, value.AsText("null"));
    for (size_t i = 0; i < value.AsList().size(); ++i) {
      std::string itemName = engine::Format("{0}[{1}]", name, i);
      if (value[i].IsNothing()) {
        Logger::Exception("ArgumentNullException in NetworkApiRequest. url: " + url.substr(0, url.find('?')) +
                          "; item.Key: " + itemName + "; item.Value: *nothing*");
        return {};
      }
      Set(fields, std::move(itemName), value[i].AsText());
    }
  }
  return fields;
}

// An answer to a GET need not have a response.
JsonResult ReadGetEnvelope(const Json& reply) {
  const int64_t code = reply["error_code"].AsLong();
  if (code != 0 || reply["response"].IsNull()) return {code, reply["error_message"].AsText()};
  return reply["response"];
}

Task<JsonResult> Ask(HttpRequest request, JsonResult (*read)(const Json&), engine::CancelToken token) {
  const HttpReply reply = co_await The<engine::Http>().Fetch(std::move(request), std::move(token));
  if (!reply.IsDone()) co_return JsonResult(reply.status, reply.error);
  const auto json = reply.body.empty() ? Json() : Json::TryParse(reply.body);
  if (!json) co_return JsonResult(kLocalFailure, "The server's answer is no JSON");
  if (json->IsNothing()) co_return JsonResult(kLocalFailure, "responseData is null");
  co_return read(*json);
}

// The files of downloads, each as long as somebody holds it.
class Downloads {
 public:
  std::shared_ptr<const std::string> Take(const std::string& nameTemplate) {
    for (int number = 1;; ++number) {
      const std::string name = "downloads/" + engine::Format(nameTemplate, number);
      auto path = std::make_shared<const std::string>(The<engine::DataFolder>().Path(name));
      std::weak_ptr<const std::string>& holder = holders[*path];
      if (!holder.expired()) continue;
      holder = path;
      return path;
    }
  }

 private:
  std::map<std::string, std::weak_ptr<const std::string>> holders;
};

Task<FileResult> Download(HttpRequest request, std::shared_ptr<const std::string> file,
                          engine::CancelToken token) {
  const HttpReply reply = co_await The<engine::Http>().Fetch(std::move(request), std::move(token));
  if (!reply.IsDone()) co_return FileResult(reply.status, reply.error);
  co_return *file;
}

}  // namespace

NetworkRequest::NetworkRequest(std::string url, Json data) : url(std::move(url)), data(std::move(data)) {}

void NetworkRequest::AddRequestValue(const std::string& name, Json value) {
  if (!value.IsNothing()) data.Set(name, std::move(value));
}

void NetworkRequest::AddHeader(const std::string& name, std::string value) {
  Set(headers, name, std::move(value));
}

HttpRequest NetworkRequest::Complete(HttpRequest request) const {
  request.headers = headers;
  request.timeout = RequestTimeout;
  return request;
}

void NetworkApiRequest::AddFile(const std::string& name, std::string bytes, std::string fileName,
                                std::string mime) {
  files.push_back({name, std::move(bytes), std::move(mime), std::move(fileName)});
}

Task<JsonResult> NetworkApiRequest::Start(engine::CancelToken token) {
  auto fields = Flatten(url, data);
  if (!fields) return Task<JsonResult>::Done(kLocalFailure, "Request not prepared");
  if (files.empty())
    return Ask(Complete(HttpRequest::Post(url, std::move(*fields))), ReadEnvelope, std::move(token));
  std::vector<engine::HttpPart> parts;
  for (auto& [name, value] : *fields) parts.push_back({name, std::move(value), "application/json"});
  parts.insert(parts.end(), files.begin(), files.end());
  return Ask(Complete(HttpRequest::PostParts(url, std::move(parts))), ReadEnvelope, std::move(token));
}

Task<JsonResult> NetworkGetRequest::Start(engine::CancelToken token) {
  const auto fields = Flatten(url, data);
  if (!fields) return Task<JsonResult>::Done(kLocalFailure, "Request not prepared");
  return Ask(Complete(HttpRequest::Get(url, *fields)), ReadGetEnvelope, std::move(token));
}

NetworkFileRequest::NetworkFileRequest(std::string fileNameTemplate, std::string url)
    : NetworkRequest(std::move(url)), fileNameTemplate(std::move(fileNameTemplate)) {
  if (this->fileNameTemplate.find("{0") == std::string::npos) {
    throw std::invalid_argument("The file name " + this->fileNameTemplate + " has no place {0} for a number");
  }
}

Task<FileResult> NetworkFileRequest::Start(engine::CancelToken token) {
  file = The<Downloads>().Take(fileNameTemplate);
  try {
    std::filesystem::create_directories(std::filesystem::path(*file).parent_path());
    engine::DeleteFile(*file);  // left by an earlier run
  } catch (const std::exception& error) {
    return Task<FileResult>::Done(kLocalFailure, error.what());
  }
  return Download(Complete(HttpRequest::Download(url, *file)), file, std::move(token));
}

JsonResult ReadEnvelope(const Json& reply) {
  const int64_t code = reply["error_code"].AsLong();
  const Json& response = reply["response"];
  if (code == 0 && !response.IsNothing()) return response;
  for (const char* name : {"error_msg", "error_message"}) {
    if (!reply[name].IsNothing()) return {code, reply[name].AsText()};
  }
  return {code, {}};
}

}  // namespace Tovaru::GameCore::Networking
