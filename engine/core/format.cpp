#include "engine/core/format.h"

#include <charconv>

#include "engine/core/numbers.h"
#include "engine/core/text.h"

namespace engine {

namespace {

// A number as its decimal digits d1 d2 d3..., without zeros at either end. Its value is 0.d1d2d3... x
// 10^point.
struct Decimal {
  std::array<char, 24> digits;
  int count = 0;
  int point = 0;

  explicit Decimal(uint64_t value) {
    count = int(std::to_chars(digits.data(), digits.data() + digits.size(), value).ptr - digits.data());
    point = count;
    Trim();
  }

  // Beyond their precision, the digits of a real number are noise.
  Decimal(double value, int precision) {
    char text[32];
    char* end =
        std::to_chars(text, text + sizeof text, value, std::chars_format::scientific, precision - 1).ptr;
    char* exponent = std::find(text, end, 'e');
    for (char* c = text; c < exponent; ++c) {
      if (*c != '.') digits[size_t(count++)] = *c;
    }
    const char* number = exponent + (exponent[1] == '+' ? 2 : 1);
    std::from_chars(number, end, point);
    ++point;
    Trim();
  }

  bool IsZero() const { return count == 0; }
  char At(int index) const { return index >= 0 && index < count ? digits[size_t(index)] : '0'; }

  // Keeps so many digits from the first on; halves go away from zero.
  void Round(int keep) {
    if (keep >= count) return;
    const bool up = keep >= 0 && digits[size_t(keep)] >= '5';
    count = std::max(keep, 0);
    if (up) {
      while (count > 0 && digits[size_t(count - 1)] == '9') --count;
      if (count > 0) {
        ++digits[size_t(count - 1)];
      } else {
        digits[0] = '1';
        count = 1;
        ++point;
      }
    }
    Trim();
  }

 private:
  void Trim() {
    while (count > 0 && digits[size_t(count - 1)] == '0') --count;
    if (count == 0 || digits[0] == '0') count = point = 0;
  }
};

void AppendWhole(std::string& out, int value, int width) {
  char digits[12];
  char* end = std::to_chars(digits, digits + sizeof digits, value).ptr;
  out.append(size_t(std::max(0, width - int(end - digits))), '0');
  out.append(digits, end);
}

void AppendGeneral(std::string& out, const Decimal& number, int precision) {
  const int exponent = number.point - 1;
  if (number.IsZero()) {
    out += '0';
  } else if (exponent < -4 || exponent >= precision) {
    out += number.At(0);
    if (number.count > 1) out += '.';
    out.append(number.digits.data() + 1, size_t(number.count - 1));
    out += exponent < 0 ? "E-" : "E+";
    AppendWhole(out, std::abs(exponent), 2);
  } else {
    for (int i = std::min(0, exponent); i < std::max(number.count, number.point); ++i) {
      if (i == number.point && i > std::min(0, exponent)) out += '.';
      out += number.At(i);
    }
  }
}

// One piece of a pattern: a sign that stands for something, or text to be copied.
struct Token {
  char kind;  // one of 0 # . , % E, or ' for text
  std::string_view text;
};

Token NextToken(std::string_view& pattern) {
  const char c = pattern[0];
  size_t size = 1;
  Token token{'\'', pattern.substr(0, 1)};
  if (c == '\'' || c == '"') {
    size_t end = std::min(pattern.find(c, 1), pattern.size());
    token.text = pattern.substr(1, end - 1);
    size = std::min(end + 1, pattern.size());
  } else if (c == '\\' && pattern.size() > 1) {
    token.text = pattern.substr(1, 1);
    size = 2;
  } else if (c == 'E' || c == 'e') {
    size_t zeros = pattern.size() > 1 && (pattern[1] == '+' || pattern[1] == '-') ? 2 : 1;
    size_t end = std::min(pattern.find_first_not_of('0', zeros), pattern.size());
    if (end > zeros) {
      token = {'E', pattern.substr(0, end)};
      size = end;
    }
  } else if (std::string_view("0#.,%").find(c) != std::string_view::npos) {
    token.kind = c;
  }
  pattern.remove_prefix(size);
  return token;
}

// What a section of a pattern says about the digits.
struct Layout {
  int whole = 0, wholeZeros = 0;       // places before the point, and how many of them are always filled
  int decimals = 0, decimalZeros = 0;  // the same behind it
  int shift = 0;  // powers of ten by which the number is moved: per cent, trailing commas
  bool groups = false, exponent = false;

