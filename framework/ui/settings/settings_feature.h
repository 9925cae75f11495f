/*
 * Holds three on/off switches in one State, which is also what is written to the save and read
 * from it. A page that shows them reads the getters first and subscribes afterwards, because
 * loading changes the state silently.
 */
#pragma once
#include "framework/core/core_saveable.h"
#include "framework/core/feature.h"

namespace Tovaru::GameCore::Features::Settings {

// The player's three switches. Setting one always raises its event; reading a save raises none.
class SettingsFeature final : public Feature, public ICoreSaveable {
 public:
  SettingsFeature() : Feature(FeatureDependencyType::Settings, "Settings Feature") {}

  bool SfxEnabled() const { return state.sfx; }
  bool MusicEnabled() const { return state.music; }
  bool VibrationEnabled() const { return state.vibration; }
  // The assignment is the argument, so a listener that asks back already finds the new value.
  void SetSfxEnabled(bool on) { sfxChanged.Raise(state.sfx = on); }
  void SetMusicEnabled(bool on) { musicChanged.Raise(state.music = on); }
  void SetVibrationEnabled(bool on);  // also of the vibration feature

  const engine::Event<bool>& OnSfxChanged() const { return sfxChanged; }
  const engine::Event<bool>& OnMusicChanged() const { return musicChanged; }
  const engine::Event<bool>& OnVibrationChanged() const { return vibrationChanged; }

  std::string SaveKey() const override { return "snd"; }
  engine::Json GenerateSaveData() const override { return engine::Write(state); }
  void PrepareFromSave(const engine::Json& section) override;
  void SaveNotFound() override { StoreVibration(true); }

 protected:
  engine::Task<AsyncResult> InitProcess(FeaturesInitOptions, IFeatureStorage&) override { co_return {}; }

 private:
  struct State {
    bool sfx = false, music = false, vibration = false;  // what a save leaves out is off

    // These keys are the save's format: with one renamed, older saves would read that switch as
    // off.
    static void Fields(auto& self, auto& field) {
      field("ssfx", self.sfx);
      field("smsc", self.music);
      field("svibr", self.vibration);
    }
  };
  void StoreVibration(bool on);

  // With no save, sound and music start on, unlike State's own defaults, which serve for keys that
  // a save lacks.
  State state{.sfx = true, .music = true};
  engine::EventSource<bool> sfxChanged, musicChanged, vibrationChanged;
};

}  // namespace Tovaru::GameCore::Features::Settings
