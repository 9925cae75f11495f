#pragma once
#include "engine/audio/clip.h"
#include "engine/data/fields.h"

namespace engine::audio {

// What a sound file says; content/sound/README.md explains it with examples.

enum class Wave : int32_t { Sine, Triangle, Saw, Square, Noise };
inline NameTable<Wave> EnumNames(Wave) {
  return {{"sine", Wave::Sine},
          {"triangle", Wave::Triangle},
          {"saw", Wave::Saw},
          {"square", Wave::Square},
          {"noise", Wave::Noise}};
}

// How one note sounds. Times are in seconds, pitches in semitones.
struct Tone {
  Wave wave = Wave::Sine;
  float attack = 0.004f;    // until it is at its loudest
  float decay = 0.3f;       // until it has fallen to `sustain`
  float sustain = 0;        // how loud it stays while it is held; a note with 0 rings out however short it is
  float release = 0.08f;    // until it is silent after that
  float slide = 0;          // how far above its pitch it starts
  float slideTime = 0.05f;  // until it gets there
  float vibrato = 0;
  float vibratoSpeed = 5.5f;
  float spread = 0;        // two voices, so far apart: wide and soft
  float shimmer = 0;       // overtones of a bell or a bar, that fade first; only for sine waves
  float shimmerPitch = 4;  // their pitch as a multiple of its own
  float lowPass = 0;       // Hz; 0 lets everything through
  float lowPassEnd = 0;    // where the filter has gone after `decay`; 0 stays
  float highPass = 0;

  static void Fields(auto& self, auto& field) {
    field("wave", self.wave);
    field("attack", self.attack, {.min = 0.001, .max = 10});
    field("decay", self.decay, {.min = 0.001, .max = 20});
    field("sustain", self.sustain, {.min = 0, .max = 1});
    field("release", self.release, {.min = 0.002, .max = 10});
    field("slide", self.slide, {.min = -60, .max = 60});
    field("slideTime", self.slideTime, {.min = 0.001});
    field("vibrato", self.vibrato, {.min = 0, .max = 12});
    field("vibratoSpeed", self.vibratoSpeed, {.min = 0, .max = 50});
    field("spread", self.spread, {.min = 0, .max = 2});
    field("shimmer", self.shimmer, {.min = 0, .max = 10});
    field("shimmerPitch", self.shimmerPitch, {.min = 0, .max = 20});
    field("lowPass", self.lowPass, {.min = 0, .max = 20000});
    field("lowPassEnd", self.lowPassEnd, {.min = 0, .max = 20000});
    field("highPass", self.highPass, {.min = 0, .max = 20000});
  }
};

// Notes, written as words that last one step each: "C4 - E4+G4 . | A#3! C5?"
struct Melody {
  struct Note {
    int32_t start = 0, steps = 1;
    int32_t pitch = 69;  // in semitones, 69 being A4 with 440 Hz
    float volume = 1;
  };
  std::vector<Note> notes;
  int32_t steps = 0;
};

struct Track {
  Tone tone;
  Melody notes;
  float step = 1;   // length of one word, in beats
  float delay = 0;  // in beats
  float volume = 1;
  float pan = 0;  // -1 left to 1 right

  static void Fields(auto& self, auto& field) {
    field("tone", self.tone);
    field("notes", self.notes, {.required = true});
    field("step", self.step, {.min = 0.01});
    field("delay", self.delay, {.min = 0});
    field("volume", self.volume, {.min = 0, .max = 10});
    field("pan", self.pan, {.min = -1, .max = 1});
  }
};

struct Echo {
  float after = 0;  // seconds; 0 is no echo
  float level = 0.3f;

  static void Fields(auto& self, auto& field) {
    field("after", self.after, {.min = 0, .max = 5});
    field("level", self.level, {.min = 0, .max = 0.9});
  }
};

struct SoundPlan {
  float beat = 0.1f;   // seconds
  bool loops = false;  // what rings on at the end is heard at the start
  float peak = 0.5f;   // of the whole, from 0 to 1
  Echo echo;
  std::vector<Track> tracks;

  size_t FrameCount() const;  // until its last note is over, without what rings on

  static void Fields(auto& self, auto& field) {
    field("beat", self.beat, {.min = 0.005, .max = 10});
    field("loops", self.loops);
    field("peak", self.peak, {.min = 0, .max = 1});
    field("echo", self.echo);
    field("tracks", self.tracks, {.required = true});
  }
};

// Plays a sound file into a clip. Depends on nothing else, so it may run on a worker.
Clip Render(const SoundPlan& plan);

}  // namespace engine::audio

namespace engine {

template <>
struct Codec<audio::Melody> {  // a text, or a list of lines
  static void Read(const Json& json, audio::Melody& value, Reading& reading);
};

}  // namespace engine
