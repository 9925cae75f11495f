#pragma once
#include "engine/data/fields.h"

// Kinds of field that stand in saves as text.
namespace Tovaru {

// A whole number that stands there as decimal text. A plain number is read too.
struct NumberInText {
  NumberInText(int64_t value = 0) : value(value) {}
  operator int64_t() const { return value; }
  NumberInText& operator+=(int64_t more) { return *this = value + more; }

  int64_t value;
};

// A value that stands there as JSON text. Text that does not parse reads as empty.
template <class T>
struct InText {
  T value{};
  T* operator->() { return &value; }
  const T* operator->() const { return &value; }
  T& operator*() { return value; }
  const T& operator*() const { return value; }
};
engine::Json ParseSavedText(const engine::Json& text);  // null, with a line in the log, for what is no JSON

}  // namespace Tovaru

template <>
struct engine::Codec<Tovaru::NumberInText> {
  static void Read(const Json& json, Tovaru::NumberInText& number, Reading&) { number = json.AsLong(number); }
  static Json Write(const Tovaru::NumberInText& number) { return std::to_string(number); }
};

template <class T>
struct engine::Codec<std::map<int32_t, T>> {  // its numbers are the names of members
  static void Read(const Json& json, std::map<int32_t, T>& value, Reading& reading) {
    value.clear();
    for (auto& [name, member] : json.AsObject()) Codec<T>::Read(member, value[Json(name).AsInt()], reading);
  }
  static Json Write(const std::map<int32_t, T>& value) {
    Json object = Json::Object();
    for (auto& [number, member] : value) object.Set(std::to_string(number), Codec<T>::Write(member));
    return object;
  }
};

template <class T>
struct engine::Codec<Tovaru::InText<T>> {
  static void Read(const Json& json, Tovaru::InText<T>& text, Reading& reading) {
    ReadInto(Tovaru::ParseSavedText(json), text.value, reading);
  }
  static Json Write(const Tovaru::InText<T>& text) { return engine::Write(text.value).Write(); }
};
