/*
 * Gathers the JSON files of one folder into records by file name, and tells from them which
 * features are switched on.
 */
#include "framework/core/feature_config.h"

namespace Tovaru::GameCore {

GCConfig GCConfig::FromContent(const std::string& folder) {
  engine::Content& content = engine::The<engine::Content>();
  GCConfig config;
  for (const std::string& path : content.List(folder, ".json")) {
    const size_t from = path.rfind('/') + 1;
    // Stays an empty object when reading throws a JsonError, so the feature still counts as
    // configured and, lacking "enabled", as switched on.
    engine::Json record = engine::Json::Object();
    try {
      record = content.ReadJson(path);
    } catch (const engine::JsonError&) {
      engine::LogCaught("A feature starts with its defaults");
    }
    // Five is the length of ".json": "config/features/save.json" gives "save".
    config.Set(path.substr(from, path.size() - from - 5), std::move(record));
  }
  if (config.records.empty()) {
    throw NoGameCoreConfigException("There are no features to build: content/" + folder +
                                    " has no configurations");
  }
  if (content.Has("config/screen.json")) {
    config.ApplicationSettings = content.ReadRecord<GameCore::ApplicationSettings>("config/screen.json");
  }
  return config;
}

bool GCConfig::IsEnabled(const std::string& name) const {
  auto at = records.find(name);
  return at != records.end() && at->second["enabled"].AsBool(true);
}

}  // namespace Tovaru::GameCore
