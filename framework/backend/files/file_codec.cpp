/*
 * Stores bytes as Base64 behind a tag, reads back only what fits its tag, and unpacks zip archives
 * into a folder. The tag is the MD5 hash of the Base64 text with the salt appended, so files can
 * be read only with the salt they were written with.
 */
#include "framework/backend/files/file_codec.h"

#include "engine/data/digest.h"
#include "engine/data/files.h"
#include "engine/data/zip.h"
#include "foundation/base/security.h"

namespace Tovaru::PELX {

namespace {

constexpr size_t kTagLength = 32;

}  // namespace

std::string FileCodec::TagOf(std::string_view base64) const {
  return Utils::Security::GetMD5Hash(std::string(base64) + salt);
}

std::string FileCodec::Encode(std::string_view bytes) const {
  const std::string base64 = engine::ToBase64(bytes);
  return TagOf(base64) + base64;
}

std::optional<std::string> FileCodec::DecodeFile(std::string_view encoded) const {
  // On a shorter text substr would throw. One of exactly 32 characters goes on with empty Base64.
  if (encoded.size() < kTagLength) return {};
  const std::string_view base64 = encoded.substr(kTagLength);
  return encoded.starts_with(TagOf(base64)) ? engine::FromBase64(base64) : std::nullopt;
}

std::optional<std::string> FileCodec::DecodeFileByPath(const std::string& path) const {
  const std::optional<std::string> encoded = engine::ReadFile(path);
  return encoded ? DecodeFile(*encoded) : std::nullopt;
}

void FileCodec::EncryptFile(const std::string& path, const std::string& newPath) const {
  // Looks at the file name only: "a.png.meta" is skipped, "x.meta/a.png" is not. Without a slash,
  // rfind gives npos, and adding 1 makes the search start at 0.
  if (path.find(".meta", path.rfind('/') + 1) != path.npos) return;
  const std::optional<std::string> bytes = engine::ReadFile(path);
  if (!bytes) throw std::runtime_error("There is no file " + path + " to encode");
  // Without a new path the file itself is replaced, so a second run would encode it twice.
  engine::WriteFileSafely(newPath.empty() ? path : newPath, Encode(*bytes),
                          {.temporary = path + "_crypt", .flush = false});
}

void FileCodec::EncryptFiles(const std::string& folder, const std::vector<std::string>& extensions) const {
  for (const std::string& name : engine::ListFiles(folder)) {
    // The extension may stand anywhere in the name: ".json" also takes "a.json.bak".
    auto isInName = [&](const std::string& extension) { return name.find(extension) != name.npos; };
    if (std::any_of(extensions.begin(), extensions.end(), isInName)) EncryptFile(folder + "/" + name);
  }
}

// It does not wait for the disk: what a power cut tears fails the check of the next start, and comes again.
void UnzipArchive(std::string_view archive, const std::string& destination, const std::string& password) {
  for (const engine::ZipItem& item : engine::ReadZip(archive, password)) {
    const std::optional<std::string> path = engine::PathInside(destination, item.name);
    // An entry such as "../x" stops the unpacking, but entries written before it stay in the
    // folder.
    if (!path) throw std::runtime_error("The entry " + item.name + " leads out of its folder");
    engine::WriteFileSafely(*path, item.bytes, {.flush = false});
  }
}

}  // namespace Tovaru::PELX