  explicit Layout(std::string_view section) {
    bool behind = false;
    int commas = 0;
    while (!section.empty()) {
      const Token token = NextToken(section);
      if (token.kind == '0' || token.kind == '#') {
        if (behind) {
          ++decimals;
          if (token.kind == '0') decimalZeros = decimals;
        } else {
          groups |= std::exchange(commas, 0) > 0;
          ++whole;
          if (token.kind == '0' || wholeZeros > 0) ++wholeZeros;
        }
      }
      if (token.kind == ',' && whole > 0 && !behind) ++commas;
      if (token.kind == '.') behind = true;
      if (token.kind == '%') shift += 2;
      if (token.kind == 'E') exponent = true;
    }
    shift -= 3 * commas;
  }
};

// The sections of a pattern are for numbers above zero, below it, and zero itself.
std::string_view Section(std::string_view pattern, int wanted) {
  std::string_view rest = pattern, first;
  for (int i = 0;; ++i) {
    std::string_view start = rest;
    while (!rest.empty() && rest[0] != ';') NextToken(rest);
    std::string_view section = start.substr(0, start.size() - rest.size());
    if (i == 0) first = section;
    if (i == wanted) return section.empty() ? first : section;
    if (rest.empty()) return first;
    rest.remove_prefix(1);
  }
}

void AppendSection(std::string& out, const Decimal& number, std::string_view section, const Layout& layout) {
  const int point = layout.exponent && !number.IsZero() ? layout.whole : number.point;
  const int filled = std::max(point, layout.wholeZeros);  // digits that stand before the point
  const int decimals = std::max(layout.decimalZeros, number.count - point);
  int place = std::max(layout.whole, filled);  // counts down to the point, then on below zero
  auto digitsDownTo = [&](int end) {
    for (; place > end; --place) {
      if (place > filled) continue;
      out += number.At(point - place);
      if (layout.groups && place > 1 && place % 3 == 1) out += ',';
    }
  };
  int whole = layout.whole;
  bool behind = false;
  while (!section.empty()) {
    const Token token = NextToken(section);
    switch (token.kind) {
      case '0':
      case '#':
        if (!behind) {
          digitsDownTo(--whole);
        } else if (-place < decimals) {
          out += number.At(point - place--);
        }
        break;
      case '.':
        if (behind) break;
        digitsDownTo(0);
        behind = true;
        if (decimals > 0 && layout.decimals > 0) out += '.';
        break;
      case ',':
        break;
      case 'E': {
        const int exponent = number.IsZero() ? 0 : number.point - layout.whole;
        const bool sign = token.text[1] == '+' || token.text[1] == '-';
        out += token.text[0];
        if (exponent < 0) out += '-';
        if (exponent >= 0 && token.text[1] == '+') out += '+';
        AppendWhole(out, std::abs(exponent), int(token.text.size()) - (sign ? 2 : 1));
        break;
      }
      default:
        out += token.text;
    }
  }
}

void AppendPattern(std::string& out, Decimal number, bool negative, std::string_view pattern) {
  if (!number.IsZero()) {
    const std::string_view section = Section(pattern, negative ? 1 : 0);
    const Layout layout(section);
    number.point += layout.shift;
    number.Round((layout.exponent ? layout.whole : number.point) + layout.decimals);
    if (!number.IsZero()) {
      if (negative && section.data() == pattern.data()) out += '-';  // a section of its own has its own sign
      return AppendSection(out, number, section, layout);
    }
  }
  const std::string_view section = Section(pattern, 2);  // also for what rounds to zero
  AppendSection(out, number, section, Layout(section));
}

// "D2", "F2" and "N0" written out as digits; anything else is a pattern already.
std::string WrittenOut(std::string_view pattern) {
  const char letter = char(pattern[0] & ~0x20);
  const std::string_view rest = pattern.substr(1);
  const bool named = letter >= 'A' && letter <= 'Z' && rest.size() <= 2 &&
                     rest.find_first_not_of("0123456789") == std::string_view::npos;
  if (!named) return std::string(pattern);
  const int given = ParseNumber<int>(rest).value_or(-1);
  const std::string zeros(size_t(given < 0 ? 2 : given), '0');
  switch (letter) {
    case 'D':
      return given > 0 ? zeros : "0";
    case 'F':
      return "0." + zeros;
    case 'N':
      return "#,0." + zeros;
    default:
      return "";  // the general form
  }
}

constexpr int kWidest = 100;  // patterns also come from afar

// Fills what begins at `start` up with blanks: in front of it, or behind it for a width below zero.
void Align(std::string& out, size_t start, int width) {
  const int wanted = std::abs(std::clamp(width, -kWidest, kWidest));
  const int missing = wanted - int(Utf16Length(std::string_view(out).substr(start)));
  if (missing > 0) out.insert(width > 0 ? start : out.size(), size_t(missing), ' ');
}

}  // namespace

void FormatValue::AppendTo(std::string& out, std::string_view pattern) const {
  if (kind == Kind::Text) {
    out += text;
    return;
  }
  const bool whole = kind == Kind::Whole;
  if (!whole && !std::isfinite(real)) {
    out += std::isnan(real) ? "NaN" : real < 0 ? "-Infinity" : "Infinity";
    return;
  }
  const int precision = whole ? 20 : kind == Kind::Single ? 7 : 15;
  const bool below = whole ? negative : real < 0;
  const Decimal number = whole ? Decimal(magnitude) : Decimal(std::abs(real), precision);
  const std::string written = pattern.empty() ? std::string() : WrittenOut(pattern);
  if (!written.empty()) return AppendPattern(out, number, below, written);
  if (below) out += '-';
  AppendGeneral(out, number, precision);
}

std::string FormatAll(std::string_view pattern, std::span<const FormatValue> values) {
  std::string out;
  out.reserve(pattern.size() + 8 * values.size());
  for (size_t i = 0; i < pattern.size(); ++i) {
    const char c = pattern[i];
    if ((c == '{' || c == '}') && i + 1 < pattern.size() && pattern[i + 1] == c) {
      out += c;
      ++i;
      continue;
    }
    const size_t end = c == '{' ? pattern.find('}', i) : std::string_view::npos;
    if (end != std::string_view::npos) {
      const std::string_view inside = pattern.substr(i + 1, end - i - 1);
      const size_t colon = std::min(inside.find(':'), inside.size());
      const size_t comma = std::min(inside.find(','), colon);  // {0,5} and {0,-5:0.#} have a width
      const auto index = ParseNumber<uint32_t>(inside.substr(0, comma));
      const auto width = comma == colon ? 0 : ParseNumber<int>(inside.substr(comma + 1, colon - comma - 1));
      if (index && width && *index < values.size()) {
        const size_t start = out.size();
        values[*index].AppendTo(out, inside.substr(std::min(colon + 1, inside.size())));
        if (*width != 0) Align(out, start, *width);
        i = end;
        continue;
      }
    }
    out += c;
  }
  return out;
}

std::string ToText(FormatValue value, std::string_view pattern) {
  std::string out;
  value.AppendTo(out, pattern);
  return out;
}

}  // namespace engine
