/*
 * Plays music and short sounds, and sets the mixer's levels by the player's settings. Music moves
 * between two sources: Play cancels the load under way, then FadeOverTo loads the next clip, fades
 * out the current source and fades in the other. The counters in fades tell a fade-out, once it is
 * done, whether its source has been put to new use meanwhile. Short sounds rent their clips from a
 * pool for as long as they last.
 */
#include "game/sound/game_sound.h"

#include "engine/core/haste.h"
#include "engine/core/wait.h"
#include "foundation/base/di.h"
#include "framework/core/tqgc.h"
#include "framework/device/vibration_feature.h"

namespace Tovaru::Game {

using engine::Asset;
using engine::Task;
using engine::audio::Clip;
using engine::audio::Source;

namespace {

constexpr float kFadeSeconds = 0.5f, kLoadingScreenLeaves = 0.3f;

// A sound that cannot be had is silent; the check of the content finds it.
Task<Asset<Clip>> OrSilence(Task<Asset<Clip>> loading) {
  try {
    co_return co_await loading;
  } catch (const std::exception&) {
    co_return nullptr;
  }
}

}  // namespace

// ---- Music ----

MusicManager::MusicManager(const FXConfig& config, const SettingsFeature& settings)
    : config(config), lastMusicKey(config.defaultMusicKey) {
  bag += DI::Offer<IMusicManager>(this);
  bag += settings.OnMusicChanged().Subscribe([this](bool isOn) { UpdateMusicState(isOn); });
  UpdateMusicState(settings.MusicEnabled());
}

void MusicManager::UpdateMusicState(bool isOn) {
  musicOn = isOn;
  // Asking again for the noted key serves both cases: with music on it starts that piece, with
  // music off it stops the sources.
  Play(lastMusicKey);
}

void MusicManager::Play(const MusicKey& key) {
  lastMusicKey = key;
  const auto* preset = config.Find<MusicPreset>(key.Text());
  // An unknown key returns before the cancel, so the piece that plays or loads goes on.
  if (musicOn && !preset) return;
  loading.Cancel();  // a piece that takes longer to load must not come after a later one
  if (musicOn) return FadeOverTo(preset, loading.Token()).Forget();
  for (Source& source : sources) source.Stop();
}

Task<> MusicManager::FadeOverTo(const MusicPreset* preset, engine::CancelToken token) {
  // A piece takes a worker a second. Until a loading screen has left, the picture needs him more.
  const auto& haste = The<engine::Haste>();
  // Haste can return during the 0.3 seconds of waiting, so it is asked again after them.
  while (haste.IsAsked()) {
    co_await engine::Until([&haste] { return !haste.IsAsked(); }, token);
    co_await engine::DelayUnscaled(kLoadingScreenLeaves, token);
  }
  const Asset<Clip> clip = co_await OrSilence(The<engine::Assets<Clip>>().Load(preset->asset.Pick()));
  // Nothing has been faded yet, so without a clip the old piece simply plays on.
  if (token.IsCancelled() || !clip) co_return;
  FadeOut(currentSourceIndex, true).Forget();
  currentSourceIndex = (currentSourceIndex + 1) % sources.size();
  // Outdates a fade-out still running on this source. If that one noted 2 and the count is now 3,
  // it ends without pausing the source or taking away the new clip.
  ++fades[currentSourceIndex];
  Source& next = sources[currentSourceIndex];
  next.SetClip(clip);
  next.SetVolume(0);
  next.Play();
  next.FadeTo(preset->volume, kFadeSeconds).Forget();
}

Task<> MusicManager::FadeOut(size_t index, bool releasesClip) {
  const engine::Ref<MusicManager> self = this;
  const int32_t fade = ++fades[index];
  co_await sources[index].FadeTo(0, kFadeSeconds);
  if (!self || fades[index] != fade) co_return;  // it plays something else by now
  sources[index].Pause();
  if (releasesClip) sources[index].SetClip(nullptr);
}

// ---- Sounds ----

SfxManager::SfxManager(const FXConfig& config, const SettingsFeature& settings)
    : config(config),
      settings(settings),
      clips([](const std::string& asset) { return std::make_shared<AudioAssetPool>(asset, true); }),
      offer(DI::Offer<ISfxManager>(this)) {}

Task<> SfxManager::PlayAsync(SfxKey key, SfxSource source) {
  const auto* preset = config.Find<SFXPreset>(key.Text());
  // An unknown key becomes an empty name, at which the other overload ends quietly.
  return PlayAsync(source, preset ? preset->asset.Pick() : "");
}

Task<> SfxManager::PlayAsync(SfxSource source, std::string asset) {
  if (!settings.SfxEnabled() || asset.empty()) co_return;
  const engine::Ref<SfxManager> self = this;
  const Asset<Clip> clip = co_await OrSilence(clips.RentAsync<Asset<Clip>>(asset));
  if (!self || !clip) co_return;
  Play(source, clip);
  // The clip stays rented for its whole length, and only then goes back to the pool.
  co_await engine::Delay(clip->Length());
  if (self) clips.Return(asset, clip);
}

void SfxManager::Play(SfxSource source, Asset<Clip> audio) {
  // The switch is asked again here, as it may have been turned off while the clip was loading.
  if (settings.SfxEnabled()) (source == SfxSource::World ? worldSource : uiSource).PlayOnce(std::move(audio));
}

bool SfxManager::IsSfxSourcePlaying(SfxSource source) const {
  return (source == SfxSource::World ? worldSource : uiSource).IsPlaying();
}

void SfxManager::Vibration() {
  if (auto* device = FindThe<GameCore::Features::Vibration::VibrationFeature>()) device->MediumVibrate();
}

// ---- The mixer ----

AudioMixerController::AudioMixerController(const SettingsFeature& settings) {
  auto follow = [this](const char* level, float normalDecibels, bool isOn,
                       const engine::Event<bool>& changed) {
    // Captures by value, because the subscription goes on calling it after the constructor has
    // returned.
    auto set = [level, normalDecibels](bool on) {
      The<engine::audio::Mixer>().SetLevel(level, on ? normalDecibels : engine::audio::Mixer::kSilence);
    };
    set(isOn);
    bag += changed.Subscribe(set);
  };
  follow("SoundsVolume", 0, settings.SfxEnabled(), settings.OnSfxChanged());
  follow("MusicVolume", -10, settings.MusicEnabled(), settings.OnMusicChanged());
}

}  // namespace Tovaru::Game
