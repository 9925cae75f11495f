#include "foundation/base/guid.h"

#include <random>

namespace Tovaru::GuidUtils {

std::string Generate() {
  // Not the game's own source of chance: a repeated run must not repeat its identifiers.
  std::random_device device;
  std::string text;
  while (text.size() < 32) {
    constexpr char kDigits[] = "0123456789abcdef";
    for (uint32_t bits = device(), i = 0; i < 8; ++i, bits >>= 4) text += kDigits[bits & 15];
  }
  text[12] = '4';  // says that it was drawn by chance
  text[16] = "89ab"[(text[16] - '0') & 3];
  return text;
}

std::string GenerateWithHyphens() {
  std::string text = Generate();
  for (size_t at : {8, 13, 18, 23}) text.insert(at, "-");
  return text;
}

}  // namespace Tovaru::GuidUtils
