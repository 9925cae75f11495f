#pragma once
#include "engine/data/assets.h"

namespace engine {

// A pack of files beside those that came with the game. They belong to the content for as long as somebody
// holds the bundle: its "art/stickers/wave.svg" is the drawing "stickers/wave". What was loaded out of it
// stays with those who use it. Letter case does not matter in its paths, and the game's own files come first.
//
//   Task<Asset<Bundle>> loading = The<Assets<Bundle>>().Load(path);   // a ZIP archive or a folder
//
class Bundle {
 public:
  using Files = std::map<std::string, std::string>;  // bytes by path, in lower case

  // The files at a path. Throws when there is no bundle, or a broken one. Any thread may do this.
  static Files Read(const std::string& path);

  explicit Bundle(Files files) : files(std::make_shared<Files>(std::move(files))) {}
  ~Bundle();
  const Files& GetFiles() const { return *files; }

 private:
  friend void DeclareBundles();
  std::shared_ptr<const Files> files;
};

// Where a downloaded bundle lies, or will lie: one file for each name and version.
std::string DownloadedBundle(std::string_view name, uint32_t version);
void DeleteDownloadedBundles(std::string_view name, std::optional<uint32_t> except = {});

// Lets everybody load bundles. Called once at start.
void DeclareBundles();

}  // namespace engine
