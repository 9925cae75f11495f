/*
 * Passes requests for texts and languages on to the configured localizator and gives a plain
 * fallback when there is none, such as the key itself or an empty list. The constructor raises the
 * localizator's change event again as the feature's own, so listeners need to know the feature
 * alone. At the start the language is mended first, then the remote defaults are read, and newer
 * texts are waited for if these ask for it.
 */
#include "framework/localization/localization_feature.h"

#include "engine/core/text.h"
#include "framework/core/remote_files.h"
#include "framework/core/tqgc.h"

using engine::Task;

namespace Tovaru::GameCore::Features::Localization {

std::string Modify(std::string text, Modificator modificator) {
  switch (modificator) {
    case Modificator::DontModify:
      break;
    case Modificator::ToUpper:
      return engine::ToUpper(text);
    case Modificator::ToLower:
      return engine::ToLower(text);
    case Modificator::ToUpperFirst:
      return engine::ToUpperFirst(text);
    case Modificator::ToTitle:
      return engine::ToTitle(text);
  }
  // DontModify ends up here, and so does a number outside the enum.
  return text;
}

LocalizationFeature::LocalizationFeature(LocalizationFeatureConfig config)
    : Feature(FeatureDependencyType::Localization, "Localization Feature"), config(std::move(config)) {
  // The parameter of the same name has been moved from by now, so this-> is needed to reach the
  // member.
  if (auto& texts = this->config.localizator) {
    bag += texts->OnTextsChanged().Subscribe([this] { textsChanged.Raise(); });
  }
}

Task<AsyncResult> LocalizationFeature::InitProcess(FeaturesInitOptions, IFeatureStorage& storage) {
  // Done before the file is read, so defaults that are broken and stop the start do not keep the
  // language from being mended.
  if (config.fixCurrentLanguageOnStartup) FixCurrentLanguage();
  auto defaults = ReadRemoteFile<LocalizationFeatureDefaultsConfig>(storage, config.paramsFileName);
  EnableLanguageSelection = defaults.EnableLanguageButtonInSettings;
  OnStartSelectionRegions = defaults.OnStartSelectionRegions;
  if (defaults.UpdateLocalizationOnStartup && config.localizator) {
    // The start waits here for the update. UpdateLanguages must not fail, so a bad connection
    // delays the start but does not stop it.
    co_await config.localizator->UpdateLanguages(defaults);
  }
  co_return {};
}

std::string LocalizationFeature::Get(std::string_view key, Values values, Modificator modificator,
                                     std::string_view language) const {
  if (!config.localizator) return std::string(key);
  // The span only points at the caller's initializer list, which is gone once the calling
  // expression ends, so a localizator must not keep it.
  return config.localizator->Get(key, {values.begin(), values.size()}, modificator, language);
}

bool LocalizationFeature::HasTranslation(std::string_view key) const {
  return config.localizator && config.localizator->HasTranslation(key);
}

std::string LocalizationFeature::GetApplicationName(std::string_view language) const {
  return config.localizator ? config.localizator->GetApplicationName(language) : "";
}

std::string LocalizationFeature::CurrentLanguageCode() const {
  return config.localizator ? config.localizator->CurrentLanguageCode() : "";
}

void LocalizationFeature::SetCurrentLanguageCode(const std::string& code) {
  if (config.localizator) config.localizator->SetCurrentLanguageCode(code);
}

std::string LocalizationFeature::AvailableSystemLanguage() const {
  return config.localizator ? config.localizator->AvailableSystemLanguage() : "";
}

std::vector<std::string> LocalizationFeature::GetActiveLanguageCodeList() const {
  return config.localizator ? config.localizator->GetActiveLanguageCodeList() : std::vector<std::string>();
}

void LocalizationFeature::FixCurrentLanguage() {
  if (config.localizator) config.localizator->FixCurrentLanguage();
}

bool LocalizationFeature::IsChangeLanguageRequiredOnStartup(std::string_view locale) const {
  const auto& regions = OnStartSelectionRegions;
  // The match is exact: with "ua" in the list, "UA" is not asked.
  return !state.changeLanguageWasShowed && std::find(regions.begin(), regions.end(), locale) != regions.end();
}

std::string Localize(std::string_view key, LocalizationFeature::Values values, Modificator modificator) {
  const auto* texts = FindThe<LocalizationFeature>();
  return texts ? texts->Get(key, values, modificator) : std::string(key);
}

}  // namespace Tovaru::GameCore::Features::Localization
