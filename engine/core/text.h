#pragma once

namespace engine {

// Texts are UTF-8 everywhere. Comparing with == is exact, letter by letter.

// ---- Characters ----

// What a character is, by the general categories of Unicode.
enum class CharacterKind : uint8_t {
  Unassigned,
  UppercaseLetter,
  LowercaseLetter,
  TitlecaseLetter,
  ModifierLetter,
  OtherLetter,
  NonSpacingMark,
  SpacingMark,
  EnclosingMark,
  DecimalDigit,
  LetterNumber,
  OtherNumber,
  Connector,
  Dash,
  OpeningBracket,
  ClosingBracket,
  OpeningQuote,
  ClosingQuote,
  OtherPunctuation,
  MathSymbol,
  CurrencySymbol,
  ModifierSymbol,
  OtherSymbol,
  Space,
  LineSeparator,
  ParagraphSeparator,
  Control,
  Format,
  Surrogate,
  PrivateUse,
};
CharacterKind KindOf(char32_t character);
bool IsLetter(char32_t character);
bool IsWhiteSpace(char32_t character);

// The characters of a text, each with the bytes it stands on; a broken byte reads as U+FFFD.
//   for (auto [character, bytes] : Characters(text)) ...
class Characters {
 public:
  struct Item {
    char32_t character = 0;
    std::string_view bytes;
  };
  class Iterator {
   public:
    explicit Iterator(std::string_view rest) : rest(rest) { Decode(); }
    const Item& operator*() const { return item; }
    const Item* operator->() const { return &item; }
    Iterator& operator++() {
      rest.remove_prefix(item.bytes.size());
      Decode();
      return *this;
    }
    bool operator==(const Iterator& other) const { return rest.size() == other.rest.size(); }

   private:
    void Decode();
    std::string_view rest;
    Item item;
  };

  explicit Characters(std::string_view text) : text(text) {}
  Iterator begin() const { return Iterator(text); }
  Iterator end() const { return Iterator(text.substr(text.size())); }

 private:
  std::string_view text;
};

void AppendCharacter(std::string& out, char32_t character);

// What a reader takes for one letter may be several characters, as a flag or a letter with its accents. Where
// the letters after and before a place begin.
size_t NextLetterStart(std::string_view text, size_t from);
size_t PreviousLetterStart(std::string_view text, size_t from);

// Limits of names and messages count in units of UTF-16: an emoji is two. A cut never splits a letter.
size_t Utf16Length(std::string_view text);
std::string_view CutToUtf16(std::string_view text, size_t units);

// ---- Letter case ----

std::string ToUpper(std::string_view text);
std::string ToLower(std::string_view text);
std::string ToUpperFirst(std::string_view text);  // the first letter only
std::string ToTitle(std::string_view text);  // the first letter of each word; the rest of it in lower case

bool EqualsIgnoringCase(std::string_view a, std::string_view b);
int CompareIgnoringCase(std::string_view a, std::string_view b);  // below 0, 0, above 0

// ---- Pieces ----

std::string_view Trim(std::string_view text);  // white space of every kind
std::vector<std::string> Split(std::string_view text, std::string_view separator);  // empty pieces included
std::string Replace(std::string_view text, std::string_view what, std::string_view with);  // every occurrence

template <class Texts>
std::string Join(const Texts& texts, std::string_view separator) {
  std::string out;
  bool first = true;
  for (const auto& text : texts) {
    if (!std::exchange(first, false)) out += separator;
    out += text;
  }
  return out;
}

}  // namespace engine
