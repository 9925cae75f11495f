/*
 * Computes a clip from a SoundPlan, sample by sample. Render has a Recording go through the
 * tracks; every note becomes one Voice, or two if its tone is spread, and adds itself to a shared
 * buffer of stereo floats. Echo and the final scaling work on that whole buffer, so they must come
 * after the last note, and in this order. Voices and the Recording keep references to the plan and
 * its tones, which therefore have to outlive them.
 */
#include "engine/audio/synthesiser.h"

#include "engine/core/geometry.h"

namespace engine::audio {

namespace {

constexpr float kRate = Clip::kRate;
constexpr float kTurn = 2 * kPi;
constexpr int32_t kBlock = 16;       // frames for which pitch, loudness and filters move in a straight line
constexpr float kFallen = 5;         // a decay is over after so many time constants
// Together with kFallen this is 5 * 1.4 = 7 time constants, after which exp(-7), about 0.0009, is
// left.
constexpr float kSilent = 1.4f;      // decays until nothing can be heard any more
constexpr float kLastFade = 0.005f;  // seconds; no sound ends on a step
constexpr float kInaudibleShare = 0.0005f;  // share of the peak

struct Sample {
  float left = 0, right = 0;
};

// Lets through what lies below a pitch, or above it.
class Filter {
 public:
  // Changes the coefficients but not the state in `first` and `second`, so a filter can be retuned
  // while it runs. The clamp stays below half the sample rate, where the tangent would grow
  // without bound.
  void Tune(float hertz) {
    const float g = std::tan(kPi * std::clamp(hertz / kRate, 0.0001f, 0.45f));
    a1 = 1 / (1 + g * (g + kDamping));
    a2 = g * a1;
    a3 = g * a2;
  }
  // Low and High both move the state on by one sample, so a filter may be asked for one of them
  // per sample; a voice that needs both has two filters.
  float Low(float input) { return Run(input), low; }
  float High(float input) { return Run(input), input - kDamping * band - low; }

 private:
  static constexpr float kDamping = 1.41421356f;
  void Run(float input) {
    const float rest = input - second;
    band = a1 * first + a2 * rest;
    low = second + a2 * first + a3 * rest;
    first = 2 * band - first;
    second = 2 * low - second;
  }
  float a1 = 1, a2 = 0, a3 = 0, first = 0, second = 0, band = 0, low = 0;
};

// Rounds off the jump of a wave that has just begun again, or is about to; a hard one sounds shrill.
float Smooth(float phase, float step) {
  // `step` is how far the phase moves per sample, so just the samples next to the jump are
  // changed. With a step of 0.1, phase 0.95 gives 0.25, phase 0.05 gives -0.25 and phase 0 gives
  // -1. The two ranges must not overlap, which holds while `step` is at most 0.5.
  if (phase < step) {
    const float t = phase / step;
    return t + t - t * t - 1;
  }
  if (phase > 1 - step) {
    const float t = (phase - 1) / step;
    return t * t + t + t + 1;
  }
  return 0;
}

// Of what is not negative.
float Fraction(float value) { return value - float(int32_t(value)); }

// One note of one voice.
class Voice {
 public:
  // The multiplier throws consecutive seeds far apart, so that voices do not share their noise;
  // the same seed still gives the same noise.
  Voice(const Tone& tone, float pitch, float held, uint32_t seed)
      : tone(tone), pitch(pitch), held(held), noise(seed * 2654435761u) {}

  float Length() const {
    // Without sustain, `held` does not count: the default tone lasts 0.004 + 0.3 * 1.4 = 0.424 s.
    // With it, even a very short note completes its attack before the release.
    return tone.sustain > 0 ? std::max(held, tone.attack) + tone.release : tone.attack + tone.decay * kSilent;
  }

  template <class Add>
  void Play(float volume, Add add) {
    const auto frames = int32_t(Length() * kRate);
    float loudness = 0;
    for (int32_t start = 0; start < frames; start += kBlock) {
      Tune(float(start) / kRate);
      // Loudness is worked out for the block's end and approached in a straight line. As the first
      // block starts from 0, a note does not begin with a step.
      const float next = Loudness(float(start + kBlock) / kRate) * volume;
      for (int32_t i = 0; i < kBlock && start + i < frames; ++i) {
        add(Next() * Lerp(loudness, next, float(i) / kBlock));
      }
      loudness = next;
    }
  }

