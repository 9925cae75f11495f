/*
 * Keeps configurations in two maps: those of the content by their type, filled by Load and Add,
 * and remote ones by file name, filled by FindFile on the first request.
 */
#include "foundation/base/configs_provider.h"

#include "engine/core/log.h"
#include "engine/data/content.h"

using engine::Json;
using engine::The;

namespace Tovaru::Providers::Configs {

namespace {

std::string NameOf(std::type_index type) {
  for (const auto& entry : The<engine::TypeTable<BaseConfig>>().All()) {
    if (entry.type == type) return entry.name;
  }
  return "of a type that nobody has declared";
}

std::optional<Json> Parse(const std::string& text, const std::string& fileName) {
  // Empty text means that there is no such file, so no parse error is logged.
  if (text.empty()) return {};
  try {
    return Json::Parse(text);
  } catch (const engine::JsonError& error) {
    engine::LogError(fileName + ": " + error.what());
    return {};
  }
}

}  // namespace

void ConfigsProvider::Load(const std::vector<std::string>& paths) {
  engine::Content& content = The<engine::Content>();
  for (const std::string& path : paths) {
    auto config = content.ReadRecord<std::shared_ptr<const BaseConfig>>(path);
    if (!config) throw std::runtime_error(path + " is no configuration");
    Add(std::move(config));
  }
}

void ConfigsProvider::Add(std::shared_ptr<const BaseConfig> config) {
  // This is the type of the object itself, not of the pointer, so a derived configuration is not
  // found under its base. It is read before config is moved away.
  const std::type_index type = typeid(*config);
  if (!configs.emplace(type, std::move(config)).second) {
    throw std::runtime_error("There are two configurations " + NameOf(type));
  }
}

const BaseConfig* ConfigsProvider::Find(std::type_index type) const {
  if (auto at = configs.find(type); at != configs.end()) return at->second.get();
  engine::LogWarning("Config " + NameOf(type) + " not find!");
  return nullptr;
}

const void* ConfigsProvider::FindFile(const std::string& fileName, std::type_index type, Reader read) {
  auto at = remoteConfigs.find(fileName);
  if (at == remoteConfigs.end()) {
    const auto json = Parse(remoteFiles(fileName), fileName);
    // A failure is stored as well, with an empty record: the file is not fetched again, but each
    // request repeats the warning below.
    at = remoteConfigs.emplace(fileName, RemoteConfig{type, json ? read(*json) : nullptr}).first;
  }
  const RemoteConfig& config = at->second;
  if (!config.record) engine::LogWarning("Конгфиг " + fileName + " не найден в списке PELX файлов!");
  // The caller casts the untyped pointer to the type it asked for, so a record of another type
  // must not get out.
  return config.type == type ? config.record.get() : nullptr;
}

}  // namespace Tovaru::Providers::Configs
