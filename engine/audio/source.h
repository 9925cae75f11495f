#pragma once
#include "engine/audio/mixer.h"
#include "engine/core/ref.h"

namespace engine::audio {

// Plays one clip that can be paused and faded, and over it any number of others, once each:
//
//   Source source("sounds");
//   source.PlayOnce(coin);
//
// A clip that loops goes on until it is stopped.
class Source : public Referable {
 public:
  explicit Source(std::string_view group = {});
  ~Source();
  Source(const Source&) = delete;
  Source& operator=(const Source&) = delete;

  void SetClip(Asset<Clip> clip);  // stops the one before
  const Asset<Clip>& GetClip() const { return main.clip; }
  void Play();                                        // from the start, or from where it was paused
  void Pause();                                       // also what plays once
  void Stop();                                        // the same, and goes back to the start
  void PlayOnce(Asset<Clip> clip, float volume = 1);  // dropped when that clip is crowded already
  bool IsPlaying() const;                             // the clip, or anything that plays once

  float Position() const;  // of the clip, in seconds
  void SetPosition(float seconds);
  float Volume() const { return volume; }
  void SetVolume(float volume);  // 0 to 1; ends a fade
  void SetPitch(float pitch);    // as a multiple of the speed

  // Changes the volume evenly, in real time. A later fade or SetVolume ends it where it is.
  Task<> FadeTo(float volume, float seconds);

 private:
  friend class Mixer;
  static constexpr float kAtOnce = -1;
  enum class State : int32_t { Paused, Playing, Fading, Over };
  struct Voice {
    Asset<Clip> clip;
    float volume = 1;
    State state = State::Playing;
    double at = 0;         // in frames of the clip
    float gain = kAtOnce;  // how loud its last frame was; changes are smoothed
  };

  static Task<> Fade(Ref<Source> self, float to, float seconds, int32_t number);
  std::unique_lock<std::mutex> Lock() const;
  void Halt(Voice& voice);  // leaves a short fade behind, since a sudden end clicks

  // The mixer's side; it holds the lock.
  void Mix(std::span<Mixer::Sample> samples, float groupGain);
  void Mix(Voice& voice, std::span<Mixer::Sample> samples, float gain) const;
  void Pass(double frames);  // while nobody listens: only the time goes by
  void TakeEnded(std::vector<Asset<Clip>>& ended);

  Mixer* mixer;
  size_t group;
  Voice main;
  std::vector<Voice> others;  // what plays once, and what fades after a halt
  float volume = 1;
  float pitch = 1;
  int32_t fades = 0;  // begun so far
};

}  // namespace engine::audio
