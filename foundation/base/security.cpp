/*
 * Makes MD5 digests, file tags and the random keys that go into them. GetFileTag only reads the
 * file and leaves the rest to GetTag, so equal bytes give equal tags.
 */
#include "foundation/base/security.h"

#include <random>

#include "engine/core/text.h"
#include "engine/data/digest.h"
#include "engine/data/files.h"

namespace Tovaru::Utils {

std::string Security::GetMD5Hash(std::string_view text, MD5Format format) {
  std::string digest = engine::Md5Hex(text);
  return format == MD5Format::Lower ? digest : engine::ToUpper(digest);
}

std::string Security::GetTag(std::string_view randKey, std::string_view secret, std::string_view bytes) {
  const std::string key(randKey);
  // Key, secret and inner digest are joined in this order without separators; another order or
  // letter case gives another tag.
  return key + "-" + engine::Md5Hex(key + std::string(secret) + engine::Md5Hex(bytes));
}

std::string Security::GetFileTag(std::string_view randKey, std::string_view secret, const std::string& path) {
  const auto bytes = engine::ReadFile(path);
  if (!bytes) throw std::runtime_error("There is no file " + path + " to make a tag of");
  return GetTag(randKey, secret, *bytes);
}

std::string Security::GetRandKey() {
  // Not the game's own source of chance: a battle must not depend on how often servers are asked.
  std::random_device device;
  // Each char keeps eight bits of a draw, and three bytes make six digits.
  return engine::ToHex(std::string{char(device()), char(device()), char(device())});
}

}  // namespace Tovaru::Utils
