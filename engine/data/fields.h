#pragma once
#include <typeindex>

#include "engine/core/context.h"
#include "engine/core/geometry.h"
#include "engine/core/numbers.h"
#include "engine/data/json.h"

namespace engine {

// A record names its fields once; reading, writing and checking all use that list.
//
//   struct WaveStep {
//     float time = 0;                 // seconds over which the units appear
//     std::vector<WaveUnit> units;    // one entry per enemy class
//
//     static void Fields(auto& self, auto& field) {
//       field("time", self.time, {.min = 0});
//       field("units", self.units, {.required = true});
//     }
//   };
//
//   WaveStep step = Read<WaveStep>(json);
//   Json json = Write(step);
//
// A member that is absent leaves the field's default. Types of your own get a Codec. What a record needs
// besides its fields' rules it says itself, and every reading hears of it, however deep the record lies:
//
//   std::vector<std::string> FindFaults() const;  // {"it has no units"}
//
// Every number has two ends, so that what is worked out from it cannot overflow. Where its rules name none,
// that is kMostNumber, or Json::kMostInt in 32 bits.

struct FieldRules {
  bool required = false;
  bool optional = false;  // for a reference to an object, which is required without this
  double min = -std::numeric_limits<double>::infinity();
  double max = std::numeric_limits<double>::infinity();
  const char* key = nullptr;  // by which others replace the value; the field's name when none, "" for never
  bool byName = true;  // a reference that its template does not mention finds the descendant of its name
};

constexpr double kMostNumber = 1e12;

struct Fault {
  uint16_t source = 0;  // which text, and where in it
  uint32_t line = 0;
  std::string message;
};

// One reading of a tree: collects what is wrong with it. Saves and answers of servers are read leniently;
// content strictly, where also a misspelt member is a fault.
class Reading {
 public:
  explicit Reading(bool strict = false) : strict(strict) {}
  virtual ~Reading() = default;
  bool IsStrict() const { return strict; }
  void Fail(const Json& where, std::string message) {
    faults.push_back({where.Source(), where.Line(), std::move(message)});
  }
  std::vector<Fault> faults;
  std::string* listing = nullptr;  // for the catalogue of content: fields are described there, and not read

 private:
  bool strict;
};

// How a type stands in JSON.
template <class T>
struct Codec;

// Names for an enumeration whose values are written as words in content files:
//   inline auto EnumNames(Align) { return NameTable<Align>{{"left", Align::Left}, {"right", Align::Right}}; }
template <class E>
using NameTable = std::vector<std::pair<const char*, E>>;

template <class E>
std::string NameOf(E value) {  // or its number
  for (auto& [name, each] : EnumNames(value)) {
    if (each == value) return name;
  }
  return std::to_string(int64_t(value));
}

// What may stand in a field of this type, in words: what its codec says.
template <class T>
std::string Expects();

class FieldReader;
class FieldWriter;

template <class T>
concept Record = requires(T& record, FieldReader& reader) { T::Fields(record, reader); };

class FieldReader {
 public:
  FieldReader(const Json& object, Reading& reading) : object(object), reading(reading) {}

  template <class T>
  void operator()(const char* name, T& value, FieldRules rules = {}) {
    if constexpr (requires { Codec<T>::kIsRequired; }) rules.required = !rules.optional;
    if (reading.listing) return Describe(name, Expects<T>(), UsualOf(value), rules);
    const Json& member = object[name];
    if (reading.IsStrict()) known.push_back(name);
    if (member.IsAbsent()) {
      if constexpr (requires { Codec<T>::FindByName(name, value, rules, object, reading); }) {
        if (rules.byName && Codec<T>::FindByName(name, value, rules, object, reading)) return;
      }
      if (rules.required) Missing(name);
      return;
    }
    if (rules.required && member.IsNull()) return Missing(name);
    Codec<T>::Read(member, value, reading);
    if constexpr (std::is_arithmetic_v<T>) CheckRange(name, member, double(value), rules);
  }
  // Once all fields are read. Strictly, members that no field took are faults; "type", "enabled" and "//..."
  // are free to stand there.
  void Finish() const;
  template <class T>
  void Finish(const T& record) const {
    Finish();
    if constexpr (requires { record.FindFaults(); }) {
      for (std::string& fault : record.FindFaults()) reading.Fail(object, std::move(fault));
    }
  }