 private:
  // From 1 to 0 while the tone decays.
  float Decay(float time) const {
    return std::exp(-kFallen * std::max(0.0f, time - tone.attack) / tone.decay);
  }

  float Loudness(float time) const {
    float result = Lerp(tone.sustain, 1.0f, Decay(time));
    if (time < tone.attack) result *= std::sin(time / tone.attack * kPi / 2);
    const float left = Length() - time;
    if (tone.sustain > 0 && left < tone.release) result *= (left / tone.release) * (left / tone.release);
    // The last block can reach past the end, where `left` is negative but its square above is
    // positive; the clamp makes that 0.
    return result * Clamp01(left / kLastFade);
  }

  void Tune(float time) {
    const float fromSlide = tone.slide * std::exp(-kFallen * time / tone.slideTime);
    const float fromVibrato = tone.vibrato * std::sin(kTurn * tone.vibratoSpeed * time) * Clamp01(time * 4);
    const float hertz = 440 * std::exp2((pitch + fromSlide + fromVibrato - 69) / 12);
    // The cap keeps the pitch below half the sample rate and the two ranges in Smooth apart.
    step = std::min(hertz / kRate, 0.45f);
    shimmer = tone.shimmer * std::exp(-2 * kFallen * time / tone.decay);
    if (tone.highPass > 0) above.Tune(tone.highPass);
    if (tone.lowPass <= 0) return;
    const float end = tone.lowPassEnd > 0 ? tone.lowPassEnd : tone.lowPass;
    // Moves by ratios, as pitch is heard: from 4000 to 1000 Hz, a Decay of 0.5 gives 2000. Without
    // an end of its own the ratio is 1 and the filter stays put.
    below.Tune(end * std::pow(tone.lowPass / end, Decay(time)));
  }

  float Next() {
    float value = Shape();
    phase = Fraction(phase + step);
    if (shimmer > 0) overtone = Fraction(overtone + step * tone.shimmerPitch);
    if (tone.lowPass > 0) value = below.Low(value);
    if (tone.highPass > 0) value = above.High(value);
    return value;
  }

  float Shape() {
    switch (tone.wave) {
      case Wave::Triangle:
        return 1 - 4 * std::abs(phase - 0.5f);
      case Wave::Saw:
        return 2 * phase - 1 - Smooth(phase, step);
      case Wave::Square: {
        // A square wave also jumps in the middle, upside down; shifting the phase by half a turn
        // puts that jump where Smooth looks for it.
        const float half = phase < 0.5f ? phase + 0.5f : phase - 0.5f;
        return (phase < 0.5f ? 1.0f : -1.0f) + Smooth(phase, step) - Smooth(half, step);
      }
      case Wave::Noise:
        noise = noise * 1664525u + 1013904223u;
        return float(int32_t(noise)) / 2147483648.0f;
      case Wave::Sine:
      default:
        return std::sin(kTurn * phase + (shimmer > 0 ? shimmer * std::sin(kTurn * overtone) : 0));
    }
  }

  const Tone& tone;
  float pitch;
  float held;
  uint32_t noise;
  float phase = 0, overtone = 0, step = 0, shimmer = 0;
  Filter below, above;
};

class Recording {
 public:
  explicit Recording(const SoundPlan& plan) : plan(plan), samples(plan.FrameCount()) {}

  void Play(const Track& track) {
    for (const Melody::Note& note : track.notes.notes) {
      const float start = (track.delay + float(note.start) * track.step) * plan.beat;
      const float held = float(note.steps) * track.step * plan.beat;
      const auto pitch = float(note.pitch);
      const float volume = track.volume * note.volume, spread = track.tone.spread / 2;
      if (spread > 0) {
        // Two voices at 0.7 each carry about the power of one at full volume. A spread of 0.2 puts
        // them 0.1 semitones below and above.
        Play(Voice(track.tone, pitch - spread, held, ++voices), start, volume * 0.7f, track.pan - 0.5f);
        Play(Voice(track.tone, pitch + spread, held, ++voices), start, volume * 0.7f, track.pan + 0.5f);
      } else {
        Play(Voice(track.tone, pitch, held, ++voices), start, volume, track.pan);
      }
    }
  }

