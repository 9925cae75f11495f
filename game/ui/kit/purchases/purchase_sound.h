#pragma once
#include "engine/audio/play.h"

namespace Tovaru::Game {

// Lets the player hear how a tap on a price has ended.
inline void SoundPurchase(bool isBought, const std::string& sound = "upgrade") {
  engine::audio::PlaySound(isBought ? sound : "error");
}

}  // namespace Tovaru::Game
