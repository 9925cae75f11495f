#include "framework/core/remote_files.h"

#include <filesystem>

#include "engine/data/content.h"
#include "foundation/base/logger.h"

using engine::Json;

namespace Tovaru::GameCore {

namespace {

std::optional<Json> TryRead(const std::string& text, const std::string& name) {
  if (text.empty()) return {};
  try {
    if (Json json = Json::Parse(text); json.IsObject()) return json;
    Logger::Error(name, "is no JSON object");
  } catch (const engine::JsonError& error) {
    Logger::Error(name, error.what());
  }
  return {};
}

}  // namespace

std::string IncludedFile(const std::string& name, const std::string& folder, const char* ending) {
  const engine::Content& content = The<engine::Content>();
  const std::string path = folder + "/" + std::filesystem::path(name).stem().string() + ending;
  return content.Has(path) ? content.Read(path) : "";
}

std::vector<std::string> CopiesOfRemoteFile(const IFeatureStorage& storage, const std::string& name) {
  const auto* files = storage.GetFeature<IRemoteFiles>();
  if (!files) return {IncludedFile(name)};
  std::vector<std::string> copies{files->TextByName(name), files->IncludedText(name)};
  if (copies.front().empty() || copies.front() == copies.back()) copies.erase(copies.begin());
  return copies;
}

Json ReadRemoteJson(const IFeatureStorage& storage, const std::string& name, const FindFault& findFault) {
  for (const std::string& text : CopiesOfRemoteFile(storage, name)) {
    const std::optional<Json> json = TryRead(text, name);
    if (!json) continue;
    const std::string fault = findFault ? findFault(*json) : "";
    if (fault.empty()) return *json;
    Logger::Error(name, "A copy is passed over: " + fault);
  }
  return Json::Object();
}

}  // namespace Tovaru::GameCore
