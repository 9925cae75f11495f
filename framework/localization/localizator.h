#pragma once
#include "engine/core/event.h"
#include "engine/core/format.h"
#include "engine/core/task.h"
#include "engine/data/fields.h"

namespace Tovaru::GameCore::Features::Localization {

// What is done to the letters of a text; unknown values change nothing.
enum class Modificator : int32_t { DontModify, ToUpper, ToLower, ToUpperFirst, ToTitle };
std::string Modify(std::string text, Modificator modificator);

// How often newer texts are looked for, and where players are asked for their language.
struct LocalizationFeatureDefaultsConfig {
  bool EnableLanguageButtonInSettings = false;
  bool UpdateLocalizationOnStartup = false;
  bool ForceUpdateLocalization = false;
  int32_t LocalizationUpdateFrequency = 2;  // daily
  std::vector<std::string> OnStartSelectionRegions;

  static void Fields(auto& self, auto& field) {
    field("enable_language_button_in_settings", self.EnableLanguageButtonInSettings);
    field("update_on_startup", self.UpdateLocalizationOnStartup);
    field("force_update", self.ForceUpdateLocalization);
    field("update_frequency", self.LocalizationUpdateFrequency);
    field("regions_where_show_change_localization_on_start", self.OnStartSelectionRegions);
  }
};

// Where the texts come from.
class Localizator {
 public:
  using Values = std::span<const engine::FormatValue>;
  virtual ~Localizator() = default;

  virtual const engine::Event<>& OnTextsChanged() const = 0;  // another language, or newer texts
  virtual std::string CurrentLanguageCode() const = 0;
  virtual void SetCurrentLanguageCode(const std::string& code) = 0;
  // The device's language, or else the first one there is.
  virtual std::string AvailableSystemLanguage() const = 0;
  // Value 0 fills {0} and so on. Without a language: in the current one.
  virtual std::string Get(std::string_view key, Values values, Modificator modificator,
                          std::string_view language) const = 0;
  virtual std::string GetApplicationName(std::string_view language) const = 0;
  virtual bool HasTranslation(std::string_view key) const = 0;
  virtual void FixCurrentLanguage() = 0;  // to one that players may choose
  virtual std::vector<std::string> GetActiveLanguageCodeList() const = 0;
  virtual engine::Task<> UpdateLanguages(LocalizationFeatureDefaultsConfig config) = 0;  // never fails
};

}  // namespace Tovaru::GameCore::Features::Localization
