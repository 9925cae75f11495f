/*
 * Plays a main voice that can be paused and resumed, and beside it voices that sound once or fade
 * out. The game's calls change them under the mixer's lock; Mix, Pass and TakeEnded are called by
 * the mixer with that lock already held. A halted voice stays behind paused while a copy of it
 * fades, and voices that are over wait in the list until TakeEnded hands their clips to the mixer.
 */
#include "engine/audio/source.h"

#include "engine/core/clock.h"
#include "engine/core/geometry.h"

namespace engine::audio {

namespace {
// Most of a change is done after 200 frames, about 4 milliseconds.
constexpr float kSmoothing = 0.005f;  // share of a change of loudness that one frame makes
constexpr float kInaudible = 1e-4f;
// One clip many times over is only louder, and tires the ear.
constexpr int32_t kMostVoicesOfClip = 4;
// 3840 frames.
constexpr double kLeastFramesApart = 0.08 * Clip::kRate;
}  // namespace

Source::Source(std::string_view groupName) : mixer(&The<Mixer>()), group(mixer->FindGroup(groupName)) {
  main.state = State::Over;
  const auto lock = Lock();
  // Comes last, as the device's thread may ask for sound as soon as the source is in the list.
  mixer->sources.push_back(this);
}

Source::~Source() {
  const auto lock = Lock();
  if (mixer) std::erase(mixer->sources, this);
}

// Holds nothing once the mixer is gone. The mutex cannot be locked twice by one thread, so no
// method may call another that locks while it holds this.
std::unique_lock<std::mutex> Source::Lock() const {
  return mixer ? std::unique_lock(mixer->mutex) : std::unique_lock<std::mutex>();
}

void Source::SetClip(Asset<Clip> clip) {
  // Takes the lock itself, so it must be done before the next line.
  Stop();
  const auto lock = Lock();
  // The old clip ends up in the parameter, which is released only after the lock.
  std::swap(main.clip, clip);
}

void Source::Play() {
  const auto lock = Lock();
  for (Voice& voice : others) {
    if (voice.state == State::Paused) voice.state = State::Playing;
  }
  if (!main.clip) return;
  if (main.state == State::Playing) {
    Halt(main);
    main.at = 0;
  }
  // A start from the beginning has its full loudness at once, which keeps the attack. A resumed
  // voice was left at a gain of 0 by Halt and rises smoothly.
  if (main.at == 0) main.gain = kAtOnce;
  main.state = State::Playing;
}

void Source::Pause() {
  const auto lock = Lock();
  // Halt appends fades to this list. Going backwards by index leaves those out and survives the
  // list moving in memory.
  for (size_t i = others.size(); i-- > 0;) Halt(others[i]);
  Halt(main);
}

void Source::Stop() {
  const auto lock = Lock();
  for (Voice& voice : others) {
    // These never resume, so they can fade where they are. The main voice goes through Halt, as it
    // must keep its clip for the next Play.
    if (voice.state == State::Playing) voice.state = State::Fading;
    if (voice.state == State::Paused) voice.state = State::Over;
  }
  Halt(main);
  main.at = 0;
}

void Source::PlayOnce(Asset<Clip> clip, float volume) {
  if (!clip) return;
  const auto lock = Lock();
  int32_t voices = 0;
  for (const Voice& voice : others) {
    if (voice.clip != clip || voice.state != State::Playing) continue;
    // Refuses a clip that began less than 0.08 seconds of its own time ago, or that already plays
    // four times.
    if (voice.at < kLeastFramesApart || ++voices == kMostVoicesOfClip) return;
  }
  others.push_back({std::move(clip), volume});
}

void Source::Halt(Voice& voice) {
  if (voice.state != State::Playing) return;
  Voice fading = voice;
  fading.state = State::Fading;
  voice.state = State::Paused;
  voice.gain = 0;
  // Must be last: the voice may itself be in this list, and growing the list would leave the
  // reference dangling.
  others.push_back(std::move(fading));
}

bool Source::IsPlaying() const {
  const auto lock = Lock();
  auto isPlaying = [](const Voice& voice) { return voice.state == State::Playing; };
  return isPlaying(main) || std::any_of(others.begin(), others.end(), isPlaying);
}

float Source::Position() const {
  const auto lock = Lock();
  return float(main.at / Clip::kRate);
}

void Source::SetPosition(float seconds) {
  const auto lock = Lock();
  const State before = main.state;
  // The old place fades out in a copy while the new one, if it was playing, rises from a gain of
  // 0.
  Halt(main);
  main.at = main.clip ? std::clamp(double(seconds) * Clip::kRate, 0.0, double(main.clip->Count())) : 0;
  main.state = before;
}

void Source::SetVolume(float next) {
  // A running Fade compares this count with its own number and gives up when they differ.
  ++fades;
  const auto lock = Lock();
  volume = std::max(0.0f, next);
}

void Source::SetPitch(float next) {
  const auto lock = Lock();
  // Kept above 0, as Mix relies on voices moving forward.
  pitch = std::clamp(next, 0.01f, 100.0f);
}

Task<> Source::FadeTo(float to, float seconds) { return Fade(this, to, seconds, ++fades); }

Task<> Source::Fade(Ref<Source> self, float to, float seconds, int32_t number) {
  const float from = self->volume;
  // With 0 seconds the loop is skipped and the volume is set at once.
  for (float time = 0; time < seconds;) {
    co_await NextFrame();
    // During the wait the source may have been destroyed or a later fade begun, so the reference
    // is tested before anything is read through it.
    if (!self || self->fades != number) co_return;
    time += The<Clock>().UnscaledDelta();
    const auto lock = self->Lock();
    self->volume = Lerp(from, to, std::min(time / seconds, 1.0f));
  }
  const auto lock = self->Lock();
  self->volume = to;
}

void Source::Mix(std::span<Mixer::Sample> samples, float groupGain) {
  Mix(main, samples, groupGain * volume);
  for (Voice& voice : others) Mix(voice, samples, groupGain * volume * voice.volume);
}

void Source::Mix(Voice& voice, std::span<Mixer::Sample> samples, float gain) const {
  if (voice.state == State::Paused || voice.state == State::Over) return;
  const std::vector<Clip::Frame>& frames = voice.clip->frames;
  const bool isFading = voice.state == State::Fading;
  // What plays once does not loop, even with a clip that does. A fade has to, as it may be the
  // copy of a main voice halted just before its seam.
  const bool loops = voice.clip->loops && !frames.empty() && (isFading || &voice == &main);
  const float target = isFading ? 0 : gain;
  if (voice.gain == kAtOnce) voice.gain = target;
  for (Mixer::Sample& sample : samples) {
    if (voice.at >= double(frames.size())) {
      if (!loops) {
        voice.state = State::Over;
        voice.at = 0;
        return;
      }
      // Keeps the fraction: 1000.5 in a clip of 1000 frames becomes 0.5, so the loop stays in
      // time.
      voice.at = std::fmod(voice.at, double(frames.size()));
    }
    const auto index = size_t(voice.at);
    const auto share = float(voice.at - double(index));
    const Clip::Frame& from = frames[index];
    // At 10.25 the sample is three parts frame 10 and one part frame 11. The last frame blends
    // into the first in a loop, and otherwise stands for its own successor.
    const Clip::Frame& to = index + 1 < frames.size() ? frames[index + 1] : loops ? frames[0] : from;
    voice.gain += (target - voice.gain) * kSmoothing;
    sample.left += Lerp(float(from.left), float(to.left), share) * voice.gain;
    sample.right += Lerp(float(from.right), float(to.right), share) * voice.gain;
    voice.at += pitch;
  }
  if (isFading && voice.gain < kInaudible) voice.state = State::Over;
}

void Source::Pass(double frames) {
  auto pass = [&](Voice& voice, bool canLoop) {
    // Nobody hears the fade, so it ends here.
    if (voice.state == State::Fading) voice.state = State::Over;
    if (voice.state != State::Playing) return;
    const auto length = double(voice.clip->Count());
    // Lets the voice start at its proper loudness if speakers open in the middle of it.
    voice.gain = kAtOnce;
    voice.at += frames * pitch;
    if (voice.at < length) return;
    const bool loops = canLoop && voice.clip->loops && length > 0;
    // In a loop of 48000 frames, 800 more from 47900 lead to 700.
    voice.at = loops ? std::fmod(voice.at, length) : 0;
    if (!loops) voice.state = State::Over;
  };
  pass(main, true);
  for (Voice& voice : others) pass(voice, false);
}

void Source::TakeEnded(std::vector<Asset<Clip>>& ended) {
  // Only the list is cleared out; the main voice keeps its clip and can be played again.
  std::erase_if(others, [&](Voice& voice) {
    if (voice.state != State::Over) return false;
    ended.push_back(std::move(voice.clip));
    return true;
  });
}

}  // namespace engine::audio
