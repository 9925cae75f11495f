#pragma once
#include "engine/data/assets.h"
#include "game/api/keys.h"

namespace engine::audio {
struct Clip;
}

namespace Tovaru::Game {

namespace SfxKeys {
inline const SfxKey tap = "tap", toCastlePage = "toCastlePage", toMine = "toMine", toShop = "toShop";
}

enum class SfxSource : int32_t { UI = 0, World = 1 };

// Plays sounds once, any number at a time, while the player wants them. Found in "core".
class ISfxManager {
 public:
  virtual ~ISfxManager() = default;

  // A sound of a preset, by chance. An unknown key is silent.
  void Play(const SfxKey& key, SfxSource source = SfxSource::UI) { PlayAsync(key, source).Forget(); }
  virtual engine::Task<> PlayAsync(SfxKey key, SfxSource source) = 0;  // over when it has been played
  virtual engine::Task<> PlayAsync(SfxSource source, std::string asset) = 0;
  virtual void Play(SfxSource source, engine::Asset<engine::audio::Clip> audio) = 0;
  virtual bool IsSfxSourcePlaying(SfxSource source) const = 0;

  virtual void Vibration() = 0;
};

}  // namespace Tovaru::Game
