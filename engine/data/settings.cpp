/*
 * Loads the settings from the content and lays the file named by GAME_SETTINGS, if there is one,
 * over them.
 */
#include "engine/data/settings.h"

#include <cstdlib>

#include "engine/core/context.h"
#include "engine/data/content.h"
#include "engine/data/files.h"

namespace engine {

Settings::Settings() : values(The<Content>().ReadJson("config/settings.json")) {
  const char* file = std::getenv("GAME_SETTINGS");
  if (!file) return;
  const std::optional<std::string> text = ReadFile(file);
  if (!text) throw std::runtime_error("GAME_SETTINGS names " + std::string(file) + ", which cannot be read");
  // Members are replaced whole, not merged: an object in this file displaces all of the object of
  // the same name.
  for (const Json::Member& member : Json::ParseContent(*text).AsObject())
    values.Set(member.name, member.value);
}

const std::string& Settings::Text(std::string_view name) const {
  const Json& value = values[name];
  if (!value.IsText()) throw std::runtime_error("Set \"" + std::string(name) + "\" in config/settings.json");
  return value.Text();
}

}  // namespace engine
