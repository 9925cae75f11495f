/*
 * Turns text into its percent-encoded form and back, byte by byte, so UTF-8 needs no treatment of
 * its own. Forms rest on the encoder: it also escapes & and = inside names and values, which keeps
 * the separators unambiguous.
 */
#include "engine/core/url.h"

#include <charconv>

namespace engine {

std::string PercentEncode(std::string_view text) {
  static constexpr char kDigits[] = "0123456789ABCDEF";
  static constexpr std::string_view kPlain = "-_.~";
  std::string result;
  result.reserve(text.size());
  for (const char c : text) {
    const bool letterOrDigit = (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
    if (letterOrDigit || kPlain.find(c) != kPlain.npos) {
      result += c;
    } else {
      // Without the unsigned cast, a byte like 0xE9 could give a negative index; it becomes %E9.
      result += {'%', kDigits[uint8_t(c) >> 4], kDigits[uint8_t(c) & 15]};
    }
  }
  return result;
}

std::string PercentDecode(std::string_view text, bool plusIsBlank) {
  std::string result;
  result.reserve(text.size());
  for (size_t i = 0; i < text.size(); ++i) {
    uint8_t byte = 0;
    // Both digits must be there and be read: "%4G" stops after one and stays as it stands.
    if (text[i] == '%' && i + 2 < text.size() &&
        std::from_chars(&text[i + 1], &text[i + 1] + 2, byte, 16).ptr == &text[i + 1] + 2) {
      result += char(byte);
      i += 2;
    } else {
      result += text[i] == '+' && plusIsBlank ? ' ' : text[i];
    }
  }
  return result;
}

std::string EncodeForm(const std::vector<std::pair<std::string, std::string>>& fields) {
  std::string result;
  for (auto& [name, value] : fields) {
    if (!result.empty()) result += '&';
    result += PercentEncode(name) + '=' + PercentEncode(value);
  }
  return result;
}

}  // namespace engine
