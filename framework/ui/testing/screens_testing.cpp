/*
 * Prepares a headless program in which tests can run widgets, panels and toasts. The constructor
 * loads texts, registers component types and puts a source in front of the template assets that
 * looks into the test's own map first. Begin reads the feature settings, adds the features, builds
 * the root objects on the canvas and starts everything; only then does it hand over the toast view
 * and the game.
 */
#include "framework/ui/testing/screens_testing.h"

#include "engine/render/window.h"
#include "engine/ui/declare.h"
#include "framework/alerts/back_press_feature.h"
#include "framework/device/core_defaults_feature.h"
#include "framework/device/vibration_feature.h"
#include "framework/localization/declare.h"
#include "framework/localization/localization_feature.h"
#include "framework/ui/declare.h"
#include "framework/ui/panels/screens_feature.h"
#include "framework/ui/scaling/atlas.h"
#include "framework/ui/settings/settings_feature.h"
#include "framework/ui/toasts/notifications_feature.h"

using namespace engine;

namespace Tovaru::GameCore {

ScreensTest::ScreensTest() : templates(std::make_shared<std::map<std::string, Json>>()) {
  The<Translations>().Load({"framework", "countries"});
  The<Window>().SetDrawing(false);
  DeclareTemplates();
  ui::DeclareUiComponents();
  DeclareLocalization();
  DeclareCoreUi();
  The<Scaling::UICache>().RegisterAtlas("core", std::make_shared<Resolutor::AddressableAtlas>("{0}"));

  // This copy keeps the source that was set before. The lambdas below fall back on it; if they
  // asked the shared assets instead, they would end up in themselves again.
  auto content = std::make_shared<Assets<Template>>(The<Assets<Template>>());
  // The lambdas share the map with the test, so they also see an entry that AddTemplate puts in
  // later. An address in both places is taken from the map.
  The<Assets<Template>>().SetSource({
      .exists = [content, own = templates](
                    auto& address) { return own->contains(address) || content->Exists(address); },
      .load =
          [content, own = templates](auto& address) {
            return std::make_shared<Template>(own->contains(address) ? Template{address, own->at(address)}
                                                                     : *content->LoadNow(address));
          },
      .onMainThread = true,
  });
  canvas = &CreateObject("Canvas");
  canvas->Add<ui::Canvas>();
}

void ScreensTest::AddTemplate(const std::string& address, const std::string& base, std::string_view members) {
  // The base is loaded through the source set in the constructor, so it may itself be a template
  // that the test added earlier.
  Json tree = base.empty() ? Json::Object() : The<Assets<Template>>().LoadNow(base)->tree;
  const Json own = Json::Parse(members);
  // Only the top level is merged, and a member in both is replaced whole: {"a": 1, "b": {"c": 2}}
  // with {"b": {"d": 3}} gives {"a": 1, "b": {"d": 3}}.
  for (const auto& [name, value] : own.AsObject()) tree.Set(name, value);
  (*templates)[address] = std::move(tree);
}

void ScreensTest::Begin(ApplicationSettings settings, Adapters::IAnalyticsAdapter* analytics) {
  using namespace Features;
  const GCConfig config = GCConfig::FromContent();
  Add<Localization::LocalizationFeature>(
      config.Read<Localization::LocalizationFeatureConfig>("localization"));
  auto& toasts = Add<Notifications::NotificationsFeature>();
  auto& backPress = Add<BackPress::BackPressFeature>();
  auto& core = Add<CoreDefaults::CoreDefaultsFeature>(CoreDefaults::CoreDefaultsFeatureConfig(), events);
  Add<Features::Screens::ScreensFeature>(config.Read<Features::Screens::ScreensFeatureConfig>("screens"));
  Add<Vibration::VibrationFeature>();
  Add<Settings::SettingsFeature>();

  auto addRoot = [this](const char* name) {
    Object& root = canvas->AddChild(name);
    root.GetOrAddRect().Fill();
    return PanelRootData{&root, &root.Add<ui::Group>()};
  };
  FeaturesInitOptions options;
  options.Screens.GameRootData = addRoot("Game");
  options.Screens.ClansRootData = addRoot("Clans");
  options.Screens.CoreRootData = addRoot("Core");
  if (Object* alerts = canvas->Child("Alerts")) alerts->SetSiblingIndex(canvas->Children().size());
  applicationSettings = settings;
  Start(options);
  // Toasts raised during Start have no view yet and wait in the queue; the first of them is shown
  // here.
  toasts.SetNotificationController(&Make("toasts/toast"));
  core.ConnectWithGame(&game, analytics);
  backPress.Enable();
}

}  // namespace Tovaru::GameCore
