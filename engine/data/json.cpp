#include "engine/data/json.h"

#include <charconv>
#define RAPIDJSON_HAS_STDSTRING 1
#define RAPIDJSON_SSE2 1
#include <rapidjson/error/en.h>
#include <rapidjson/reader.h>

namespace engine {

struct Json::Table {
  Members members;
  // Positions sorted by name, for tables too large to search one by one; empty until needed.
  mutable std::vector<uint32_t> sorted;

  static constexpr size_t kLarge = 16;

  ptrdiff_t Find(std::string_view name) const {
    if (members.size() <= kLarge) {
      for (size_t i = 0; i < members.size(); ++i) {
        if (members[i].name == name) return ptrdiff_t(i);
      }
      return -1;
    }
    if (sorted.size() != members.size()) {
      sorted.resize(members.size());
      for (uint32_t i = 0; i < sorted.size(); ++i) sorted[i] = i;
      std::stable_sort(sorted.begin(), sorted.end(),
                       [&](uint32_t a, uint32_t b) { return members[a].name < members[b].name; });
    }
    auto at = std::lower_bound(sorted.begin(), sorted.end(), name,
                               [&](uint32_t i, std::string_view wanted) { return members[i].name < wanted; });
    return at != sorted.end() && members[*at].name == name ? ptrdiff_t(*at) : -1;
  }
};

Json::Json(float value) : kind(Kind::Real) {
  data.real = value;
  char digits[32];
  if (!std::isfinite(value)) return;
  auto [end, error] = std::to_chars(digits, digits + sizeof digits, value);
  std::from_chars(digits, end, data.real);
}

Json::Json(const Json& other) : kind(other.kind), source(other.source), line(other.line), data(other.data) {
  if (kind == Kind::Text) data.text = new std::string(*other.data.text);
  if (kind == Kind::List) data.list = new Items(*other.data.list);
  if (kind == Kind::Object) data.table = new Table{other.data.table->members, {}};
}

void Json::Free() {
  if (kind == Kind::Text) delete data.text;
  if (kind == Kind::List) delete data.list;
  if (kind == Kind::Object) delete data.table;
}

Json Json::List(std::initializer_list<Json> items) {
  Json result;
  result.MakeList().assign(items.begin(), items.end());
  return result;
}

Json Json::Object(std::initializer_list<std::pair<std::string_view, Json>> members) {
  Json result;
  result.MakeObject();
  for (auto& [name, value] : members) result.Set(name, value);
  return result;
}

const Json& Json::Nowhere() {
  static const Json absent{AbsentTag{}};
  return absent;
}

// ---- Parsing ----

// Takes the parser's events and builds the tree from the inside out.
class JsonBuilder {
 public:
  explicit JsonBuilder(std::string_view text, uint16_t source = 0) : text(text), source(source) {}
  size_t (*tell)(const void*) = nullptr;
  const void* stream = nullptr;
  std::vector<Json> values;
  std::vector<std::string> names;
  static constexpr size_t kDeepest = 512;  // a hostile text must not use up the stack when the tree is freed

  bool Null() { return Push(Json()); }
  bool Bool(bool value) { return Push(Json(value)); }
  bool Int(int value) { return Push(Json(value)); }
  bool Uint(unsigned value) { return Push(Json(value)); }
  bool Int64(int64_t value) { return Push(Json(value)); }
  bool Uint64(uint64_t value) { return Push(value > uint64_t(INT64_MAX) ? Json(double(value)) : Json(value)); }
  bool Double(double value) { return Push(Json(value)); }
  bool RawNumber(const char*, unsigned, bool) { return false; }
  bool String(const char* chars, unsigned length, bool) { return Push(Json(std::string(chars, length))); }
  bool Key(const char* chars, unsigned length, bool) {
    names.emplace_back(chars, length);
    return true;
  }
  bool StartObject() { return Open(); }
  bool StartArray() { return Open(); }
  bool EndObject(unsigned count) {
    Json result;
    auto& members = result.MakeObject().members;
    result.line = lines.back();
    result.source = source;
    members.reserve(count);
    size_t firstValue = values.size() - count, firstName = names.size() - count;
    for (size_t i = 0; i < count; ++i) {
      members.push_back({std::move(names[firstName + i]), std::move(values[firstValue + i])});
    }
    names.resize(firstName);
    return Close(firstValue, std::move(result));
  }
  bool EndArray(unsigned count) {
    Json result;
    auto first = values.end() - ptrdiff_t(count);
    result.MakeList().assign(std::make_move_iterator(first), std::make_move_iterator(values.end()));
    result.line = lines.back();
    result.source = source;
    return Close(values.size() - count, std::move(result));
  }
  uint32_t LineAt(size_t offset) {
    offset = std::min(offset, text.size());
    for (; counted < offset; ++counted) line += text[counted] == '\n';
    return line;
  }

