#include "engine/core/text.h"
#include "engine/data/digest.h"
#include "services/core/server.h"

namespace services {

const std::string* Request::Find(std::string_view name) const {
  auto at = std::find_if(fields.begin(), fields.end(), [&](auto& field) { return field.first == name; });
  return at == fields.end() ? nullptr : &at->second;
}

std::string Request::Text(std::string_view name) const {
  const std::string* found = Find(name);
  return found ? *found : "";
}

const std::string& Request::Need(std::string_view name) const {
  const std::string* found = Find(name);
  if (!found || found->empty())
    throw Refusal(kMissingField, "The field " + std::string(name) + " is missing");
  return *found;
}

int64_t Request::Long(std::string_view name, int64_t otherwise) const {
  return Json(Text(name)).AsLong(otherwise);
}

double Request::Double(std::string_view name, double otherwise) const {
  return Json(Text(name)).AsDouble(otherwise);
}

bool Request::Flag(std::string_view name) const {
  const std::string text = Text(name);
  return !text.empty() && text != "0" && !engine::EqualsIgnoringCase(text, "false");
}

Json Request::Parsed(std::string_view name) const { return Json::TryParse(Text(name)).value_or(Json()); }

std::vector<std::string> Request::List(std::string_view name) const {
  std::vector<std::string> items;
  while (const std::string* item = Find(std::string(name) + "[" + std::to_string(items.size()) + "]")) {
    items.push_back(*item);
  }
  return items;
}

const UploadedFile& Request::File(std::string_view name) const {
  auto at = std::find_if(files.begin(), files.end(), [&](auto& file) { return file.first == name; });
  if (at == files.end()) throw Refusal(kMissingField, "The file " + std::string(name) + " is missing");
  return at->second;
}

void Request::CheckKey(std::initializer_list<std::string_view> signedTexts) const {
  Need("rand_key");
  if (Need("key") != engine::Md5Hex(engine::Join(signedTexts, "")))
    throw Refusal(kWrongKey, "The key is wrong");
}

Answer::Answer(const Json& response)
    : body(Json::Object({{"error_code", 0}, {"response", response}}).Write()) {}

Answer::Answer(const Refusal& refusal)
    : body(Json::Object({{"error_code", refusal.code}, {"error_msg", refusal.what()}}).Write()) {}

Answer Answer::Whole(const Json& reply) {
  Answer answer;
  answer.body = reply.Write();
  return answer;
}

Answer Answer::Bytes(std::string data, std::string type) {
  Answer answer;
  answer.body = std::move(data);
  answer.type = std::move(type);
  return answer;
}

}  // namespace services
