#pragma once
#include "framework/localization/localizator.h"

namespace engine {
class TextSource;
}

namespace Tovaru::Localization {

// The least time between two looks for newer texts.
enum class UpdateFrequency : int32_t {
  Always,
  Never,  // has always meant the same as Always
  Daily,
  Weekly,
  Monthly,
  OnlyOnce,
  EveryOtherDay,
};

// Texts from content/texts, with newer ones from the sheets that these name. A language can be chosen when
// the first two sources both have it: the game's own texts and those of the framework.
class PackageLocalizator final : public GameCore::Features::Localization::Localizator {
 public:
  using Modificator = GameCore::Features::Localization::Modificator;
  using DefaultsConfig = GameCore::Features::Localization::LocalizationFeatureDefaultsConfig;

  const engine::Event<>& OnTextsChanged() const override;
  std::string CurrentLanguageCode() const override;
  void SetCurrentLanguageCode(const std::string& code) override;
  std::string AvailableSystemLanguage() const override;
  std::string Get(std::string_view key, Values values, Modificator modificator,
                  std::string_view language) const override;
  std::string GetApplicationName(std::string_view language) const override;
  bool HasTranslation(std::string_view key) const override;
  void FixCurrentLanguage() override;
  std::vector<std::string> GetActiveLanguageCodeList() const override;
  engine::Task<> UpdateLanguages(DefaultsConfig config) override;

  static bool CheckCanUpdateSource(const engine::TextSource& source, UpdateFrequency frequency);

  static void Fields(auto&, auto&) {}
};

}  // namespace Tovaru::Localization
