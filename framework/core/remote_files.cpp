/*
 * Picks the copy of a parameter file that the game will use. CopiesOfRemoteFile lists the newest
 * copy before the included one, ReadBestCopy takes the first that parses and passes the caller's
 * check, and ReadRemoteJson logs what was refused. A fault in a copy from afar leads on to the
 * next copy, while one in the included file is thrown.
 */
#include "framework/core/remote_files.h"

#include <filesystem>

#include "engine/data/content.h"
#include "foundation/base/logger.h"

using engine::Json;

namespace Tovaru::GameCore {

namespace {

// Folders and extension of the name are dropped: "core_defaults.json" gives
// "config/remote/core_defaults.json".
std::string IncludedPath(const std::string& name, const std::string& folder, const char* ending) {
  return folder + "/" + std::filesystem::path(name).stem().string() + ending;
}

[[noreturn]] void Refuse(uint32_t line, const std::string& why) {
  throw engine::JsonError("Line " + std::to_string(line) + ": " + why, line);
}

Json Parse(const RemoteCopy& copy) {
  if (copy.ownPath.empty()) return Json::Parse(copy.text);
  Json json = Json::ParseContent(copy.text);
  try {
    // Parsed a second time just to test it: what ParseContent accepted and this refuses is what
    // the message names. The result is thrown away.
    Json::Parse(copy.text);
  } catch (const engine::JsonError& error) {
    Refuse(error.line, "a file that servers send has no comments, and no comma after its last entries");
  }
  return json;
}

}  // namespace

std::string IncludedFile(const std::string& name, const std::string& folder, const char* ending) {
  const engine::Content& content = The<engine::Content>();
  const std::string path = IncludedPath(name, folder, ending);
  return content.Has(path) ? content.Read(path) : "";
}

std::vector<RemoteCopy> CopiesOfRemoteFile(const IFeatureStorage& storage, const std::string& name) {
  const auto* files = storage.GetFeature<IRemoteFiles>();
  const std::string path = IncludedPath(name, "config/remote", ".json");
  const std::string newest = files ? files->TextByName(name) : "";
  const std::string own = files ? files->IncludedText(name) : IncludedFile(name);
  std::vector<RemoteCopy> copies;
  // Equal texts are listed once, as the included copy, so its faults are thrown and not passed
  // over.
  if (!newest.empty() && newest != own) copies.push_back({newest});
  // An included file that exists but is empty is listed too, and so is not mistaken for a missing
  // one.
  if (!own.empty() || The<engine::Content>().Has(path)) copies.push_back({own, path});
  return copies;
}

BestCopy ReadBestCopy(const std::vector<RemoteCopy>& copies, const ReadCopy& read) {
  BestCopy best;
  for (const RemoteCopy& copy : copies) {
    try {
      Json json = Parse(copy);
      if (!json.IsObject()) Refuse(json.Line(), "it is no JSON object");
      engine::Reading reading(!copy.ownPath.empty());
      if (read) read(json, reading);
      // Checked after the callback has run, so the callback may already have filled its record
      // from a copy that is then refused.
      if (!reading.faults.empty()) Refuse(reading.faults[0].line, reading.faults[0].message);
      best.json = std::move(json);
      return best;
    } catch (const engine::JsonError& error) {
      if (!copy.ownPath.empty()) throw std::runtime_error(copy.ownPath + ": " + error.what());
      // Keeps the first refusal, and it stays set when a later copy is returned.
      if (best.refused.empty()) best.refused = error.what();
    }
  }
  return best;
}

Json ReadRemoteJson(const IFeatureStorage& storage, const std::string& name, const ReadCopy& read) {
  BestCopy best = ReadBestCopy(CopiesOfRemoteFile(storage, name), read);
  if (!best.refused.empty()) Logger::Error(name, "A copy is passed over: " + best.refused);
  // Anything but an object was refused earlier, so failing this test means that no copy was
  // usable.
  if (best.json.IsObject()) return std::move(best.json);
  Logger::Warning(name, "There is no such file");
  return Json::Object();
}

}  // namespace Tovaru::GameCore