 private:
  bool Push(Json value) {
    value.line = LineAt(tell(stream));
    value.source = source;
    values.push_back(std::move(value));
    return true;
  }
  bool Open() {
    lines.push_back(LineAt(tell(stream)));
    return lines.size() <= kDeepest;
  }
  bool Close(size_t keep, Json value) {
    values.resize(keep);
    values.push_back(std::move(value));
    lines.pop_back();
    return true;
  }
  std::string_view text;
  uint16_t source = 0;
  size_t counted = 0;
  uint32_t line = 1;
  std::vector<uint32_t> lines;
};

namespace {

template <unsigned flags>
Json ParseWith(std::string_view text, uint16_t source) {
  // A byte order mark and trailing zero bytes come with files that other programs wrote.
  if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
  while (!text.empty() && text.back() == '\0') text.remove_suffix(1);
  using Stream = rapidjson::MemoryStream;
  Stream memory(text.data(), text.size());
  using Input = rapidjson::EncodedInputStream<rapidjson::UTF8<>, Stream>;
  Input input(memory);
  JsonBuilder builder(text, source);
  builder.stream = &input;
  builder.tell = [](const void* stream) { return static_cast<const Input*>(stream)->Tell(); };
  rapidjson::Reader reader;
  constexpr unsigned kAlways = rapidjson::kParseFullPrecisionFlag | rapidjson::kParseIterativeFlag;
  auto outcome = reader.Parse<flags | kAlways>(input, builder);
  if (outcome.IsError()) {
    bool deep = outcome.Code() == rapidjson::kParseErrorTermination;
    uint32_t line = JsonBuilder(text).LineAt(outcome.Offset());
    std::string what = deep ? "Nested too deeply." : rapidjson::GetParseError_En(outcome.Code());
    throw JsonError("Line " + std::to_string(line) + ": " + what, line);
  }
  return std::move(builder.values.back());
}

}  // namespace

Json Json::Parse(std::string_view text) { return ParseWith<0>(text, 0); }

Json Json::ParseContent(std::string_view text, uint16_t source) {
  return ParseWith<rapidjson::kParseCommentsFlag | rapidjson::kParseTrailingCommasFlag>(text, source);
}

std::optional<Json> Json::TryParse(std::string_view text) {
  try {
    return Parse(text);
  } catch (const JsonError&) {
    return std::nullopt;
  }
}

// ---- Writing ----

namespace {

void WriteText(std::string& out, std::string_view text) {
  out += '"';
  for (char c : text) {
    switch (c) {
      case '"': out += "\\\""; break;
      case '\\': out += "\\\\"; break;
      case '\n': out += "\\n"; break;
      case '\r': out += "\\r"; break;
      case '\t': out += "\\t"; break;
      case '\b': out += "\\b"; break;
      case '\f': out += "\\f"; break;
      default:
        if (uint8_t(c) < 0x20) {
          static constexpr char kHex[] = "0123456789abcdef";
          out += "\\u00";
          out += kHex[c >> 4];
          out += kHex[c & 15];
        } else {
          out += c;
        }
    }
  }
  out += '"';
}

void WriteNumber(std::string& out, auto value) {
  char digits[32];
  out.append(digits, std::to_chars(digits, digits + sizeof digits, value).ptr);
}

void NewLine(std::string& out, int indent) {
  if (indent < 0) return;
  out += '\n';
  out.append(size_t(indent) * 2, ' ');
}

void WriteValue(std::string& out, const Json& value, int indent) {
  const int inner = indent < 0 ? -1 : indent + 1;
  switch (value.GetKind()) {
    case Json::Kind::Absent:
    case Json::Kind::Null: out += "null"; break;
    case Json::Kind::Bool: out += value.AsBool() ? "true" : "false"; break;
    case Json::Kind::Integer: WriteNumber(out, value.AsLong()); break;
    case Json::Kind::Real:
      if (double real = value.AsDouble(); std::isfinite(real)) {
        WriteNumber(out, real);
      } else {
        out += "0";  // JSON has no such number
      }
      break;
    case Json::Kind::Text: WriteText(out, value.Text()); break;
    case Json::Kind::List: {
      out += '[';
      bool first = true;
      for (const Json& item : value.AsList()) {
        if (!std::exchange(first, false)) out += ',';
        NewLine(out, inner);
        WriteValue(out, item, inner);
      }
      if (!first) NewLine(out, indent);
      out += ']';
      break;
    }
    case Json::Kind::Object: {
      out += '{';
      bool first = true;
      for (const auto& [name, member] : value.AsObject()) {
        if (!std::exchange(first, false)) out += ',';
        NewLine(out, inner);
        WriteText(out, name);
        out += indent < 0 ? ":" : ": ";
        WriteValue(out, member, inner);
      }
      if (!first) NewLine(out, indent);
      out += '}';
      break;
    }
  }
}

// A number at the start of a text, as far as it goes.
template <class T>
T NumberIn(std::string_view text, T otherwise) {
  while (!text.empty() && uint8_t(text[0]) <= ' ') text.remove_prefix(1);
  if (text.starts_with('+')) text.remove_prefix(1);
  T value{};
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  return error == std::errc() ? value : otherwise;
}

template <class Whole>
Whole Saturate(double value, Whole otherwise) {
  if (std::isnan(value)) return otherwise;
  if (value >= double(std::numeric_limits<Whole>::max())) return std::numeric_limits<Whole>::max();
  if (value <= double(std::numeric_limits<Whole>::min())) return std::numeric_limits<Whole>::min();
  return Whole(value);
}

}  // namespace

std::string Json::Write() const {
  std::string out;
  WriteValue(out, *this, -1);
  return out;
}

std::string Json::WriteIndented() const {
  std::string out;
  WriteValue(out, *this, 0);
  return out + "\n";
}

// ---- Reading ----

bool Json::AsBool(bool otherwise) const {
  switch (kind) {
    case Kind::Bool: return data.boolean;
    case Kind::Integer: return data.integer != 0;
    case Kind::Real: return data.real != 0;
    case Kind::Text:
      if (*data.text == "true" || *data.text == "True" || *data.text == "1") return true;
      if (*data.text == "false" || *data.text == "False" || *data.text == "0") return false;
      return otherwise;
    default: return otherwise;
  }
}

int64_t Json::AsLong(int64_t otherwise) const {
  switch (kind) {
    case Kind::Bool: return data.boolean;
    case Kind::Integer: return data.integer;
    case Kind::Real: return Saturate<int64_t>(data.real, otherwise);
    case Kind::Text: {
      // Digits alone stay exact; anything with a point or an exponent goes by way of a real number.
      if (data.text->find_first_of(".eE") == std::string::npos) return NumberIn<int64_t>(*data.text, otherwise);
      return Saturate<int64_t>(NumberIn<double>(*data.text, double(otherwise)), otherwise);
    }
    default: return otherwise;
  }
}

int32_t Json::AsInt(int32_t otherwise) const {
  return int32_t(std::clamp<int64_t>(AsLong(otherwise), INT32_MIN, INT32_MAX));
}

double Json::AsDouble(double otherwise) const {
  switch (kind) {
    case Kind::Bool: return data.boolean;
    case Kind::Integer: return double(data.integer);
    case Kind::Real: return data.real;
    case Kind::Text: return NumberIn<double>(*data.text, otherwise);
    default: return otherwise;
  }
}

float Json::AsFloat(float otherwise) const { return float(AsDouble(otherwise)); }

std::string Json::AsText(std::string_view otherwise) const {
  if (kind == Kind::Text) return *data.text;
  if (IsNothing()) return std::string(otherwise);
  return Write();
}

const std::string& Json::Text() const {
  static const std::string none;
  return kind == Kind::Text ? *data.text : none;
}

size_t Json::Size() const { return kind == Kind::List ? data.list->size() : AsObject().size(); }

const Json::Items& Json::AsList() const {
  static const Items none;
  return kind == Kind::List ? *data.list : none;
}

const Json::Members& Json::AsObject() const {
  static const Members none;
  return kind == Kind::Object ? data.table->members : none;
}

const Json& Json::operator[](std::string_view name) const {
  if (kind != Kind::Object) return Nowhere();
  ptrdiff_t at = data.table->Find(name);
  return at < 0 ? Nowhere() : data.table->members[size_t(at)].value;
}

const Json& Json::At(int64_t index) const {
  return kind == Kind::List && index >= 0 && uint64_t(index) < data.list->size() ? (*data.list)[size_t(index)]
                                                                                  : Nowhere();
}

// ---- Changing ----

Json::Items& Json::MakeList() {
  if (kind != Kind::List) {
    *this = Json();
    data.list = new Items;
    kind = Kind::List;
  }
  return *data.list;
}

Json::Table& Json::MakeObject() {
  if (kind != Kind::Object) {
    *this = Json();
    data.table = new Table;
    kind = Kind::Object;
  }
  return *data.table;
}

Json* Json::Find(std::string_view name) {
  if (kind != Kind::Object) return nullptr;
  ptrdiff_t at = data.table->Find(name);
  return at < 0 ? nullptr : &data.table->members[size_t(at)].value;
}

Json* Json::FindAt(size_t index) {
  return kind == Kind::List && index < data.list->size() ? &(*data.list)[index] : nullptr;
}

Json& Json::At(std::string_view name) {
  if (Json* found = Find(name)) return *found;
  Table& table = MakeObject();
  table.sorted.clear();
  return table.members.emplace_back(Member{std::string(name), Json()}).value;
}

Json& Json::Set(std::string_view name, Json value) {
  if (value.IsAbsent()) value = Json();
  At(name) = std::move(value);
  return *this;
}

Json& Json::Add(Json value) { return Insert(kind == Kind::List ? data.list->size() : 0, std::move(value)); }

Json& Json::Insert(size_t index, Json value) {
  if (value.IsAbsent()) value = Json();
  Items& items = MakeList();
  items.insert(items.begin() + ptrdiff_t(std::min(index, items.size())), std::move(value));
  return *this;
}

bool Json::Remove(std::string_view name) {
  if (kind != Kind::Object) return false;
  ptrdiff_t at = data.table->Find(name);
  if (at < 0) return false;
  data.table->sorted.clear();
  data.table->members.erase(data.table->members.begin() + at);
  return true;
}

bool Json::RemoveAt(size_t index) {
  if (kind != Kind::List || index >= data.list->size()) return false;
  data.list->erase(data.list->begin() + ptrdiff_t(index));
  return true;
}

bool operator==(const Json& a, const Json& b) {
  if (a.IsNumber() && b.IsNumber()) {
    if (a.kind == Json::Kind::Integer && b.kind == Json::Kind::Integer) return a.data.integer == b.data.integer;
    return a.AsDouble() == b.AsDouble();
  }
  if (a.IsNothing() && b.IsNothing()) return true;
  if (a.kind != b.kind) return false;
  switch (a.kind) {
    case Json::Kind::Bool: return a.data.boolean == b.data.boolean;
    case Json::Kind::Text: return *a.data.text == *b.data.text;
    case Json::Kind::List: return *a.data.list == *b.data.list;
    case Json::Kind::Object:
      return a.Size() == b.Size() && std::all_of(a.AsObject().begin(), a.AsObject().end(), [&](const auto& member) {
        const Json& other = b[member.name];
        return !other.IsAbsent() && member.value == other;
      });
    default: return true;
  }
}

}  // namespace engine
