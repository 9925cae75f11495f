/*
 * Works on UTF-8 text by code points and, where a cursor or a cut is concerned, by letters as a
 * reader sees them, which may be several code points. Nearly everything walks the text through
 * Characters, which gives each code point together with its bytes. A byte that is not valid UTF-8
 * counts as one character U+FFFD, so damaged text is walked to its end too. Positions are byte
 * offsets, and the views returned point into the caller's text.
 */
#include "engine/core/text.h"

#include <utf8proc.h>

namespace engine {

namespace {

constexpr char32_t kBroken = 0xFFFD;

template <class Change>
std::string Changed(std::string_view text, Change change) {
  std::string out;
  out.reserve(text.size());
  for (const auto& [character, bytes] : Characters(text)) {
    const char32_t changed = change(character);
    if (changed == character) {
      out += bytes;  // broken bytes stay what they are
    } else {
      AppendCharacter(out, changed);
    }
  }
  return out;
}

char32_t Upper(char32_t character) { return char32_t(utf8proc_toupper(utf8proc_int32_t(character))); }
char32_t Lower(char32_t character) { return char32_t(utf8proc_tolower(utf8proc_int32_t(character))); }
char32_t Title(char32_t character) { return char32_t(utf8proc_totitle(utf8proc_int32_t(character))); }

}  // namespace

CharacterKind KindOf(char32_t character) {
  // The cast below needs both enumerations to have the same order; these two points of it are
  // checked when compiling.
  static_assert(int(CharacterKind::PrivateUse) == UTF8PROC_CATEGORY_CO);
  static_assert(int(CharacterKind::Space) == UTF8PROC_CATEGORY_ZS);
  return CharacterKind(utf8proc_category(utf8proc_int32_t(character)));
}

bool IsLetter(char32_t character) {
  const CharacterKind kind = KindOf(character);
  return kind >= CharacterKind::UppercaseLetter && kind <= CharacterKind::OtherLetter;
}

bool IsWhiteSpace(char32_t character) {
  // Tab to carriage return are the codes 9 to 13; the other control characters below the space are
  // no white space. 0x85, the next-line character, has the kind of a control character and is
  // therefore named by itself.
  if (character <= ' ') return character == ' ' || (character >= '\t' && character <= '\r');
  const CharacterKind kind = KindOf(character);
  return (kind >= CharacterKind::Space && kind <= CharacterKind::ParagraphSeparator) || character == 0x85;
}

void Characters::Iterator::Decode() {
  if (rest.empty()) return;
  item = {char32_t(uint8_t(rest[0])), rest.substr(0, 1)};
  if (item.character < 0x80) return;
  utf8proc_int32_t code = 0;
  auto size = utf8proc_iterate(reinterpret_cast<const utf8proc_uint8_t*>(rest.data()),
                               utf8proc_ssize_t(rest.size()), &code);
  // Going on by a single byte after an error finds the next good character again: a three-byte
  // character cut to two bytes gives two broken ones.
  item = size > 0 ? Item{char32_t(code), rest.substr(0, size_t(size))} : Item{kBroken, rest.substr(0, 1)};
}

void AppendCharacter(std::string& out, char32_t character) {
  // Surrogates and codes above 0x10FFFF cannot be encoded. Valid ones need at most the four bytes
  // below.
  if (!utf8proc_codepoint_valid(utf8proc_int32_t(character))) character = kBroken;
  utf8proc_uint8_t bytes[4];
  auto size = utf8proc_encode_char(utf8proc_int32_t(character), bytes);
  out.append(reinterpret_cast<const char*>(bytes), size_t(size));
}

// `from` should be the start of a letter, as what stands before it is not looked at. In "e",
// U+0301, "x" the accent belongs to the "e", so from 0 the next start is 3. The state carries over
// from pair to pair, since flags and joined emoji cannot be judged by two neighbours alone.
size_t NextLetterStart(std::string_view text, size_t from) {
  const std::string_view rest = text.substr(std::min(from, text.size()));
  utf8proc_int32_t state = 0;
  std::optional<char32_t> before;
  for (const auto& [character, bytes] : Characters(rest)) {
    if (before && utf8proc_grapheme_break_stateful(int32_t(*before), int32_t(character), &state)) {
      return size_t(bytes.data() - text.data());
    }
    before = character;
  }
  return text.size();
}

// Walks from the front, because the bounds of letters depend on what came before; the cost grows
// with `from`. Inside a letter it gives the start of that letter, and for 0 it gives 0.
size_t PreviousLetterStart(std::string_view text, size_t from) {
  size_t start = 0;
  for (size_t next = 0; next < std::min(from, text.size()); next = NextLetterStart(text, next)) start = next;
  return start;
}

size_t Utf16Length(std::string_view text) {
  size_t units = 0;
  // Characters above 0xFFFF take a surrogate pair in UTF-16.
  for (const auto& each : Characters(text)) units += each.character > 0xFFFF ? 2 : 1;
  return units;
}

std::string_view CutToUtf16(std::string_view text, size_t units) {
  size_t kept = 0;
  while (kept < text.size()) {
    const size_t next = NextLetterStart(text, kept);
    const size_t needed = Utf16Length(text.substr(kept, next - kept));
    // Stops at the first letter that does not fit, even if a later one would: "a", an emoji of two
    // units and "b" cut to 2 units leave "a".
    if (needed > units) break;
    units -= needed;
    kept = next;
  }
  return text.substr(0, kept);
}

std::string ToUpper(std::string_view text) { return Changed(text, Upper); }
std::string ToLower(std::string_view text) { return Changed(text, Lower); }

std::string ToUpperFirst(std::string_view text) {
  bool done = false;
  // `done` turns true at the first letter, and all after it stays as it was: "2nd place" becomes
  // "2Nd place".
  return Changed(text, [&](char32_t c) { return !done && (done = IsLetter(c)) ? Title(c) : c; });
}

std::string ToTitle(std::string_view text) {
  bool inside = false;
  return Changed(text, [&](char32_t c) {
    const CharacterKind kind = KindOf(c);
    const bool mark = kind >= CharacterKind::NonSpacingMark && kind <= CharacterKind::EnclosingMark;
    const bool apostrophe = c == '\'' || c == 0x2019;
    const bool first = !inside;
    // Marks and apostrophes continue a word but do not begin one, so "don't STOP" becomes "Don't
    // Stop". Anything else that is no letter ends the word.
    inside = IsLetter(c) || (inside && (mark || apostrophe));
    return !inside ? c : first ? Title(c) : Lower(c);
  });
}

int CompareIgnoringCase(std::string_view a, std::string_view b) {
  const Characters left(a), right(b);
  auto x = left.begin(), y = right.begin();
  for (; x != left.end() && y != right.end(); ++x, ++y) {
    // Compared by the code of the capital, not by the rules of a language. Broken bytes all count
    // as equal.
    const char32_t p = Upper(x->character), q = Upper(y->character);
    if (p != q) return p < q ? -1 : 1;
  }
  // At least one side is at its end here, and the shorter comes first: "ab" against "abc" gives 0
  // - 1 = -1.
  return int(x != left.end()) - int(y != right.end());
}

bool EqualsIgnoringCase(std::string_view a, std::string_view b) { return CompareIgnoringCase(a, b) == 0; }

std::string_view Trim(std::string_view text) {
  // For " a b " `first` becomes 1 and `end` 4, which leaves "a b". `end` stays 0 when there is
  // nothing but white space.
  size_t first = text.size(), end = 0, at = 0;
  for (const auto& [character, bytes] : Characters(text)) {
    if (!IsWhiteSpace(character)) {
      first = std::min(first, at);
      end = at + bytes.size();
    }
    at += bytes.size();
  }
  return end == 0 ? text.substr(0, 0) : text.substr(first, end - first);
}

// Gives at least one piece, and empty ones are kept: "a,,b" gives "a", "" and "b". An empty
// separator leaves the text whole, as searching for it would match without ever moving on.
std::vector<std::string> Split(std::string_view text, std::string_view separator) {
  std::vector<std::string> pieces;
  for (size_t end; !separator.empty() && (end = text.find(separator)) != std::string_view::npos;) {
    pieces.emplace_back(text.substr(0, end));
    text.remove_prefix(end + separator.size());
  }
  pieces.emplace_back(text);
  return pieces;
}

std::string Replace(std::string_view text, std::string_view what, std::string_view with) {
  std::string out;
  // What was put in is not searched again: "aa" replaced by "a" in "aaa" gives "aa".
  for (size_t at; !what.empty() && (at = text.find(what)) != std::string_view::npos;) {
    out.append(text.substr(0, at)).append(with);
    text.remove_prefix(at + what.size());
  }
  return out.append(text);
}

}  // namespace engine
