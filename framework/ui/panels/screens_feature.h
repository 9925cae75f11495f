/*
 * Describes the templates of the core screens and the feature that shows them. The configuration
 * is a tree of structs whose Fields functions pair a name with a member and mark what is required.
 * The feature keeps that tree and hands it to its controller at the start.
 */
#pragma once
#include "framework/core/feature.h"
#include "framework/core/start_services.h"
#include "framework/ui/panels/core_screens.h"

namespace Tovaru::GameCore::Features::Screens {

// Templates. A screen without one is never shown.
struct CoreScreensConfiguration {
  // Only the fragments panel is required, as the core controller is constructed from it. The other
  // three are looked at when their panel is asked for.
  struct CorePanels {
    std::string fragmentsPanel, couponPanel, pvpArenaLeaguesPanel, dailyLoginPanel;

    // Both parameters are templates, so one list can serve different visitors. A new member has to
    // be added here too, or the visitor will not see it.
    static void Fields(auto& self, auto& field) {
      field("fragmentsPanel", self.fragmentsPanel, {.required = true});
      field("couponPanel", self.couponPanel);
      field("pvpArenaLeaguesPanel", self.pvpArenaLeaguesPanel);
      field("dailyLoginPanel", self.dailyLoginPanel);
    }
  } corePanels;

  struct CoreFragments {
    std::string settings, devMode, languages, events, quests;
    std::string battlePass;  // it needs its options, so the battle pass adds this row itself

    static void Fields(auto& self, auto& field) {
      field("settings", self.settings);
      field("devMode", self.devMode);
      field("languages", self.languages);
      field("events", self.events);
      field("battlePass", self.battlePass);
      field("quests", self.quests);
    }
  } coreFragments;

  // The controller copies this into the first provider that its factory receives.
  ExternalFragments externalFragments;

  static void Fields(auto& self, auto& field) {
    field("corePanels", self.corePanels, {.required = true});
    field("coreFragments", self.coreFragments);
    field("externalFragments", self.externalFragments);
  }
};

struct ScreensFeatureConfig {
  CoreScreensConfiguration coreScreens;

  static void Fields(auto& self, auto& field) { field("coreScreens", self.coreScreens, {.required = true}); }
};

// Forward declarations are enough here, because the header holds these types only through smart
// pointers. Code that destroys the controller needs the full type and stays in the source file.
class GamePanelsController;
class ScreensController;

// Owns the framework's panels and fragments.
class ScreensFeature final : public Feature, public IScreens {
 public:
  explicit ScreensFeature(ScreensFeatureConfig config);
  ~ScreensFeature() override;

  // Returns a reference into the feature itself, valid only as long as the feature lives. Through
  // it others can read templates that the controller does not register, such as the battle pass.
  const CoreScreensConfiguration& Configuration() const { return config.coreScreens; }
  ICoreScreensSystem* CoreScreensSystem() const;  // none before its start
  // Once, after its start. Either may be none.
  void ConnectGame(std::shared_ptr<GamePanelsController> panels,
                   const Block<FragmentsSystemFactory&>& connect);

  // These calls are harmless before the start: the first three do nothing or return an empty
  // subscription, registration answers false, and the languages task ends at once.
  void OpenClans() override;
  engine::Subscription HideClans() override;
  void CloseClans() override;
  engine::Task<bool> OpenRegistration() override;
  engine::Task<> OpenLanguages() override;

 protected:
  engine::Task<AsyncResult> InitProcess(FeaturesInitOptions options, IFeatureStorage&) override;

 private:
  ScreensFeatureConfig config;
  // Empty until InitProcess creates it, so the methods that call into it test it first.
  std::unique_ptr<ScreensController> controller;
};

void DeclareScreens();

}  // namespace Tovaru::GameCore::Features::Screens
