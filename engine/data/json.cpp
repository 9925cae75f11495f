/*
 * Keeps JSON as a tree of values that can be parsed, written, converted, compared and changed.
 * ParseWith lets the parser run over a copy of the text, and JsonBuilder turns its events into
 * values, each with its line and source. Reading a value of another kind gives the caller's
 * fallback, an empty result or the shared absent value. Changing goes through MakeList and
 * MakeObject, which replace a value of another kind by an empty container. Objects keep their
 * members in order, and larger ones have a hash index beside them.
 */
#include "engine/data/json.h"

#include <bit>
#include <charconv>

#include "engine/core/numbers.h"

// These switches only work when they are defined before the parser's headers are included.
#define RAPIDJSON_HAS_STDSTRING 1
#ifdef __SSE2__
#define RAPIDJSON_SSE2 1
#endif
#include <rapidjson/error/en.h>
#include <rapidjson/reader.h>

namespace engine {

// The members of an object in the order they were added. Either places is empty, or it covers
// every member; Find relies on that to choose its way of searching.
struct Json::Table {
  Members members;

  ptrdiff_t Find(std::string_view name) const {
    if (places.empty()) {
      for (size_t i = 0; i < members.size(); ++i) {
        if (members[i].name == name) return ptrdiff_t(i);
      }
      return -1;
    }
    // Walks on from the name's slot until it meets the name or an empty slot. There is an empty
    // one to stop at, because Index keeps at least half of the slots free.
    for (size_t slot = Slot(name); places[slot] != 0; slot = Next(slot)) {
      if (members[places[slot] - 1].name == name) return ptrdiff_t(places[slot]) - 1;
    }
    return -1;
  }
  // Does not look for a member of the same name, so callers have to do that first. The reference
  // holds only until the members change again.
  Json& Add(std::string_view name, Json value) {
    members.emplace_back(name, std::move(value));
    if (members.size() > kSmall) Index();
    return members.back().value;
  }
  void RemoveAt(size_t index) {
    members.erase(members.begin() + ptrdiff_t(index));
    // Every member behind the removed one has moved forward, so the stored positions are wrong and
    // the index is built anew.
    places.clear();
    if (members.size() > kSmall) Index();
  }

 private:
  // Larger tables find their members by a hash of the name. It is kept up to date with every change, not made
  // on demand, so that several threads may read one tree.
  static constexpr size_t kSmall = 16;
  std::vector<uint32_t> places;  // one more than the member's position; 0 where there is none

  size_t Slot(std::string_view name) const {
    // The mask replaces a division and needs a size that is a power of two, which bit_ceil
    // provides.
    return std::hash<std::string_view>()(name) & (places.size() - 1);
  }
  size_t Next(size_t slot) const { return (slot + 1) & (places.size() - 1); }
  void Index() {
    // Usually only the last member is new. When the slots are fewer than twice the members, all
    // are entered again: 17 members ask for 68 slots and get 128, which last up to 64 members; the
    // 65th brings 512.
    size_t first = members.size() - 1;
    if (places.size() < members.size() * 2) {
      places.assign(std::bit_ceil(members.size() * 4), 0);
      first = 0;
    }
    for (size_t i = first; i < members.size(); ++i) {
      size_t slot = Slot(members[i].name);
      while (places[slot] != 0) slot = Next(slot);
      places[slot] = uint32_t(i + 1);
    }
  }
};

// Goes through the shortest digits of the float, so that 0.1f becomes the double 0.1 and is
// written as 0.1, not as 0.10000000149011612. Infinities and NaN are kept as they are.
Json::Json(float value) : kind(Kind::Real) {
  data.real = value;
  char digits[32];
  if (!std::isfinite(value)) return;
  auto [end, error] = std::to_chars(digits, digits + sizeof digits, value);
  std::from_chars(digits, end, data.real);
}

// The pointers are copied with the data at first, then replaced by copies of what they point to,
// so that no two values own the same text, list or table.
Json::Json(const Json& other) : kind(other.kind), source(other.source), line(other.line), data(other.data) {
  if (kind == Kind::Text) data.text = new std::string(*other.data.text);
  if (kind == Kind::List) data.list = new Items(*other.data.list);
  if (kind == Kind::Object) data.table = new Table(*other.data.table);
}

// Leaves kind and pointer as they were, so the value must be ended or filled anew right
// afterwards.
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
  // Makes an object even when no members are given. A name given twice keeps its first place and
  // takes the last value.
  result.MakeObject();
  for (auto& [name, value] : members) result.Set(name, value);
  return result;
}

