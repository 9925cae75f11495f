/*
 * Changes letter case, wraps lines and reads numbers, measuring by characters rather than bytes
 * where the two differ.
 */
#include "foundation/base/text_utils.h"

#include "engine/core/numbers.h"
#include "engine/core/text.h"

namespace Tovaru::Utils {

std::string ToUpperFirst(std::string_view text) {
  const std::string lower = engine::ToLower(text);
  // The first character may take several bytes, so its size is measured, on the lowered text that
  // is then cut.
  const size_t first = lower.empty() ? 0 : (*engine::Characters(lower).begin()).bytes.size();
  return engine::ToUpper(lower.substr(0, first)) + lower.substr(first);
}

std::string Wrap(std::string_view text, size_t length) {
  std::string wrapped;
  size_t position = 0, line = 0;  // position counts as if every line were filled up
  for (const std::string& word : engine::Split(text, " ")) {
    if (word.empty()) continue;
    const size_t size = engine::Utf16Length(word) + 1, column = position % length;
    // size includes a blank. With length 7, "aa bb cc" reaches 3, then 6; "cc" would reach 9, so
    // it moves on to position 7 and a new line. A longer word stays whole.
    if (column + size >= length) position += length - column;
    position += size;
    if (!wrapped.empty()) wrapped += position / length == line ? ' ' : '\n';
    line = position / length;
    wrapped += word;
  }
  return wrapped;
}

int32_t IntParse(std::string_view text) { return engine::ParseNumber<int32_t>(text).value_or(0); }

float FloatParse(std::string_view text) {
  return engine::ParseNumber<float>(engine::Replace(text, ",", ".")).value_or(0);
}

}  // namespace Tovaru::Utils
