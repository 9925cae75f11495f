/*
 * Mirrors the content tree into a temporary folder, with real directories and a link for each
 * file, so a test can move or replace single entries while the originals stay untouched.
 */
#pragma once
#include <filesystem>

#include "engine/data/content.h"
#include "engine/data/files.h"

namespace app {

// The game's content, of which single files can be changed, spoilt and mended.
struct ChangedContent {
  ChangedContent() {
    const std::filesystem::path original = std::filesystem::absolute(engine::Content().Root());
    // The iterator reaches a directory before its entries, so the parent of each link already
    // exists.
    for (const auto& entry : std::filesystem::recursive_directory_iterator(original)) {
      const auto copy =
          std::filesystem::path(folder.Path()) / std::filesystem::relative(entry.path(), original);
      if (entry.is_directory()) {
        std::filesystem::create_directory(copy);
      } else {
        std::filesystem::create_symlink(entry.path(), copy);
      }
    }
  }
  void Spoil(const std::string& file) {
    std::filesystem::rename(folder.Path(file), folder.Path(file) + ".away");
  }
  void Replace(const std::string& file, const std::string& text) {
    // The link goes aside first, so that the new text does not stand for the original, and Mend
    // can rename the link back over it.
    Spoil(file);
    engine::WriteFileSafely(folder.Path(file), text);
  }
  void Mend(const std::string& file) {
    std::filesystem::rename(folder.Path(file) + ".away", folder.Path(file));
  }
  engine::Json Read(const std::string& file) const {
    return engine::Json::ParseContent(engine::ReadFile(folder.Path(file)).value());
  }
  engine::TemporaryFolder folder;
};

}  // namespace app