// One value stands for everything that is not there. Looking up a member in it gives the same
// value again, so json["a"]["b"] needs no check in between.
const Json& Json::Nowhere() {
  static const Json absent{AbsentTag{}};
  return absent;
}

// ---- Parsing ----

// Takes the parser's events and builds the tree from the inside out.
class JsonBuilder {
 public:
  // The parser changes its buffer, the text stays as it was.
  JsonBuilder(std::string_view text, rapidjson::InsituStringStream& stream, uint16_t source,
              bool refusesTwins)
      : text(text), stream(stream), source(source), refusesTwins(refusesTwins) {
    // Has to come before the first event: with lineEnd still 0, LineAt would count a line too
    // many.
    FindLineEnd();
    values.reserve(text.size() / 32);
  }

  bool Null() { return Push(), true; }
  bool Bool(bool value) {
    Push(Json::Kind::Bool).data.boolean = value;
    return true;
  }
  bool Int(int value) { return Int64(value); }
  bool Uint(unsigned value) { return Int64(value); }
  bool Int64(int64_t value) {
    Push(Json::Kind::Integer).data.integer = value;
    return true;
  }
  bool Uint64(uint64_t value) {
    // A number above 9223372036854775807 does not fit the signed type and is kept as a real,
    // losing its last digits.
    return value > uint64_t(INT64_MAX) ? Double(double(value)) : Int64(int64_t(value));
  }
  // The parser's value is only nearly right, and its exact way takes 0E-30 for any number. While it tells of
  // one, the stream stands at its start.
  bool Double(double value) {
    std::from_chars(text.data() + stream.Tell(), text.data() + text.size(), value);
    Push(Json::Kind::Real).data.real = value;
    return true;
  }
  bool RawNumber(const char*, unsigned, bool) { return false; }
  bool String(const char* chars, unsigned length, bool) {
    auto text = std::make_unique<std::string>(chars, length);
    Push(Json::Kind::Text).data.text = text.release();
    return true;
  }
  bool Key(const char* chars, unsigned length, bool) {
    // Only a view into the parser's buffer, where the name was decoded. ParseWith keeps that
    // buffer until the tree is built, and Table copies the name.
    names.emplace_back(chars, length);
    return true;
  }
  bool StartObject() { return Open(); }
  bool StartArray() { return Open(); }
  // Inner lists and objects have already taken their own parts away, so the last count names and
  // values belong to this one. At the end of {"a":1,"b":[2]} these are the names a and b and the
  // values 1 and [2].
  bool EndObject(unsigned count) {
    Json result;
    Json::Table& table = result.MakeObject();
    table.members.reserve(count);
    const auto named = std::span(names).last(count);
    const auto given = std::span(values).last(count);
    for (size_t i = 0; i < count; ++i) {
      const ptrdiff_t twin = Twin(table, named.first(i), named[i]);
      if (twin < 0) {
        table.Add(named[i], std::move(given[i]));
      } else if (refusesTwins) {
        // This is the line of the second value, where the repetition is.
        const uint32_t at = given[i].line;
        throw JsonError("Line " + std::to_string(at) + ": \"" + std::string(named[i]) + "\" stands twice.",
                        at);
      } else {
        table.members[size_t(twin)].value = std::move(given[i]);  // the last one wins, in place of the first
      }
    }
    names.resize(names.size() - count);
    return Close(count, std::move(result));
  }
  bool EndArray(unsigned count) {
    Json result;
    const auto first = values.end() - ptrdiff_t(count);
    // Moves the items out; Close then removes the emptied ones from the stack.
    result.MakeList().assign(std::make_move_iterator(first), std::make_move_iterator(values.end()));
    return Close(count, std::move(result));
  }

  uint32_t LineAt(size_t offset) {
    while (lineEnd < offset) {
      ++line;
      ++lineEnd;
      FindLineEnd();
    }
    return line;
  }
  Json TakeRoot() { return std::move(values.back()); }

