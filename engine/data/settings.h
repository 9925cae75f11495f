#pragma once
#include "engine/data/json.h"

namespace engine {

// Addresses, keys and secrets of this installation. Those in config/settings.json serve for playing and
// testing with the local servers. For real ones the environment variable GAME_SETTINGS names a file, whose
// members come first.
class Settings {
 public:
  Settings();
  const std::string& Text(std::string_view name) const;  // throws when nobody has set it
  void Set(std::string_view name, std::string value) { values.Set(name, std::move(value)); }

 private:
  Json values;
};

}  // namespace engine
