#pragma once
#include "engine/data/content.h"
#include "engine/platform/screen.h"

namespace Tovaru::GameCore {

struct NoGameCoreConfigException : std::runtime_error {
  using std::runtime_error::runtime_error;
};

struct ScreenSettings {
  engine::Orientation TargetOrientation = engine::Orientation::Portrait;

  static void Fields(auto& self, auto& field) { field("targetOrientation", self.TargetOrientation); }
};

struct ApplicationSettings {
  ScreenSettings Screen;

  static void Fields(auto& self, auto& field) { field("screen", self.Screen); }
};

// The configuration of every feature, a file each: content/config/features/save.json. Its member "enabled"
// can switch the feature off. Tests put records in instead:
//
//   GCConfig config;
//   config.Set("save", Json::Object({{"type", "base64"}}));
class GCConfig {
 public:
  static GCConfig FromContent(const std::string& folder = "config/features");  // throws when there is none

  Tovaru::GameCore::ApplicationSettings ApplicationSettings;

  void Set(const std::string& name, engine::Json record) { records[name] = std::move(record); }
  bool IsConfigured(const std::string& name) const { return records.contains(name); }
  bool IsEnabled(const std::string& name) const;

  // With the defaults when there is no such record. What is wrong in it is logged, the rest is used.
  template <class T>
  T Read(const std::string& name) const {
    T config{};
    auto at = records.find(name);
    if (at == records.end()) return config;
    engine::Reading reading(true);
    engine::ReadInto(at->second, config, reading);
    engine::The<engine::Content>().Report(reading);
    return config;
  }

 private:
  std::map<std::string, engine::Json> records;
};

}  // namespace Tovaru::GameCore
