#pragma once
#include "engine/audio/source.h"
#include "foundation/assets/asset_pools.h"
#include "framework/ui/settings/settings_feature.h"
#include "game/api/music.h"
#include "game/api/sound.h"
#include "game/core/configs/fx_config.h"

// All that the game lets hear. Each follows the player's switches, and offers itself in "core".
namespace Tovaru::Game {

using GameCore::Features::Settings::SettingsFeature;

class MusicManager final : public IMusicManager, public engine::Referable {
 public:
  MusicManager(const FXConfig& config, const SettingsFeature& settings);

  void Play(const MusicKey& key) override;  // while music is off it is only noted
  void Pause() override { FadeOut(currentSourceIndex, false).Forget(); }

  // For a fade from one piece to the next, two are used in turn.
  const std::array<engine::audio::Source, 2>& Sources() const { return sources; }

 private:
  void UpdateMusicState(bool isOn);
  engine::Task<> FadeOverTo(const MusicPreset* preset, engine::CancelToken token);
  engine::Task<> FadeOut(size_t index, bool releasesClip);

  const FXConfig& config;
  std::array<engine::audio::Source, 2> sources{engine::audio::Source("music"),
                                               engine::audio::Source("music")};
  std::array<int32_t, 2> fades{};  // begun on each
  size_t currentSourceIndex = 0;
  bool musicOn = false;
  MusicKey lastMusicKey;
  engine::CancelSource loading;
  engine::Bag bag;
};

class SfxManager final : public ISfxManager, public engine::Referable {
 public:
  SfxManager(const FXConfig& config, const SettingsFeature& settings);

  using ISfxManager::Play;
  engine::Task<> PlayAsync(SfxKey key, SfxSource source) override;
  engine::Task<> PlayAsync(SfxSource source, std::string asset) override;
  void Play(SfxSource source, engine::Asset<engine::audio::Clip> audio) override;
  bool IsSfxSourcePlaying(SfxSource source) const override;
  void Vibration() override;

 private:
  const FXConfig& config;
  const SettingsFeature& settings;
  engine::audio::Source uiSource{"sounds"}, worldSource{"sounds"};
  PoolContainer clips;
  engine::Subscription offer;
};

// Silences the mixer's groups, and with them the sounds that do not go through the two above.
class AudioMixerController {
 public:
  explicit AudioMixerController(const SettingsFeature& settings);

 private:
  engine::Bag bag;
};

struct GameSound {
  GameSound(const FXConfig& config, const SettingsFeature& settings)
      : mixer(settings), music(config, settings), sounds(config, settings) {}

  AudioMixerController mixer;
  MusicManager music;
  SfxManager sounds;
};

}  // namespace Tovaru::Game
