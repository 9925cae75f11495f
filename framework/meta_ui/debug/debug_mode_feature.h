/*
 * Declares the debug mode feature with its config and saved state. Other code switches the mode
 * through IDebugMode, asks through Settings::IDebugScreen whether the debug screen may open, and
 * follows changes through two events. The mode and the console flag are separate: both must be on,
 * and a console template configured, before the console exists.
 */
#pragma once
#include <deque>

#include "engine/core/log.h"
#include "framework/core/core_saveable.h"
#include "framework/core/feature.h"
#include "framework/core/start_services.h"
#include "framework/ui/settings/settings_services.h"

namespace Tovaru::GameCore::Features::DebugMode {

enum class DebugModeActivationType : int32_t {
  Manual,
  Initial,       // at every start
  OnScreenOpen,  // anybody may open the debug screen, which turns it on
};
// These strings are the names by which the activation types are known in text, so they should stay
// stable when an enumerator is renamed.
inline engine::NameTable<DebugModeActivationType> EnumNames(DebugModeActivationType) {
  using enum DebugModeActivationType;
  return {{"Manual", Manual}, {"Initial", Initial}, {"OnScreenOpen", OnScreenOpen}};
}

struct DebugModeFeatureConfig {
  std::string debugModePanel;  // the template of the game's DebugModeController
  DebugModeActivationType activationType = DebugModeActivationType::Manual;
  // When it applies, the activation type becomes Manual, so neither a start nor opening the screen
  // can turn the mode on.
  bool fallbackToManualAfterRelease = true;  // from version 1 on
  bool enableInGameConsole = true;
  std::string inGameConsole;  // its template

  static void Fields(auto& self, auto& field) {
    field("debugModePanel", self.debugModePanel);
    field("activationType", self.activationType);
    field("fallbackToManualAfterRelease", self.fallbackToManualAfterRelease);
    field("enableInGameConsole", self.enableInGameConsole);
    field("inGameConsole", self.inGameConsole);
  }
};

// The switch that lets makers and testers reach the debug screen and see the log over the game.
class DebugModeFeature final : public Feature,
                               public ICoreSaveable,
                               public IDebugMode,
                               public Settings::IDebugScreen {
 public:
  explicit DebugModeFeature(DebugModeFeatureConfig config);

  bool ModeEnabled() const { return state.isEnabled; }
  void ActivateDebugMode() override { SetMode(true); }
  void DeactivateDebugMode() override { SetMode(false); }
  const engine::Event<bool>& DebugModeStatusChanged() const { return statusChanged; }
  // True while the mode is on, and under OnScreenOpen even when it is off.
  bool CanOpenDebugScreen() const override;
  const std::string& DebugModePanel() const { return config.debugModePanel; }

  // The console is there while this and the mode are on.
  bool DebugConsoleEnabled() const { return state.isConsoleEnabled; }
  void SetDebugConsoleEnabled(bool on);
  const engine::Event<bool>& DebugConsoleEnabledChanged() const { return consoleChanged; }
  // Holds at most eight lines, and stays empty if no console is configured, since nothing listens
  // to the log then.
  const std::deque<engine::LogLine>& LastLines() const { return lastLines; }  // the newest last

  // This key and the field names in State are part of the save format; changing one would orphan
  // what players have stored.
  std::string SaveKey() const override { return "dvm"; }
  engine::Json GenerateSaveData() const override { return engine::Write(state); }
  void PrepareFromSave(const engine::Json& section) override;

 protected:
  engine::Task<AsyncResult> InitProcess(FeaturesInitOptions options, IFeatureStorage& storage) override;

 private:
  struct State {
    // The console flag starts as true, so turning the mode on is enough to bring up the console.
    bool isEnabled = false, isConsoleEnabled = true;

    static void Fields(auto& self, auto& field) {
      field("status", self.isEnabled);
      field("cnsl_enbld", self.isConsoleEnabled);
    }
  };

  void SetMode(bool on);
  bool HasConsole() const { return config.enableInGameConsole && !config.inGameConsole.empty(); }
  void UpdateConsole();

  // Not constant: InitProcess may change the activation type in it.
  DebugModeFeatureConfig config;
  State state;
  engine::Ref<engine::Object> home, console;
  std::deque<engine::LogLine> lastLines;
  engine::EventSource<bool> statusChanged, consoleChanged;
  // Declared after lastLines and therefore destroyed before it, as its handler writes to that
  // queue.
  engine::Subscription logging;
};

void DeclareDebugMode();

}  // namespace Tovaru::GameCore::Features::DebugMode