 private:
  static constexpr size_t kDeepest = 512;  // a hostile text must not use up the stack

  void FindLineEnd() { lineEnd = std::min(text.find('\n', lineEnd), text.size()); }
  Json& Push(Json::Kind kind = Json::Kind::Null) {
    Json& value = values.emplace_back();
    value.kind = kind;
    value.line = LineAt(stream.Tell());
    value.source = source;
    return value;
  }
  bool Open() {
    lines.push_back(LineAt(stream.Tell()));
    // False makes the parser stop, and ParseWith reports that as too deep. The 512th level is
    // still accepted, the 513th is not.
    return lines.size() <= kDeepest;
  }
  bool Close(size_t count, Json value) {
    // The line where the list or object was opened, not the one where it ends.
    value.line = lines.back();
    value.source = source;
    lines.pop_back();
    // The parts go before the whole is pushed, so that the outer list or object counts it as one
    // value.
    values.resize(values.size() - count);
    values.push_back(std::move(value));
    return true;
  }
  // Where the table has a member of this name already. Short lists of names are quicker to look through
  // themselves.
  static ptrdiff_t Twin(const Json::Table& table, std::span<const std::string_view> earlier,
                        std::string_view name) {
    const bool few = earlier.size() <= 16;
    if (few && std::find(earlier.begin(), earlier.end(), name) == earlier.end()) return -1;
    // Asks the table even after a hit among the names, because positions differ once there were
    // twins: with a, a, b, b the last name is the fourth, but b is at position 1 in the table.
    return table.Find(name);
  }

  std::string_view text;
  rapidjson::InsituStringStream& stream;
  uint16_t source;
  bool refusesTwins;  // in content they are what a merge of two changes leaves behind
  size_t lineEnd = 0;
  uint32_t line = 1;
  std::vector<Json> values;  // finished, but not yet in their list or object
  std::vector<std::string_view> names;
  std::vector<uint32_t> lines;  // where the open lists and objects began
};

namespace {

template <unsigned flags>
Json ParseWith(std::string_view text, uint16_t source) {
  // A byte order mark and trailing zero bytes come with files that other programs wrote.
  if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
  while (!text.empty() && text.back() == '\0') text.remove_suffix(1);
  std::string buffer;
  buffer.reserve(text.size() + 16);  // the parser looks at 16 bytes at once
  // Assigning keeps the reserved room, which a buffer constructed from the text would not have.
  buffer = text;
  rapidjson::InsituStringStream stream(buffer.data());
  // Parsing with comments also means refusing twins, so the two always go together.
  JsonBuilder builder(text, stream, source, (flags & rapidjson::kParseCommentsFlag) != 0);
  rapidjson::Reader reader;
  // The parser decodes texts inside buffer and overwrites it there. The builder therefore gets the
  // untouched text for its lines and numbers.
  const auto outcome = reader.Parse<flags | rapidjson::kParseInsituFlag>(stream, builder);
  // The stream takes a zero byte for the end. One in the middle would otherwise drop the rest of
  // the text without an error.
  const bool cutShort = !outcome.IsError() && stream.Tell() < text.size();  // by a zero byte
  if (outcome.IsError() || cutShort) {
    const size_t offset = cutShort ? stream.Tell() : outcome.Offset();
    // Open is what stops the parser with false here, so this code means the depth.
    const bool deep = outcome.Code() == rapidjson::kParseErrorTermination;
    const char* what = deep ? "Nested too deeply."
                            : rapidjson::GetParseError_En(
                                  cutShort ? rapidjson::kParseErrorDocumentRootNotSingular : outcome.Code());
    const auto line = uint32_t(1 + std::count(text.begin(), text.begin() + ptrdiff_t(offset), '\n'));
    throw JsonError("Line " + std::to_string(line) + ": " + what, line);
  }
  return builder.TakeRoot();
}

}  // namespace

// Takes plain JSON: comments and trailing commas are errors, and the last of several equal names
// wins.
Json Json::Parse(std::string_view text) { return ParseWith<0>(text, 0); }

Json Json::ParseContent(std::string_view text, uint16_t source) {
  return ParseWith<rapidjson::kParseCommentsFlag | rapidjson::kParseTrailingCommasFlag>(text, source);
}

