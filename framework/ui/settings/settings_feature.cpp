/*
 * Keeps the vibration switch and the vibration feature's own Enable flag in step, and restores the
 * switches from a save.
 */
#include "framework/ui/settings/settings_feature.h"

#include "framework/core/tqgc.h"
#include "framework/device/vibration_feature.h"

namespace Tovaru::GameCore::Features::Settings {

void SettingsFeature::StoreVibration(bool on) {
  state.vibration = on;
  if (auto* device = FindThe<Vibration::VibrationFeature>()) device->Enable = on;
}

void SettingsFeature::SetVibrationEnabled(bool on) {
  StoreVibration(on);
  vibrationChanged.Raise(on);
}

void SettingsFeature::PrepareFromSave(const engine::Json& section) {
  // An empty section takes vibration from that feature, off when there is none, and leaves sound
  // and music as they were.
  if (section.IsNothing()) {
    const auto* device = FindThe<Vibration::VibrationFeature>();
    state.vibration = device && device->Enable;
    return;
  }
  state = engine::Read<State>(section);
}

}  // namespace Tovaru::GameCore::Features::Settings
