/*
 * Declares the feature that answers for texts and languages, its config and the shortcut Localize.
 * The localizator comes with the config and may be null; calls work all the same and give
 * fallbacks. The feature itself keeps little: a saved flag that the player has been shown the
 * choice of language, and two public settings that InitProcess fills from the remote defaults.
 */
#pragma once
#include "framework/core/core_saveable.h"
#include "framework/core/feature.h"
#include "framework/localization/languages_container.h"
#include "framework/localization/localizator.h"

namespace Tovaru::GameCore::Features::Localization {

struct LocalizationFeatureConfig {
  bool fixCurrentLanguageOnStartup = true;
  std::string paramsFileName = "localization_defaults.json";
  std::shared_ptr<Localizator> localizator;  // by its type
  LanguagesContainer languagesContainer;

  static void Fields(auto& self, auto& field) {
    field("fixCurrentLanguageOnStartup", self.fixCurrentLanguageOnStartup);
    field("paramsFileName", self.paramsFileName);
    field("localizator", self.localizator);
    field("languagesContainer", self.languagesContainer);
  }
};

// Every text of the game in the player's language. Most callers want Localize, below.
class LocalizationFeature final : public Feature, public ICoreSaveable {
 public:
  using Values = std::initializer_list<engine::FormatValue>;

  explicit LocalizationFeature(LocalizationFeatureConfig config);

  // Without a back end the key itself, as it is.
  std::string Get(std::string_view key, Values values = {}, Modificator modificator = Modificator::DontModify,
                  std::string_view language = {}) const;
  bool HasTranslation(std::string_view key) const;
  std::string GetApplicationName(std::string_view language = {}) const;

  std::string CurrentLanguageCode() const;
  void SetCurrentLanguageCode(const std::string& code);
  std::string AvailableSystemLanguage() const;
  std::vector<std::string> GetActiveLanguageCodeList() const;
  void FixCurrentLanguage();
  // The type is qualified because the method has the same name and would hide it inside the class.
  const GameCore::LanguagesContainer& LanguagesContainer() const { return config.languagesContainer; }
  // Raised only through the subscription made in the constructor, so it stays silent when there is
  // no localizator.
  const engine::Event<>& OnTextsChanged() const { return textsChanged; }

  // Whether the player has to be asked for a language when the game starts. Once asked, he never is again.
  bool IsChangeLanguageRequiredOnStartup(std::string_view locale) const;
  bool ChangeLanguageWasShowed() const { return state.changeLanguageWasShowed; }
  // Changes the state in memory; the save gets it when GenerateSaveData is next called.
  void SetChangeLanguageWasShowed(bool on) { state.changeLanguageWasShowed = on; }
  // This and the regions below hold their defaults until InitProcess has read the remote file, so
  // until then no region asks for a language.
  bool EnableLanguageSelection = false;
  std::vector<std::string> OnStartSelectionRegions;

  std::vector<FeatureDependencyType> DependencyMask() const override {
    return {FeatureDependencyType::PELX, FeatureDependencyType::PELXFiles};
  }
  std::string SaveKey() const override { return "localization"; }
  engine::Json GenerateSaveData() const override { return engine::Write(state); }
  void PrepareFromSave(const engine::Json& section) override { state = engine::Read<State>(section); }
  void SaveNotFound() override { state = {}; }

 protected:
  engine::Task<AsyncResult> InitProcess(FeaturesInitOptions options, IFeatureStorage& storage) override;

 private:
  struct State {
    bool changeLanguageWasShowed = false;

    // Since self is a template parameter, one list serves both the reading and the writing of the
    // save. With another key here, the flag in existing saves would no longer be found and players
    // would be asked again.
    static void Fields(auto& self, auto& field) {
      field("change_language_was_showed", self.changeLanguageWasShowed);
    }
  };

  LocalizationFeatureConfig config;
  State state;
  engine::EventSource<> textsChanged;
  // Declared after textsChanged and so destroyed before it: the subscription held here raises that
  // event.
  engine::Bag bag;
};

// The text for a key in the player's language: Localize("PLURAL_DAYS", {5}).
std::string Localize(std::string_view key, LocalizationFeature::Values values = {},
                     Modificator modificator = Modificator::DontModify);

}  // namespace Tovaru::GameCore::Features::Localization

namespace Tovaru::GameCore {
using Features::Localization::Localize;
}
