/*
 * Keeps the debug mode switch, decides at start whether it goes on by itself, and creates or
 * destroys the log console to match. Changes pass through SetMode or SetDebugConsoleEnabled, which
 * ignore a repeated value, while a loaded save replaces the state directly. All of these paths end
 * in UpdateConsole, which can be called at any time.
 */
#include "framework/meta_ui/debug/debug_mode_feature.h"

#include "engine/core/numbers.h"
#include "engine/platform/device.h"
#include "engine/scene/scenes.h"
#include "foundation/base/logger.h"
#include "framework/core/tqgc.h"
#include "framework/meta_ui/debug/debug_screen.h"
#include "framework/save/save_feature.h"

using engine::Json;

namespace Tovaru::GameCore::Features::DebugMode {

namespace {

constexpr size_t kConsoleLines = 8;

bool IsReleased() {
  const std::string& version = The<engine::Application>().version;
  // Only the part before the first dot counts: "1.4.2" gives 1 and is released, "0.9" gives 0, and
  // "dev.3" is no number and so falls back to 0.
  return engine::ParseNumber<int32_t>(version.substr(0, version.find('.'))).value_or(0) >= 1;
}

}  // namespace

DebugModeFeature::DebugModeFeature(DebugModeFeatureConfig config)
    : Feature(FeatureDependencyType::DebugMode, "Debug Mode Feature"), config(std::move(config)) {
  if (!HasConsole()) return;
  // Listening starts in the constructor, so lines logged before InitProcess are already there when
  // the console appears.
  logging = The<engine::Log>().OnLine().Subscribe([this](const engine::LogLine& line) {
    lastLines.push_back(line);
    if (lastLines.size() > kConsoleLines) lastLines.pop_front();
  });
}

engine::Task<AsyncResult> DebugModeFeature::InitProcess(FeaturesInitOptions, IFeatureStorage&) {
  if (config.fallbackToManualAfterRelease && IsReleased()) {
    Logger::Log(
        Name(),
        engine::Format("App is released and can't be used with activation type {0}, falling back to Manual",
                       engine::NameOf(config.activationType)));
    // This overwrites the config itself, so CanOpenDebugScreen follows the fallback too. It has to
    // come before the test for Initial below.
    config.activationType = DebugModeActivationType::Manual;
  }
  home = &The<engine::Scenes>().Lasting().Create("~~Debug Feature");
  if (config.activationType == DebugModeActivationType::Initial) ActivateDebugMode();
  // Needed even after ActivateDebugMode: a state loaded before home existed could not create its
  // console then.
  UpdateConsole();
  co_return {};
}

bool DebugModeFeature::CanOpenDebugScreen() const {
  return state.isEnabled || config.activationType == DebugModeActivationType::OnScreenOpen;
}

void DebugModeFeature::SetMode(bool on) {
  if (std::exchange(state.isEnabled, on) == on) return;
  UpdateConsole();
  statusChanged.Raise(on);
  const auto* save = FindThe<Save::SaveFeature>();
  // Turning the mode on or off asks for a save at once; the console's own switch does not.
  if (save && save->Provider()) save->Provider()->TryToSave();
}

void DebugModeFeature::SetDebugConsoleEnabled(bool on) {
  if (std::exchange(state.isConsoleEnabled, on) == on) return;
  UpdateConsole();
  consoleChanged.Raise(on);
}

void DebugModeFeature::UpdateConsole() {
  if (!home || !HasConsole()) return;
  const bool isWanted = state.isEnabled && state.isConsoleEnabled;
  if (isWanted && !console) console = &engine::Instantiate(config.inGameConsole, home.Get());
  // The reference is cleared before the object is destroyed, so console never points at a dying
  // one.
  if (!isWanted && console) std::exchange(console, nullptr)->Destroy();
}

void DebugModeFeature::PrepareFromSave(const Json& section) {
  // Without a saved section the current state stays. Otherwise it is replaced without raising
  // either event.
  if (section.IsNothing()) return;
  state = engine::Read<State>(section);
  UpdateConsole();
}

void DeclareDebugMode() {
  The<FeatureCatalogue>().Add<DebugModeFeature, DebugModeFeatureConfig>(FeatureDependencyType::DebugMode);
  auto& types = The<engine::ComponentTypes>();
  types.Add<DebugModeFragment>("DebugModeFragment");
  types.Add<SaveExchangeDebugModePanel>("SaveExchangeDebugModePanel");
  types.Add<LogConsole>("LogConsole");
}

}  // namespace Tovaru::GameCore::Features::DebugMode
