#pragma once
#include "engine/data/translations.h"

namespace Tovaru::Localization {

// The sheets of content/texts that the game reads, in their order: content/config/localization_sources.json.
struct LocalizationSourcesConfig {
  std::vector<std::string> Sources;

  static void Fields(auto& self, auto& field) { field("sources", self.Sources, {.required = true}); }
};

namespace LocalizationSourceInstaller {
inline void Install(const LocalizationSourcesConfig& config) {
  engine::The<engine::Translations>().Load(config.Sources);
}
}  // namespace LocalizationSourceInstaller

}  // namespace Tovaru::Localization
