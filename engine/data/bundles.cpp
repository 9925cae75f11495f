/*
 * Reads packs of files and adds them to the content until the last holder lets go. A folder or an
 * archive becomes the same map of lower-case paths to bytes; reading happens on a worker, adding
 * afterwards on the main thread. Downloaded archives are named by encoded name and version, which
 * lets old versions be found and deleted by name alone.
 */
#include "engine/data/bundles.h"

#include <filesystem>

#include "engine/core/text.h"
#include "engine/core/url.h"
#include "engine/data/content.h"
#include "engine/data/files.h"
#include "engine/data/zip.h"

namespace engine {

namespace fs = std::filesystem;

namespace {

Bundle::Files ReadArchive(const std::string& bytes) {
  Bundle::Files files;
  // Of two items whose names differ only in letter case, the later one stays.
  for (ZipItem& item : ReadZip(bytes)) files[ToLower(item.name)] = std::move(item.bytes);
  return files;
}

Bundle::Files ReadFolder(const std::string& path) {
  Bundle::Files files;
  for (const auto& entry : fs::recursive_directory_iterator(path)) {
    if (!entry.is_regular_file()) continue;
    // The path is taken relative to the folder and with forward slashes, whatever the platform
    // uses.
    files[ToLower(entry.path().lexically_relative(path).generic_string())] =
        ReadFile(entry.path().string()).value_or("");
  }
  return files;
}

// Encoding keeps the name a single part of a path: "a/b" becomes "a%2Fb.".
std::string StemOf(std::string_view name) { return PercentEncode(name) + "."; }

}  // namespace

Bundle::Files Bundle::Read(const std::string& path) {
  try {
    if (fs::is_directory(path)) return ReadFolder(path);
    if (const auto bytes = ReadFile(path)) return ReadArchive(*bytes);
  } catch (const std::exception& error) {
    throw std::runtime_error("The bundle \"" + path + "\" cannot be used: " + error.what());
  }
  throw std::runtime_error("There is no bundle \"" + path + "\"");
}

Bundle::~Bundle() {
  // The content is looked up without insisting on it, as a bundle may outlive it.
  if (Content* content = FindThe<Content>()) content->Remove(files);
}

std::string DownloadedBundle(std::string_view name, uint32_t version) {
  const std::string folder = The<DataFolder>().Path("bundles");
  std::error_code error;
  fs::create_directories(folder, error);  // whoever writes the file hears why that failed
  return folder + "/" + StemOf(name) + std::to_string(version) + ".zip";
}

void DeleteDownloadedBundles(std::string_view name, std::optional<uint32_t> except) {
  const std::string folder = The<DataFolder>().Path("bundles"), stem = StemOf(name);
  const std::string kept = except ? std::to_string(*except) : "";
  for (const std::string& file : ListFiles(folder)) {
    if (!file.starts_with(stem)) continue;
    // For the stem "cats.", "cats.12.zip" gives "12".
    const std::string version = file.substr(stem.size(), file.find('.', stem.size()) - stem.size());
    // Putting the name together again spares other bundles: "cats.big.3.zip" also starts with
    // "cats.", but gives "big" and so "cats.big.zip", which differs.
    const bool isOfThisName = file == stem + version + ".zip";
    if (isOfThisName && version != kept) DeleteFile(folder + "/" + file);
  }
}

void DeclareBundles() {
  // The false sends reading to a worker; the content is touched only in the last function, which
  // runs on the main thread.
  The<Assets<Bundle>>().SetSource(
      {[](const std::string& path) { return fs::exists(path); },
       [](const std::string& path) { return std::make_shared<Bundle>(Bundle::Read(path)); }, false,
       [](Bundle& bundle) { The<Content>().Add(bundle.files); }});
}

}  // namespace engine