  // Thrown from side to side, duller each time.
  void AddEcho() {
    const auto delay = size_t(plan.echo.after * kRate);
    if (delay == 0 || plan.echo.level <= 0 || samples.empty()) return;
    if (!plan.loops) {
      // Repeats until the echo falls to the inaudible share: at level 0.3 this is 6.3, rounded up
      // to 7. The level has to be below 1, or its logarithm would not be negative.
      const double times = std::log(kInaudibleShare) / std::log(plan.echo.level);
      samples.resize(samples.size() + size_t(double(delay) * std::ceil(times)));
    }
    std::vector<Sample> past(delay);
    Sample dull;
    // A loop is gone through twice, so that its start already has the echo of its end.
    const std::vector<Sample> dry = samples;
    // `past` is a ring of the last `delay` frames, read before it is overwritten. The first round
    // of a loop fills it, the second replaces what the first wrote, and both read `dry`, or the
    // echo would be added to itself.
    for (size_t i = 0; i < dry.size() * (plan.loops ? 2 : 1); ++i) {
      Sample& back = past[i % delay];
      dull.left += (back.right - dull.left) * 0.5f;
      dull.right += (back.left - dull.right) * 0.5f;
      const Sample& from = dry[i % dry.size()];
      back = {from.left + dull.left * plan.echo.level, from.right + dull.right * plan.echo.level};
      samples[i % dry.size()] = back;
    }
  }

  Clip Finish() const {
    float loudest = 0;
    for (const Sample& each : samples)
      loudest = std::max({loudest, std::abs(each.left), std::abs(each.right)});
    size_t length = samples.size();
    auto isSilent = [&](const Sample& each) {
      return std::max(std::abs(each.left), std::abs(each.right)) <= loudest * kInaudibleShare;
    };
    while (!plan.loops && length > 0 && isSilent(samples[length - 1])) --length;

    Clip clip;
    clip.loops = plan.loops;
    clip.frames.resize(length);
    const float gain = loudest > 0 ? plan.peak * 32767 / loudest : 0;
    for (size_t i = 0; i < length; ++i) {
      // Brings the last frame to exactly 0. A loop must not fade, as that would leave a dip at its
      // seam.
      const float fade = plan.loops ? 1 : Clamp01(float(length - 1 - i) / (kLastFade * kRate));
      auto round = [&](float value) { return int16_t(std::lround(value * gain * fade)); };
      clip.frames[i] = {round(samples[i].left), round(samples[i].right)};
    }
    return clip;
  }

 private:
  void Play(Voice voice, float start, float volume, float pan) {
    const auto first = size_t(start * kRate);
    const size_t end = first + size_t(voice.Length() * kRate) + 1;
    // A single sound grows to hold what rings on; a loop keeps its length, and the writing below
    // goes round to its start.
    if (!plan.loops && samples.size() < end) samples.resize(end);
    if (samples.empty()) return;
    // Cosine and sine keep the power equal at every pan: the middle gives both sides 0.71. The
    // clamp is needed because a spread voice may lie 0.5 beyond the edge.
    const float angle = (std::clamp(pan, -1.0f, 1.0f) + 1) * kPi / 4;
    const float left = std::cos(angle), right = std::sin(angle);
    voice.Play(volume, [&, at = first % samples.size()](float value) mutable {
      Sample& to = samples[at];
      if (++at == samples.size()) at = 0;
      to.left += value * left;
      to.right += value * right;
    });
  }

  const SoundPlan& plan;
  std::vector<Sample> samples;
  uint32_t voices = 0;
};

}  // namespace

size_t SoundPlan::FrameCount() const {
  float beats = 0;
  for (const Track& track : tracks)
    beats = std::max(beats, track.delay + float(track.notes.steps) * track.step);
  return size_t(beats * beat * kRate);
}

Clip Render(const SoundPlan& plan) {
  Recording recording(plan);
  for (const Track& track : plan.tracks) recording.Play(track);
  recording.AddEcho();
  return recording.Finish();
}

}  // namespace engine::audio
