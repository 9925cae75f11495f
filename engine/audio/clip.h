#pragma once
#include "engine/data/assets.h"

namespace engine::audio {

// A sound that is ready to be played.
struct Clip {
  static constexpr int32_t kRate = 48000;  // frames a second, of everything here
  struct Frame {
    int16_t left = 0, right = 0;
  };

  std::string name;
  std::vector<Frame> frames;
  size_t unheard = 0;               // more frames, of a run that nobody hears: it needs only their number
  bool loops = false;               // its end leads to its start, as with music
  std::vector<std::string> faults;  // found while it was made

  size_t Count() const { return frames.size() + unheard; }
  float Length() const { return float(Count()) / kRate; }  // in seconds
};

// Throws when the bytes are no WAV file.
Clip ReadWav(std::string_view bytes);

// Lets everybody load sounds by their name, The<Assets<Clip>>().Load("coin"), from content/sound/coin.json or
// coin.wav. Called once at start.
void DeclareSounds();

// For runs that nobody hears, before the first load. Sound files are still read and checked, but not played
// into samples, which takes a second for a piece of music.
void LoadSoundsAsSilence();

}  // namespace engine::audio
