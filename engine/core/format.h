#pragma once

namespace engine {

// A value to be written: a number, a flag or a text. It borrows the text.
class FormatValue {
 public:
  FormatValue(bool value) : kind(Kind::Text), text(value ? "True" : "False") {}
  template <class T>
    requires(std::is_integral_v<T>)
  FormatValue(T value) : kind(Kind::Whole), negative(value < 0) {
    magnitude = negative ? 0 - uint64_t(value) : uint64_t(value);
  }
  template <class T>
    requires(std::is_enum_v<T>)
  FormatValue(T value) : FormatValue(std::underlying_type_t<T>(value)) {}
  FormatValue(char) = delete;  // a number or a letter? say which
  FormatValue(float value) : kind(Kind::Single), real(value) {}
  FormatValue(double value) : kind(Kind::Double), real(value) {}
  FormatValue(const char* value) : kind(Kind::Text), text(value) {}
  template <class T>
    requires(std::is_class_v<T> && std::is_convertible_v<const T&, std::string_view>)
  FormatValue(const T& value) : kind(Kind::Text), text(value) {}

  void AppendTo(std::string& out, std::string_view pattern = {}) const;

 private:
  enum class Kind : uint8_t { Whole, Single, Double, Text };
  Kind kind;
  bool negative = false;
  union {
    uint64_t magnitude;
    double real;
  };
  std::string_view text;
};

std::string FormatAll(std::string_view pattern, std::span<const FormatValue> values);

// Fills {0}, {1:0.##} and so on. Always with a point, whatever the device's language; halves away from zero.
//   Format("{0:0.##}{1} of {2:D2}", 0.125, "k", 7)  ->  "0.13k of 07"
// Patterns: digits 0 and #, a point, groups "#,0", per cent, exponents "0.##E00", sections "+#;-#;0", and D2,
// F2, N0. A width fills up with blanks: "{0,5}" on the left, "{0,-5}" on the right. Doubled braces give one.
// It never fails: a brace that fits nothing stays as it is.
template <class... Values>
std::string Format(std::string_view pattern, const Values&... values) {
  const std::array<FormatValue, sizeof...(Values)> list{FormatValue(values)...};
  return FormatAll(pattern, list);
}

// One value alone: ToText(0.5) is "0.5", ToText(7, "00") is "07". Without a pattern a float shows up to 7
// significant digits, a double up to 15.
std::string ToText(FormatValue value, std::string_view pattern = {});

}  // namespace engine