// Only faults of the text become an empty result; other exceptions, such as a lack of memory, pass
// through.
std::optional<Json> Json::TryParse(std::string_view text) {
  try {
    return Parse(text);
  } catch (const JsonError&) {
    return std::nullopt;
  }
}

// ---- Writing ----

namespace {

// What a character must be written as; none for those that stand for themselves.
constexpr const char* Escape(char c) {
  switch (c) {
    case '"':
      return "\\\"";
    case '\\':
      return "\\\\";
    case '\n':
      return "\\n";
    case '\r':
      return "\\r";
    case '\t':
      return "\\t";
    case '\b':
      return "\\b";
    case '\f':
      return "\\f";
    default:
      return nullptr;
  }
}

void WriteText(std::string& out, std::string_view text) {
  out += '"';
  size_t done = 0;
  for (size_t i = 0; i < text.size(); ++i) {
    const char c = text[i];
    // The cast matters where char is signed: bytes of UTF-8 above 127 would be negative and look
    // like control characters. This way they are copied unchanged.
    if (uint8_t(c) >= 0x20 && c != '"' && c != '\\') continue;
    // Copies the plain run before the special character in one piece. For a"b this adds a, then
    // the escape, and b follows after the loop.
    out += text.substr(done, i - done);
    done = i + 1;
    if (const char* escape = Escape(c)) {
      out += escape;
    } else {
      static constexpr char kHex[] = "0123456789abcdef";
      out += "\\u00";
      out += kHex[c >> 4];
      out += kHex[c & 15];
    }
  }
  out += text.substr(done);
  out += '"';
}

// Writes the shortest digits that read back as the same number; 32 characters hold any int64_t or
// double. A real 5.0 comes out as 5 and is an integer when parsed again, but operator== takes the
// two as equal.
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
  // A negative indent means everything on one line, and it stays negative at every depth.
  const int inner = indent < 0 ? -1 : indent + 1;
  switch (value.GetKind()) {
    case Json::Kind::Absent:
    case Json::Kind::Null:
      out += "null";
      break;
    case Json::Kind::Bool:
      out += value.AsBool() ? "true" : "false";
      break;
    case Json::Kind::Integer:
      WriteNumber(out, *value.Whole());
      break;
    case Json::Kind::Real:
      if (double real = value.AsDouble(); std::isfinite(real)) {
        WriteNumber(out, real);
      } else {
        out += "0";  // JSON has no such number
      }
      break;
    case Json::Kind::Text:
      WriteText(out, value.Text());
      break;
    case Json::Kind::List: {
      out += '[';
      bool first = true;
      for (const Json& item : value.AsList()) {
        if (!std::exchange(first, false)) out += ',';
        NewLine(out, inner);
        WriteValue(out, item, inner);
      }
      // Still first when there were no items, so an empty list is written as [] without a line
      // break.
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
    case Kind::Bool:
      return data.boolean;
    case Kind::Integer:
      return data.integer != 0;
    case Kind::Real:
      return data.real != 0;
    case Kind::Text:
      // Only these spellings are known. Any other text, also "yes" or "2", gives the fallback.
      if (*data.text == "true" || *data.text == "True" || *data.text == "1") return true;
      if (*data.text == "false" || *data.text == "False" || *data.text == "0") return false;
      return otherwise;
    default:
      return otherwise;
  }
}

std::optional<int64_t> Json::Whole() const {
  switch (kind) {
    case Kind::Bool:
      return data.boolean;
    case Kind::Integer:
      return data.integer;
    case Kind::Real:
      return Saturate<int64_t>(data.real);
    case Kind::Text: {
      // Tried before double, which has 53 bits for whole numbers: 9007199254740993 would become
      // 9007199254740992.
      if (auto exact = ParseNumber<int64_t>(*data.text)) return exact;
      auto real = ParseNumber<double>(*data.text);
      return real ? std::optional(Saturate<int64_t>(*real)) : std::nullopt;
    }
    default:
      return {};
  }
}

int64_t Json::AsLong(int64_t otherwise) const {
  const std::optional<int64_t> whole = Whole();
  // A number that is too large ends at the nearest limit. The fallback is returned as given,
  // without a limit.
  return whole ? std::clamp(*whole, -kMostLong, kMostLong) : otherwise;
}

int32_t Json::AsInt(int32_t otherwise) const {
  const std::optional<int64_t> whole = Whole();
  // Limits the 64-bit value before narrowing it, so a large number cannot wrap round to a small or
  // negative one.
  return whole ? int32_t(std::clamp<int64_t>(*whole, -kMostInt, kMostInt)) : otherwise;
}

double Json::AsDouble(double otherwise) const {
  switch (kind) {
    case Kind::Bool:
      return data.boolean;
    case Kind::Integer:
      return double(data.integer);
    case Kind::Real:
      return data.real;
    case Kind::Text:
      return ParseNumber<double>(*data.text).value_or(otherwise);
    default:
      return otherwise;
  }
}

float Json::AsFloat(float otherwise) const { return float(AsDouble(otherwise)); }

// Anything that is neither a text nor nothing is written as JSON: the number 5 gives "5", and a
// list gives its compact form.
std::string Json::AsText(std::string_view otherwise) const {
  if (kind == Kind::Text) return *data.text;
  if (IsNothing()) return std::string(otherwise);
  return Write();
}

// Converts nothing, unlike AsText, and so can return a reference; other kinds give a shared empty
// text.
const std::string& Json::Text() const {
  static const std::string none;
  return kind == Kind::Text ? *data.text : none;
}

// AsObject is empty for single values, so their size is 0.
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
    // Set last: should new throw, the value is still a plain one that owns nothing.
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

// The pointer holds until members are added or removed, since that may move them.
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
  // Reached by a missing name or by a value that is no object. In the second case the old value is
  // lost.
  return MakeObject().Add(name, Json());
}

