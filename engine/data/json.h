#pragma once

namespace engine {

// What a text that is no JSON, or a record that does not fit its fields, is answered with.
struct JsonError : std::runtime_error {
  JsonError(const std::string& message, uint32_t line) : std::runtime_error(message), line(line) {}
  uint32_t line = 0;  // 0: not from a text
};

// One value of a JSON tree. Copies are deep. Members keep their order; integers are exact to 64 bits.
//
// Reading is lenient: what is missing or of another kind reads as 0, false, "" or empty, the text "12" as 12.
//   int level = save["hero"]["level"].AsInt();
// Where it matters, IsAbsent, IsNull and Size tell absent, null and empty apart.
class Json {
 public:
  enum class Kind : uint8_t { Absent, Null, Bool, Integer, Real, Text, List, Object };
  struct Member;
  using Members = std::vector<Member>;
  using Items = std::vector<Json>;

  Json() = default;  // null
  Json(std::nullptr_t) {}
  Json(bool value) : kind(Kind::Bool) { data.boolean = value; }
  template <class T>
    requires(std::is_integral_v<T> && !std::is_same_v<T, bool>)
  Json(T value) : kind(Kind::Integer) {
    if (value > 0 && uint64_t(value) > uint64_t(INT64_MAX)) {  // too large for a whole number here
      *this = Json(double(value));
    } else {
      data.integer = int64_t(value);
    }
  }
  template <class T>
    requires std::is_enum_v<T>
  Json(T value) : Json(std::underlying_type_t<T>(value)) {}
  Json(double value) : kind(Kind::Real) { data.real = value; }
  Json(float value);  // the shortest number that reads back as this float
  Json(std::string value) : kind(Kind::Text) { data.text = new std::string(std::move(value)); }
  Json(std::string_view value) : Json(std::string(value)) {}
  Json(const char* value) : Json(std::string(value)) {}
  Json(const Json& other);
  Json(Json&& other) noexcept : kind(other.kind), source(other.source), line(other.line), data(other.data) {
    other.kind = Kind::Null;
  }
  Json& operator=(Json other) noexcept {
    std::swap(kind, other.kind);
    std::swap(source, other.source);
    std::swap(line, other.line);
    std::swap(data, other.data);
    return *this;
  }
  ~Json() {
    if (kind >= Kind::Text) Free();
  }

  static Json List(std::initializer_list<Json> items = {});
  static Json Object(std::initializer_list<std::pair<std::string_view, Json>> members = {});

  // Throws JsonError. Comments (// and /* */) and trailing commas are allowed in content files only.
  static Json Parse(std::string_view text);
  static Json ParseContent(std::string_view text, uint16_t source = 0);
  static std::optional<Json> TryParse(std::string_view text);
  std::string Write() const;          // on one line, without spaces
  std::string WriteIndented() const;  // two spaces a level

  Kind GetKind() const { return kind; }
  uint32_t Line() const { return line; }      // where it stood in its text; 0 for what was built
  uint16_t Source() const { return source; }  // the number that ParseContent was given for its text
  bool IsAbsent() const { return kind == Kind::Absent; }
  bool IsNull() const { return kind == Kind::Null; }
  bool IsNothing() const { return kind <= Kind::Null; }
  bool IsBool() const { return kind == Kind::Bool; }
  bool IsNumber() const { return kind == Kind::Integer || kind == Kind::Real; }
  bool IsText() const { return kind == Kind::Text; }
  bool IsList() const { return kind == Kind::List; }
  bool IsObject() const { return kind == Kind::Object; }

  bool AsBool(bool otherwise = false) const;
  std::optional<int64_t> Whole() const;  // truncates; exact to 64 bits
  // The same, short of the type's ends: two of them can be added, and a counter can go on from there.
  static constexpr int32_t kMostInt = 1'000'000'000;
  static constexpr int64_t kMostLong = INT64_MAX / 2;
  int32_t AsInt(int32_t otherwise = 0) const;
  int64_t AsLong(int64_t otherwise = 0) const;
  float AsFloat(float otherwise = 0) const;
  double AsDouble(double otherwise = 0) const;
  std::string AsText(std::string_view otherwise = {}) const;  // numbers and flags as they are written
  const std::string& Text() const;                            // of a text; "" for anything else

  size_t Size() const;                                  // of a list or an object; 0 for anything else
  const Items& AsList() const;                          // empty for anything else
  const Members& AsObject() const;                      // empty for anything else
  const Json& operator[](std::string_view name) const;  // an absent value when there is no such member
  const Json& operator[](const char* name) const { return (*this)[std::string_view(name)]; }
  template <class T>
    requires std::is_integral_v<T>
  const Json& operator[](T index) const {
    return At(int64_t(index));
  }
  bool Has(std::string_view name) const { return !(*this)[name].IsAbsent(); }

  // Changes. Anything that is no object (or list) becomes one first.
  Json& At(std::string_view name);               // to change in place; added as null when absent
  Json& Set(std::string_view name, Json value);  // in place, or added at the end; returns this
  Json& Add(Json value);                         // returns this
  bool Remove(std::string_view name);
  bool RemoveAt(size_t index);
  Json& Insert(size_t index, Json value);
  void StandWhere(const Json& other) { source = other.source, line = other.line; }
  Json* Find(std::string_view name);
  Json* FindAt(size_t index);

  friend bool operator==(const Json& a, const Json& b);  // numbers by value, members in any order

 private:
  friend class JsonBuilder;
  struct Table;
  struct AbsentTag {};
  explicit Json(AbsentTag) : kind(Kind::Absent) {}
  static const Json& Nowhere();
  const Json& At(int64_t index) const;
  Items& MakeList();
  Table& MakeObject();
  void Free();

  Kind kind = Kind::Null;
  uint16_t source = 0;
  uint32_t line = 0;
  union {
    bool boolean;
    int64_t integer;
    double real;
    std::string* text;
    Items* list;
    Table* table;
  } data{};
};

struct Json::Member {
  Member(std::string_view name, Json value) : name(name), value(std::move(value)) {}
  std::string name;
  Json value;
};

}  // namespace engine
