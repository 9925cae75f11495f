/*
 * Compiles a regular expression once and hands out what a group of it matched. The compiled code
 * is shared between copies of a Pattern and freed with the last.
 */
#include "engine/data/pattern.h"

// The PCRE2 header needs this before it is included, to know which code unit width the plain names
// stand for.
#define PCRE2_CODE_UNIT_WIDTH 8
#include <pcre2.h>

#include "engine/core/log.h"

namespace engine {

Pattern::Pattern(const std::string& expression) {
  int error = 0;
  PCRE2_SIZE place = 0;
  pcre2_code* made = pcre2_compile(PCRE2_SPTR(expression.c_str()), expression.size(),
                                   PCRE2_UTF | PCRE2_MATCH_INVALID_UTF, &error, &place, nullptr);
  if (made) {
    code.reset(made, pcre2_code_free);
  } else {
    LogError("The pattern " + expression + " is wrong at its character " + std::to_string(place));
  }
}

std::optional<std::string> Pattern::Find(std::string_view text, const std::string& group) const {
  const auto* pattern = static_cast<const pcre2_code*>(code.get());
  if (!pattern) return std::nullopt;
  const std::unique_ptr<pcre2_match_data, void (*)(pcre2_match_data*)> match(
      pcre2_match_data_create_from_pattern(pattern, nullptr), pcre2_match_data_free);
  const int taken = pcre2_match(pattern, PCRE2_SPTR(text.empty() ? "" : text.data()), text.size(), 0, 0,
                                match.get(), nullptr);
  const int index = group.empty() ? 0 : pcre2_substring_number_from_name(pattern, PCRE2_SPTR(group.c_str()));
  // An unknown group gives a negative index. A failed match gives a negative `taken`, so even
  // index 0 is refused.
  if (index < 0 || index >= taken) return std::nullopt;
  const PCRE2_SIZE* span = pcre2_get_ovector_pointer(match.get()) + 2 * index;
  // A group that took no part, such as the second in (?<a>x)|(?<b>y) on "x", has no span.
  if (span[0] == PCRE2_UNSET || span[1] < span[0]) return std::nullopt;
  return std::string(text.substr(span[0], span[1] - span[0]));
}

}  // namespace engine