Json& Json::Set(std::string_view name, Json value) {
  // Absent is only an answer to a lookup. It is stored as null, so a member that is there is not
  // taken for a missing one.
  if (value.IsAbsent()) value = Json();
  // The value was passed as a copy, so it may come from this same tree even when At moves the
  // members or replaces what was here.
  At(name) = std::move(value);
  return *this;
}

// A value that is no list yet counts as empty, because Insert makes it one.
Json& Json::Add(Json value) { return Insert(kind == Kind::List ? data.list->size() : 0, std::move(value)); }

Json& Json::Insert(size_t index, Json value) {
  if (value.IsAbsent()) value = Json();
  Items& items = MakeList();
  // An index past the end appends: 9 in a list of two inserts at 2.
  items.insert(items.begin() + ptrdiff_t(std::min(index, items.size())), std::move(value));
  return *this;
}

bool Json::Remove(std::string_view name) {
  if (kind != Kind::Object) return false;
  ptrdiff_t at = data.table->Find(name);
  if (at < 0) return false;
  data.table->RemoveAt(size_t(at));
  return true;
}

bool Json::RemoveAt(size_t index) {
  if (kind != Kind::List || index >= data.list->size()) return false;
  data.list->erase(data.list->begin() + ptrdiff_t(index));
  return true;
}

bool operator==(const Json& a, const Json& b) {
  if (a.IsNumber() && b.IsNumber()) {
    // Integers are compared as such, since large neighbours can become the same double. An integer
    // and a real meet as doubles, so 1 equals 1.0.
    if (a.kind == Json::Kind::Integer && b.kind == Json::Kind::Integer)
      return a.data.integer == b.data.integer;
    return a.AsDouble() == b.AsDouble();
  }
  // Absent and null count as equal here, although their kinds differ.
  if (a.IsNothing() && b.IsNothing()) return true;
  if (a.kind != b.kind) return false;
  switch (a.kind) {
    case Json::Kind::Bool:
      return a.data.boolean == b.data.boolean;
    case Json::Kind::Text:
      return *a.data.text == *b.data.text;
    case Json::Kind::List:
      return *a.data.list == *b.data.list;
    case Json::Kind::Object:
      // The order of members does not matter. Names within an object differ, so with equal sizes
      // it is enough to find each member of a in b.
      return a.Size() == b.Size() &&
             std::all_of(a.AsObject().begin(), a.AsObject().end(), [&](const auto& member) {
               const Json& other = b[member.name];
               // Without the check for absence {"a":null} would equal {"b":null}, because null
               // equals the absent value that the lookup returns.
               return !other.IsAbsent() && member.value == other;
             });
    default:
      return true;
  }
}

}  // namespace engine
