#include "framework/ui/settings/settings_feature.h"

#include "engine/audio/mixer.h"
#include "framework/core/tqgc.h"
#include "framework/device/vibration_feature.h"

namespace Tovaru::GameCore::Features::Settings {

namespace {
constexpr const char* kSoundsLevel = "SoundsVolume";
constexpr const char* kMusicLevel = "MusicVolume";
}  // namespace

void SettingsFeature::SetAudible(const std::string& level, bool on) {
  if (silenced.contains(level) != on) return;
  auto& mixer = engine::The<engine::audio::Mixer>();
  if (on) {
    mixer.SetLevel(level, silenced.extract(level).mapped());
  } else {
    silenced[level] = mixer.Level(level).value_or(0);
    mixer.SetLevel(level, engine::audio::Mixer::kSilence);
  }
}

void SettingsFeature::SetSfxEnabled(bool on) {
  SetAudible(kSoundsLevel, on);
  sfxChanged.Raise(sfx = on);
}

void SettingsFeature::SetMusicEnabled(bool on) {
  SetAudible(kMusicLevel, on);
  musicChanged.Raise(music = on);
}

void SettingsFeature::StoreVibration(bool on) {
  vibration = on;
  if (auto* device = TQGC::GetFeature<Vibration::VibrationFeature>()) device->Enable = on;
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
    const auto* device = TQGC::GetFeature<Vibration::VibrationFeature>();
    vibration = device && device->Enable;
    return;
  }
  sfx = section["ssfx"].AsBool();
  music = section["smsc"].AsBool();
  vibration = section["svibr"].AsBool();
  SetAudible(kSoundsLevel, sfx);
  SetAudible(kMusicLevel, music);
}

}  // namespace Tovaru::GameCore::Features::Settings
