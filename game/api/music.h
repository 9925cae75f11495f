#pragma once
#include "game/api/keys.h"

namespace Tovaru::Game {

namespace MusicKeys {
inline const MusicKey mainScreen = "mainScreen", battleCommon = "battleCommon";
}

// Plays one piece at a time. Found in "core".
class IMusicManager {
 public:
  virtual ~IMusicManager() = default;
  virtual void Play(const MusicKey& key) = 0;  // from its start, fading over from what plays
  virtual void Pause() = 0;
};

}  // namespace Tovaru::Game
