#pragma once
#include "engine/data/fields.h"

namespace services {

using engine::Json;

// What a command says no with. The game receives the code and the message.
struct Refusal : std::runtime_error {
  Refusal(int64_t code, const std::string& message) : std::runtime_error(message), code(code) {}
  int64_t code;
};
constexpr int64_t kBadField = 400;   // missing or malformed
constexpr int64_t kForbidden = 403;  // a wrong signature, or no right to do this
constexpr int64_t kUnknown = 404;    // no such player, clan, code
constexpr int64_t kConflict = 409;   // claimed before

struct UploadedFile {
  std::string name;
  std::string type;
  std::string data;
};

// One request, with the fields of its form or its address. Asking for a field refuses the request when it is
// of another kind, or larger than any that a game sends. An empty field counts as not sent, except for Has.
class Request {
 public:
  bool Has(std::string_view name) const { return Find(name) != nullptr; }

  // What may be left out.
  std::string Text(std::string_view name) const;
  std::string Text(std::string_view name, size_t least, size_t most) const;  // in units of UTF-16
  // What somebody or something is called. The name that it has had so far may stay.
  std::string Name(std::string_view name, size_t least, size_t most, std::string_view soFar = {}) const;
  int64_t Long(std::string_view name, int64_t otherwise = 0) const;
  double Double(std::string_view name) const;  // finite
  bool Flag(std::string_view name) const;
  Json Parsed(std::string_view name) const;                    // a field that holds shallow JSON; else null
  std::vector<std::string> List(std::string_view name) const;  // name[0], name[1] and so on

  // What may not.
  const std::string& Need(std::string_view name) const;
  int64_t NeedLong(std::string_view name) const;
  double NeedDouble(std::string_view name) const;
  const UploadedFile& File(std::string_view name) const;

  // The server does, before any command: not too many fields, none too long, and all in UTF-8.
  void CheckForm() const;
  bool HasTooMany() const { return fields.size() + files.size() > kMostFields; }

  std::string path;
  std::vector<std::pair<std::string, std::string>> fields;  // in the order sent
  std::vector<std::pair<std::string, UploadedFile>> files;

 private:
  static constexpr size_t kMostFields = 2000;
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
  static Answer Status(int32_t status);  // of HTTP, and nothing else

  int32_t status = 200;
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

}  // namespace services
