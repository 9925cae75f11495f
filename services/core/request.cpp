/*
 * Reads typed values out of the text fields of a request and writes the answers that go back. The
 * readers of fields start from Find, which takes the first field of a name, and most of them pass
 * through Need, which holds the value to the limit for plain text. A value that does not fit
 * leaves as a Refusal that names the field. Optional readers ask Text whether anything came and
 * only then parse.
 */
#include "services/core/request.h"

#include "engine/core/format.h"
#include "engine/core/names.h"
#include "engine/core/numbers.h"
#include "engine/core/text.h"
#include "services/core/database.h"

namespace services {

namespace {

// In bytes. No field is longer than a tree.
constexpr size_t kLongestText = 1500, kLongestTree = 16 << 10;

Refusal BadField(std::string_view name, std::string_view fault) {
  return Refusal(kBadField, engine::Format("The field {0} {1}", name, fault));
}

bool IsUtf8(std::string_view text) {
  for (auto [character, bytes] : engine::Characters(text)) {
    // A U+FFFD that was really sent has its own three bytes, EF BF BD. One that comes with other
    // bytes stands for a malformed sequence.
    if (character == U'\uFFFD' && bytes != "\uFFFD") return false;
  }
  return true;
}

}  // namespace

void Request::CheckForm() const {
  if (HasTooMany()) throw Refusal(kBadField, "There are too many fields");
  for (const auto& [name, value] : fields) {
    // Which fields hold JSON is not known yet, so every value gets the larger limit here. One of
    // 5000 bytes passes, and Parsed takes it, but Need refuses it.
    if (name.size() > kLongestText || value.size() > kLongestTree)
      throw Refusal(kBadField, "A field is too long");
    if (!IsUtf8(name) || !IsUtf8(value)) throw Refusal(kBadField, "A field is not in UTF-8");
  }
}

const std::string* Request::Find(std::string_view name) const {
  auto at = std::find_if(fields.begin(), fields.end(), [&](auto& field) { return field.first == name; });
  return at == fields.end() ? nullptr : &at->second;
}

std::string Request::Text(std::string_view name) const {
  const std::string* found = Find(name);
  // Need is asked for its check of the length. An empty field never gets there, so nothing
  // optional is refused as missing.
  return found && !found->empty() ? Need(name) : "";
}

std::string Request::Text(std::string_view name, size_t least, size_t most) const {
  std::string text = Text(name);
  // A character beyond U+FFFF counts as two. A missing field has length 0, so it is refused when
  // least is above 0.
  const size_t length = engine::Utf16Length(text);
  if (length < least || length > most)
    throw BadField(name, engine::Format("takes {0} to {1} characters", least, most));
  return text;
}

std::string Request::Name(std::string_view name, size_t least, size_t most, std::string_view soFar) const {
  std::string text = Text(name, least, most);
  // With the default soFar an empty text equals it, so a name left out passes when least is 0.
  if (text != soFar && !engine::IsName(text)) throw BadField(name, "is no name");
  return text;
}

// The reference points into fields, so it holds only while they stay unchanged.
const std::string& Request::Need(std::string_view name) const {
  const std::string* found = Find(name);
  if (!found || found->empty()) throw BadField(name, "is missing");
  if (found->size() > kLongestText) throw BadField(name, "is too long");
  return *found;
}

int64_t Request::NeedLong(std::string_view name) const {
  if (const auto number = engine::ParseNumber<int64_t>(Need(name))) return *number;
  throw BadField(name, "is no whole number");
}

double Request::NeedDouble(std::string_view name) const {
  const auto number = engine::ParseNumber<double>(Need(name));
  if (!number || !std::isfinite(*number)) throw BadField(name, "is no number");
  return *number;
}

int64_t Request::Long(std::string_view name, int64_t otherwise) const {
  // Only an absent or empty field gives the substitute; "abc" is refused.
  return Text(name).empty() ? otherwise : NeedLong(name);
}

double Request::Double(std::string_view name) const { return Text(name).empty() ? 0 : NeedDouble(name); }

bool Request::Flag(std::string_view name) const {
  const std::string text = engine::ToLower(Text(name));
  if (text == "1" || text == "true") return true;
  if (text.empty() || text == "0" || text == "false") return false;
  throw BadField(name, "is no flag");
}

Json Request::Parsed(std::string_view name) const {
  // Not through Need, whose 1500 bytes are too few for a tree.
  const std::string* found = Find(name);
  if (!found || found->empty()) return {};
  std::optional<Json> tree = Json::TryParse(*found);
  if (!tree) throw BadField(name, "is no JSON");
  if (!IsShallow(*tree)) throw BadField(name, "is nested too deeply");
  return std::move(*tree);
}

std::vector<std::string> Request::List(std::string_view name) const {
  std::vector<std::string> items;
  while (true) {
    const std::string item = std::string(name) + "[" + std::to_string(items.size()) + "]";
    // The first gap ends the list: of a[0] and a[2] only a[0] is taken. An empty a[1] is present,
    // and becomes an empty item.
    if (!Has(item)) return items;
    items.push_back(Text(item));
  }
}

const UploadedFile& Request::File(std::string_view name) const {
  auto at = std::find_if(files.begin(), files.end(), [&](auto& file) { return file.first == name; });
  if (at == files.end()) throw Refusal(kBadField, "The file " + std::string(name) + " is missing");
  return at->second;
}

Answer::Answer(const Json& response)
    : body(Json::Object({{"error_code", 0}, {"response", response}}).Write()) {}

// The HTTP status stays 200, so the game tells a refusal by an error_code other than 0.
Answer::Answer(const Refusal& refusal)
    : body(Json::Object({{"error_code", refusal.code}, {"error_msg", refusal.what()}}).Write()) {}

Answer Answer::Whole(const Json& reply) {
  Answer answer;
  answer.body = reply.Write();
  return answer;
}

Answer Answer::Status(int32_t status) {
  Answer answer;
  answer.status = status;
  return answer;
}

Answer Answer::Bytes(std::string data, std::string type) {
  Answer answer;
  answer.body = std::move(data);
  answer.type = std::move(type);
  return answer;
}

}  // namespace services
