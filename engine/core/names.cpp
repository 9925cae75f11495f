/*
 * Decides whether a text can stand as a name: one line, no control or direction marks, and at
 * least one character that shows. An empty text therefore fails.
 */
#include "engine/core/names.h"

#include "engine/core/text.h"

namespace engine {

namespace {

bool TurnsWriting(char32_t character) {
  return (character >= 0x202A && character <= 0x202E) || (character >= 0x2066 && character <= 0x2069) ||
         character == 0x200E || character == 0x200F || character == 0x061C;
}

// Some letters only fill a place.
bool IsSeen(char32_t character) {
  constexpr std::u32string_view kFillers = U"\u115F\u1160\u2800\u3164\uFFA0";
  const CharacterKind kind = KindOf(character);
  // Relies on the order of CharacterKind: Space and the kinds after it count as not seen.
  return kind != CharacterKind::Unassigned && kind != CharacterKind::NonSpacingMark &&
         kind < CharacterKind::Space && kFillers.find(character) == kFillers.npos;
}

}  // namespace

bool IsName(std::string_view text) {
  bool isSeen = false;
  for (const auto& [character, bytes] : Characters(text)) {
    if (EndsLine(character) || TurnsWriting(character) || KindOf(character) == CharacterKind::Control)
      return false;
    isSeen |= IsSeen(character);
  }
  return isSeen;
}

bool EndsLine(char32_t character) {
  // The range from line feed to carriage return also takes in vertical tab and form feed.
  return (character >= '\n' && character <= '\r') || character == 0x85 || character == 0x2028 ||
         character == 0x2029;
}

}  // namespace engine
