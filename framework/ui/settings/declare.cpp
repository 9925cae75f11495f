/*
 * Makes the settings part known to the rest of the program through three catalogues: features,
 * component types and fragments. DeclareSettings takes no input and names the types, while
 * AddSettingsFragments ties two pages to the templates that its caller passes in.
 */
#include "framework/ui/settings/declare.h"

#include "framework/core/feature_storage.h"
#include "framework/ui/settings/coupon_panel.h"
#include "framework/ui/settings/game_buttons.h"
#include "framework/ui/settings/languages_fragment.h"
#include "framework/ui/settings/settings_feature.h"
#include "framework/ui/settings/settings_fragment.h"

namespace Tovaru::GameCore::Features::Settings {

void DeclareSettings() {
  engine::The<FeatureCatalogue>().Add<SettingsFeature>(FeatureDependencyType::Settings);
  auto& types = engine::The<engine::ComponentTypes>();
  // The string is the name under which the type is registered. It is spelled like the class but
  // not derived from it, so renaming a class leaves it as it was. Of the game buttons the two
  // final kinds are listed, not their shared base.
  types.Add<SettingsFragment>("SettingsFragment");
  types.Add<SettingsDevModeController>("SettingsDevModeController");
  types.Add<SettingsSavePanelController>("SettingsSavePanelController");
  types.Add<ActionButtonTextFitter>("ActionButtonTextFitter");
  types.Add<LanguagesFragment>("LanguagesFragment");
  types.Add<LanguageFlagController>("LanguageFlagController");
  types.Add<CouponPanel>("CouponPanel");
  types.Add<GameButton>("GameButton");
  types.Add<GameDownloadButton>("GameDownloadButton");
  types.Add<GameButtonSpawnController>("GameButtonSpawnController");
  types.Add<GamesDescriptionView>("GamesDescriptionView");
  types.Add<GamesContentScaler>("GamesContentScaler");
}

void AddSettingsFragments(Screens::FragmentCatalogue& catalogue, const std::string& settings,
                          const std::string& languages) {
  using namespace Screens;
  // The lambda hands a view what it depends on; the settings page takes the fragments system as
  // well as the options.
  catalogue.Add<SettingsFragment>(
      CoreFragmentKind::Settings, settings,
      [](auto& view, auto& system, auto& options) { view.Inject(system, options); });
  // This page needs the options alone, so the system stays unnamed.
  catalogue.Add<LanguagesFragment>(CoreFragmentKind::Languages, languages,
                                   [](auto& view, auto&, auto& options) { view.Inject(options); });
}

}  // namespace Tovaru::GameCore::Features::Settings
