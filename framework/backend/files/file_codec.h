#pragma once

namespace Tovaru::PELX {

// The form in which remote files lie on the device: a salted tag, then their bytes in Base64. It hides
// nothing, but a file that somebody has edited reads as none.
class FileCodec {
 public:
  explicit FileCodec(std::string salt) : salt(std::move(salt)) {}

  std::string Encode(std::string_view bytes) const;
  std::optional<std::string> DecodeFile(std::string_view encoded) const;
  std::optional<std::string> DecodeFileByPath(const std::string& path) const;

  // These throw when a file cannot be read or written.
  void EncryptFile(const std::string& path, const std::string& newPath = {}) const;
  // Those directly in the folder whose names hold one of these texts.
  void EncryptFiles(const std::string& folder, const std::vector<std::string>& extensions) const;

 private:
  std::string TagOf(std::string_view base64) const;
  std::string salt;
};

// Throws for a broken archive, a wrong password, and an entry that would lie outside the folder.
void UnzipArchive(std::string_view archive, const std::string& destination, const std::string& password = {});

}  // namespace Tovaru::PELX
