#include "framework/core/remote_files.h"

#include "engine/data/content.h"
#include "foundation/base/logger.h"

using engine::Json;

namespace Tovaru::GameCore {

namespace {

std::string Included(const std::string& name) {
  const engine::Content& content = engine::The<engine::Content>();
  const std::string path = "config/remote/" + name;
  return content.Has(path) ? content.Read(path) : "";
}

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

std::string IRemoteFiles::IncludedText(const std::string& name) const { return Included(name); }

Json ReadRemoteJson(const IFeatureStorage& storage, const std::string& name, bool mayBeEmpty) {
  const auto* files = storage.GetFeature<IRemoteFiles>();
  const std::optional<Json> newest = files ? TryRead(files->TextByName(name), name) : std::nullopt;
  if (newest && (mayBeEmpty || newest->Size() > 0)) return *newest;
  return TryRead(files ? files->IncludedText(name) : Included(name), name).value_or(Json::Object());
}

}  // namespace Tovaru::GameCore
