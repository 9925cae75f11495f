#pragma once
#include "engine/core/context.h"

namespace engine {

// Where the player is at home, as the device says it: "en_US", or "" when it says nothing. Tests assign
// another.
struct Locale {
  Locale();
  explicit Locale(std::string_view name);  // "de_AT.UTF-8@euro" reads as de_AT

  std::string Language() const { return name.substr(0, name.find('_')); }
  std::string Country() const;  // "US", or ""

  std::string name;
};

// What the device says about itself. Tests set what they need.
struct Device {
  Device();

  std::string id;  // made up at the first start, and kept with the player's data
  std::string model;
  std::string system;         // "Debian GNU/Linux 12 (bookworm)"
  std::string systemVersion;  // "12"
  int32_t memoryMegabytes = 0;
  int32_t processors = 0;
  std::string graphics = "Software";  // the window knows better
  std::string graphicsVersion = "1";
  std::string advertisingId;
  bool isOnline = true;    // the local servers always are within reach
  std::string launchLink;  // the link that the game was started with, if it was
};

// For the player's data. Asked to say why nothing can be written.
bool HasDiskRoom();

// What the game says about itself, from config/application.json.
struct Application {
  Application();

  std::string name;
  std::string identifier;
  std::string version;
  int32_t build = 0;
};

}  // namespace engine