 private:
  template <class T>
  static std::string UsualOf(const T& value) {
    if constexpr (requires { EnumNames(value); }) {
      return NameOf(value);
    } else if constexpr (std::is_arithmetic_v<T>) {
      return Json(value).Write();
    } else if constexpr (std::is_same_v<T, std::string>) {
      if (!value.empty()) return Json(value).Write();
    }
    return "";
  }
  void Describe(const char* name, const std::string& expected, const std::string& usual,
                const FieldRules& rules);
  void Missing(const char* name);
  void CheckRange(const char* name, const Json& member, double value, const FieldRules& rules);
  const Json& object;
  Reading& reading;
  std::vector<const char*> known;
};

class FieldWriter {
 public:
  explicit FieldWriter(Json& object) : object(object) {}
  template <class T>
  void operator()(const char* name, const T& value, const FieldRules& = {}) {
    object.Set(name, Codec<T>::Write(value));
  }

 private:
  Json& object;
};

template <class T>
void ReadInto(const Json& json, T& value, Reading& reading) {
  Codec<T>::Read(json, value, reading);
}

template <class T>
T Read(const Json& json) {
  Reading reading;
  T value{};
  Codec<T>::Read(json, value, reading);
  return value;
}

template <class T>
Json Write(const T& value) {
  return Codec<T>::Write(value);
}

// Reads a whole file that may come from afar. Returns what is wrong with it, or "" when it is sound: each
// record in it answers that, by the rules of its fields and its FindFaults.
template <Record T>
std::string ReadSound(const Json& file, T& value) {
  if (!file.IsObject()) return "it is no JSON object";
  Reading reading;
  Codec<T>::Read(file, value, reading);
  return reading.faults.empty() ? "" : reading.faults.front().message;
}

// ---- The types that fields are made of ----

// What is no number, or too large a one, is a fault. Leniently read, a text that holds a number is none;
// strictly read, it is, and so is a fraction in place of a whole number.
void ExpectNumber(const Json& json, bool isWhole, double most, Reading& reading);

template <class T>
std::string Expects() {
  if constexpr (requires { Codec<T>::Expected(); }) return Codec<T>::Expected();
  return "data";
}
std::string ListFields(const std::function<void(Reading& listing)>& read);  // a line for each

template <Record T>
struct Codec<T> {
  static std::string Expected()
    requires std::default_initializable<T>
  {
    return "{}" + ListFields([](Reading& listing) {
             T value{};
             Read(Json::Object(), value, listing);
           });
  }
  static void Read(const Json& json, T& value, Reading& reading) {
    if (!json.IsObject()) {
      if (!json.IsNull()) reading.Fail(json, "expected an object");
      return;
    }
    FieldReader reader(json, reading);
    T::Fields(value, reader);
    reader.Finish(value);
  }
  static Json Write(const T& value) {
    Json object = Json::Object();
    FieldWriter writer(object);
    T::Fields(value, writer);
    return object;
  }
};

template <class T>
  requires std::is_arithmetic_v<T>
struct Codec<T> {
  static std::string Expected() {
    if constexpr (std::is_same_v<T, bool>) return "true or false";
    return std::is_floating_point_v<T> ? "number" : "whole number";
  }
  static void Read(const Json& json, T& value, Reading& reading) {
    if constexpr (std::is_same_v<T, bool>) {
      if (reading.IsStrict() && !json.IsBool()) reading.Fail(json, "expected true or false");
      value = json.AsBool(value);
    } else if constexpr (std::is_floating_point_v<T>) {
      ExpectNumber(json, false, kMostNumber, reading);
      value = T(json.AsDouble(value));
    } else {
      ExpectNumber(json, true, sizeof(T) < 8 ? Json::kMostInt : kMostNumber, reading);
      value = Saturate<T>(std::is_same_v<T, int32_t> ? json.AsInt(value) : json.AsLong(int64_t(value)));
    }
  }
  static Json Write(const T& value) { return Json(value); }
};

template <class T>
  requires std::is_enum_v<T>
struct Codec<T> {
  static std::string Expected() {
    std::string words;
    if constexpr (requires { EnumNames(T()); }) {
      for (auto& [name, each] : EnumNames(T())) words += (words.empty() ? "" : " | ") + std::string(name);
    }
    return words.empty() ? "whole number" : words;
  }
  static void Read(const Json& json, T& value, Reading& reading) {
    if constexpr (requires { EnumNames(value); }) {
      if (json.IsText() || reading.IsStrict()) {
        for (auto& [name, each] : EnumNames(value)) {
          if (json.IsText() ? json.Text() == name : json.IsNumber() && json.AsInt() == int32_t(each)) {
            value = each;
            return;
          }
        }
        if (reading.IsStrict()) return reading.Fail(json, "unknown name " + json.Write());
      }
    }
    ExpectNumber(json, true, Json::kMostInt, reading);
    value = T(json.AsInt(int32_t(value)));  // numbers outside the list are kept
  }
  static Json Write(const T& value) { return Json(value); }
};

template <>
struct Codec<std::string> {
  static std::string Expected() { return "text"; }
  static void Read(const Json& json, std::string& value, Reading&) { value = json.AsText(); }
  static Json Write(const std::string& value) { return Json(value); }
};

template <>
struct Codec<Json> {
  static std::string Expected() { return "any JSON"; }
  static void Read(const Json& json, Json& value, Reading&) { value = json; }
  static Json Write(const Json& value) { return value; }
};

template <class T>
struct Codec<std::optional<T>> {
  static std::string Expected() { return Expects<T>(); }
  static void Read(const Json& json, std::optional<T>& value, Reading& reading) {
    value.reset();
    if (!json.IsNothing()) Codec<T>::Read(json, value.emplace(), reading);
  }
  static Json Write(const std::optional<T>& value) { return value ? Codec<T>::Write(*value) : Json(); }
};

template <class T>
struct Codec<std::vector<T>> {
  static std::string Expected() { return "list of " + Expects<T>(); }
  static void Read(const Json& json, std::vector<T>& value, Reading& reading) {
    value.clear();
    if (!json.IsList() && !json.IsNull()) reading.Fail(json, "expected a list");
    value.reserve(json.Size());
    for (const Json& item : json.AsList()) {
      T read{};
      // A member may be left out; an entry that is nothing would be one that nobody has checked, or a 0.
      if (Record<T> && item.IsNull()) reading.Fail(item, "expected an object");
      const bool isNone = item.IsNull() || (item.IsText() && item.Text().empty());
      if (std::is_arithmetic_v<T> && !reading.IsStrict() && isNone) reading.Fail(item, "expected a number");
      Codec<T>::Read(item, read, reading);
      value.push_back(std::move(read));
    }
  }
  static Json Write(const std::vector<T>& value) {
    Json list = Json::List();
    for (const auto& item : value) list.Add(Codec<T>::Write(item));
    return list;
  }
};

template <class T>
struct Codec<std::map<std::string, T>> {
  static std::string Expected() { return "by name: " + Expects<T>(); }
  static void Read(const Json& json, std::map<std::string, T>& value, Reading& reading) {
    value.clear();
    for (auto& [name, member] : json.AsObject()) Codec<T>::Read(member, value[name], reading);
  }
  static Json Write(const std::map<std::string, T>& value) {
    Json object = Json::Object();
    for (auto& [name, member] : value) object.Set(name, Codec<T>::Write(member));
    return object;
  }
};

template <>
struct Codec<Vec2> {
  static std::string Expected() { return "[x, y]"; }
  static void Read(const Json& json, Vec2& value, Reading& reading);
  static Json Write(const Vec2& value);
};
template <>
struct Codec<Vec3> {
  static std::string Expected() { return "[x, y] or [x, y, z]"; }
  static void Read(const Json& json, Vec3& value, Reading& reading);
  static Json Write(const Vec3& value);
};
template <>
struct Codec<Color> {  // "#RRGGBB", or a name from content/config/colors.json
  static std::string Expected() { return "colour"; }
  static void Read(const Json& json, Color& value, Reading& reading);
  static Json Write(const Color& value);
};

// The types that may stand where content or a save says "type". Each module declares its own in a function
// that the program calls at start:
//   The<TypeTable<Reward>>().Add<CurrencyReward>("CurrencyReward");
template <class Base>
class TypeTable {
 public:
  struct Entry {
    std::string name;
    std::type_index type;
    std::unique_ptr<Base> (*make)();
    void (*read)(const Json&, Base&, Reading&);
    void (*write)(const Base&, Json&);
  };

