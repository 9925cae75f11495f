/*
 * Finds the content folder and reads files from it, falling back on the maps of files that others
 * have added. Reading JSON also numbers each path, so that a fault, which carries only that number
 * and a line, can later be turned into text for the log. The list of added files is guarded by a
 * lock.
 */
#include "engine/data/content.h"

#include <filesystem>

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/data/files.h"

namespace engine {

namespace fs = std::filesystem;

namespace {

std::string FindRoot() {
  std::error_code error;
  // On failure this is an empty path, for which the inner loop does not run, and the search goes
  // on from the current folder.
  const fs::path program = fs::read_symlink("/proc/self/exe", error).parent_path();
  for (const fs::path& start : {program, fs::current_path(error)}) {
    for (fs::path at = start; !at.empty(); at = at.parent_path()) {
      if (fs::is_directory(at / "content" / "config", error)) return (at / "content").string();
      // The root is its own parent, so without this the climb would not end.
      if (at == at.root_path()) break;
    }
  }
  return "content";
}

}  // namespace

Content::Content() : root(FindRoot()) {}

bool Content::Has(const std::string& path) const {
  std::error_code error;
  return fs::is_regular_file(fs::path(root) / path, error) || FindAdded(ToLower(path));
}

std::string Content::Read(const std::string& path) const {
  if (auto bytes = ReadFile((fs::path(root) / path).string())) return std::move(*bytes);
  const std::string lower = ToLower(path);
  // The shared pointer keeps the map alive while the text is copied, even if another thread
  // removes it meanwhile.
  if (const Files files = FindAdded(lower)) return files->at(lower);
  throw std::runtime_error("The content has no file \"" + path + "\"");
}

void Content::Add(Files files) {
  std::lock_guard lock(turn);
  added.push_back(std::move(files));
}

// Compares pointers, not contents: an equal map held by another pointer stays.
void Content::Remove(const Files& files) {
  std::lock_guard lock(turn);
  std::erase(added, files);
}

// Expects lower case, and the map that was added first wins.
Content::Files Content::FindAdded(const std::string& path) const {
  std::lock_guard lock(turn);
  const auto at =
      std::find_if(added.begin(), added.end(), [&](const Files& each) { return each->contains(path); });
  return at == added.end() ? nullptr : *at;
}

Json Content::ReadJson(const std::string& path) {
  auto at = std::find(sources.begin(), sources.end(), path);
  // Taken before push_back, which may invalidate the iterator. For a new path it equals the old
  // size, which is just the place the path then gets.
  const auto source = uint16_t(at - sources.begin());
  if (at == sources.end()) sources.push_back(path);
  try {
    return Json::ParseContent(Read(path), source);
  } catch (const JsonError& error) {
    throw JsonError(path + ": " + error.what(), error.line);
  }
}

std::vector<std::string> Content::List(const std::string& folder, std::string_view ending) const {
  std::vector<std::string> found;
  std::error_code error;
  for (const auto& entry : fs::recursive_directory_iterator(fs::path(root) / folder, error)) {
    std::string path = entry.path().lexically_relative(root).generic_string();
    if (entry.is_regular_file() && path.ends_with(ending)) found.push_back(std::move(path));
  }
  // The file system gives entries in no fixed order.
  std::sort(found.begin(), found.end());
  return found;
}

std::string Content::Where(const Fault& fault) const {
  const std::string& source = sources.at(fault.source);
  if (source.empty()) return fault.message;
  return source + ":" + std::to_string(fault.line) + ": " + fault.message;
}

void Content::Report(const Reading& reading) const {
  for (const Fault& fault : reading.faults) LogError(Where(fault));
}

}  // namespace engine
