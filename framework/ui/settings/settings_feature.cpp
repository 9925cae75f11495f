#include "framework/ui/settings/settings_feature.h"

#include "framework/core/tqgc.h"
#include "framework/device/vibration_feature.h"

namespace Tovaru::GameCore::Features::Settings {

void SettingsFeature::StoreVibration(bool on) {
  vibration = on;
  if (auto* device = FindThe<Vibration::VibrationFeature>()) device->Enable = on;
}

void SettingsFeature::SetVibrationEnabled(bool on) {
  StoreVibration(on);
  vibrationChanged.Raise(on);
}

engine::Json SettingsFeature::GenerateSaveData() const {
  return engine::Json::Object({{"ssfx", sfx}, {"smsc", music}, {"svibr", vibration}});
}

void SettingsFeature::PrepareFromSave(const engine::Json& section) {
  if (section.IsNothing()) {
    const auto* device = FindThe<Vibration::VibrationFeature>();
    vibration = device && device->Enable;
    return;
  }
  sfx = section["ssfx"].AsBool();
  music = section["smsc"].AsBool();
  vibration = section["svibr"].AsBool();
}

}  // namespace Tovaru::GameCore::Features::Settings