  template <class T>
  void Add(std::string name) {
    auto make = []() -> std::unique_ptr<Base> { return std::make_unique<T>(); };
    auto read = [](const Json& json, Base& value, Reading& reading) {
      FieldReader reader(json, reading);
      if constexpr (Record<Base>) Base::Fields(value, reader);  // what all types have in common
      T::Fields(static_cast<T&>(value), reader);
      reader.Finish(static_cast<T&>(value));
    };
    auto write = [](const Base& value, Json& object) {
      FieldWriter writer(object);
      if constexpr (Record<Base>) Base::Fields(value, writer);
      T::Fields(static_cast<const T&>(value), writer);
    };
    if (Find(name)) throw std::logic_error("The type name " + name + " is taken");
    entries.push_back({std::move(name), typeid(T), make, read, write});
  }
  const Entry* Find(std::string_view name) const {
    return First([&](const Entry& entry) { return entry.name == name; });
  }
  const Entry* Of(const Base& value) const {
    return First([&](const Entry& entry) { return entry.type == typeid(value); });
  }
  const std::vector<Entry>& All() const { return entries; }  // in the order in which they were declared
  std::string kind;  // what the catalogue of content calls one of them

 private:
  template <class Test>
  const Entry* First(Test test) const {
    auto at = std::find_if(entries.begin(), entries.end(), test);
    return at == entries.end() ? nullptr : &*at;
  }
  std::vector<Entry> entries;
};

// A record of a derived type, told apart by its member "type". An unknown type gives an empty entry.
template <class Pointer>
struct PolymorphicCodec {
  using Base = std::remove_const_t<typename Pointer::element_type>;
  static std::string Expected() { return The<TypeTable<Base>>().kind; }
  static void Read(const Json& json, Pointer& value, Reading& reading) {
    value = nullptr;
    if (json.IsNothing()) return;
    const std::string& name = json["type"].Text();
    const auto* type = The<TypeTable<Base>>().Find(name);
    if (!type) return reading.Fail(json, "unknown type \"" + name + "\"");
    std::unique_ptr<Base> made = type->make();
    type->read(json, *made, reading);
    value = std::move(made);
  }
  static Json Write(const Pointer& value) {
    const auto* type = value ? The<TypeTable<Base>>().Of(*value) : nullptr;
    if (!type) return Json();
    Json object = Json::Object({{"type", type->name}});
    type->write(*value, object);
    return object;
  }
};
template <class Base>
struct Codec<std::shared_ptr<Base>> : PolymorphicCodec<std::shared_ptr<Base>> {};
template <class Base>
struct Codec<std::unique_ptr<Base>> : PolymorphicCodec<std::unique_ptr<Base>> {};

}  // namespace engine
