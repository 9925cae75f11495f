/*
 * Adds up what all sources play and keeps the sum within what a sample can hold. With open
 * speakers, the device's thread pulls frames through Mix; without them, Step moves the sources on
 * by the time of each game frame. In both cases Step collects the voices that have ended. The
 * mutex stands between the two threads, so whatever changes the list of sources, their voices or a
 * gain must hold it.
 */
#include "engine/audio/mixer.h"

#include <SDL.h>

#include "engine/audio/source.h"
#include "engine/core/clock.h"
#include "engine/core/geometry.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/core/workers.h"
#include "engine/data/content.h"

namespace engine::audio {

namespace {

constexpr float kLoudest = 31000;       // of what a sample can hold
// The gap to full loudness shrinks to about a third in 5000 frames, a tenth of a second.
constexpr float kRecovery = 0.0002f;    // share of the way back to full loudness that one frame makes
// Added, not multiplied: a full fade takes 1000 frames, about 21 milliseconds.
constexpr float kFrameOfRest = 0.001f;  // share of the way to silence, and back, that one frame makes
constexpr uint16_t kDeviceFrames = 1024;
constexpr float kSecondsBetweenTries = 3;

// -20 decibels give 0.1, and kSilence gives exactly 0 instead of 0.0001.
float GainOf(float decibels) { return decibels <= Mixer::kSilence ? 0 : std::pow(10.0f, decibels / 20); }

MixerPlan PlanOfContent() {
  Content& content = The<Content>();
  return content.Has("config/mixer.json") ? content.ReadRecord<MixerPlan>("config/mixer.json") : MixerPlan();
}

}  // namespace

// Holds an open device together with SDL's audio subsystem. Failure to open shows in IsOpen, not
// as an exception, and leaves nothing for the destructor to undo. The device is silent until
// Begin.
class Mixer::Speakers {
 public:
  explicit Speakers(Mixer& mixer) {
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return;
    SDL_AudioSpec wanted{};
    wanted.freq = Clip::kRate;
    wanted.format = AUDIO_S16SYS;
    wanted.channels = 2;
    wanted.samples = kDeviceFrames;
    // The callback keeps this bare pointer, so the device must be closed before the mixer's
    // members go.
    wanted.userdata = &mixer;
    wanted.callback = [](void* to, Uint8* bytes, int size) {
      static_cast<Mixer*>(to)->Mix(
          {reinterpret_cast<Clip::Frame*>(bytes), size_t(size) / sizeof(Clip::Frame)});
    };
    // As no changes to the format are allowed, SDL converts for the device itself, and the
    // callback can count on Clip::Frame.
    device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (device == 0) SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }
  ~Speakers() {
    if (device == 0) return;
    SDL_CloseAudioDevice(device);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }
  bool IsOpen() const { return device != 0; }
  bool IsLost() const { return SDL_GetAudioDeviceStatus(device) == SDL_AUDIO_STOPPED; }
  void Begin() { SDL_PauseAudioDevice(device, 0); }

 private:
  SDL_AudioDeviceID device = 0;
};

Mixer::Mixer() : Mixer(PlanOfContent()) {}

Mixer::Mixer(MixerPlan plan) {
  for (MixerPlan::Group& group : plan.groups) groups.push_back({group, GainOf(group.decibels)});
  bag += The<Loop>().On(Phase::Answers, [this] { Step(); });
}

Mixer::~Mixer() {
  // The device goes first, since its callback walks through the sources. Sources that outlive the
  // mixer then find a null pointer, which their Lock allows for.
  speakers = nullptr;
  for (Source* source : sources) source->mixer = nullptr;
}

void Mixer::OpenSpeakers() {
  if (speakers) return;
  auto opened = std::make_shared<Speakers>(*this);
  if (!opened->IsOpen()) {
    LogWarning(std::string("There is no sound: ") + SDL_GetError());
    return;
  }
  // Without its server, the sound would go to the bare device next time, and keep the server from it.
  SDL_SetHint(SDL_HINT_AUDIODRIVER, SDL_GetCurrentAudioDriver());
  speakers = std::move(opened);
  speakers->Begin();
  Loop& loop = The<Loop>();
  bag += loop.OnPause().Subscribe([this] { Rest(true); });
  bag += loop.OnResume().Subscribe([this] { Rest(false); });
  bag += loop.OnQuit().Subscribe([this] { Rest(true); });
}

void Mixer::Rest(bool on) {
  const std::lock_guard lock(mutex);
  rests = on;
}

// A worker does it, as a sound server that is just starting takes its time to answer.
Task<> Mixer::ReopenSpeakers() {
  // With the member empty, Step lets time go by without the device, and does not notice the same
  // loss again.
  std::shared_ptr<Speakers> lost = std::move(speakers);
  while (true) {
    auto opened = co_await OnWorker([this, lost = std::move(lost)]() mutable {
      // The lost device is closed before another is opened, and here, so that the game does not
      // wait for that either.
      lost = nullptr;
      auto next = std::make_shared<Speakers>(*this);
      SDL_TLSCleanup();  // or the words for its failure would stay with this thread
      return next;
    });
    if (opened->IsOpen()) {
      speakers = std::move(opened);
      speakers->Begin();
      co_return;
    }
    co_await DelayUnscaled(kSecondsBetweenTries);
  }
}

// Several groups may share a level, and all of them follow it. The lock is needed as Mix reads the
// gains on the device's thread.
bool Mixer::SetLevel(std::string_view level, float decibels) {
  const std::lock_guard lock(mutex);
  bool isFound = false;
  for (Group& group : groups) {
    if (group.plan.level != level) continue;
    group.plan.decibels = decibels;
    group.gain = GainOf(decibels);
    isFound = true;
  }
  return isFound;
}

std::optional<float> Mixer::Level(std::string_view level) const {
  for (const Group& group : groups) {
    if (group.plan.level == level) return group.plan.decibels;
  }
  return std::nullopt;
}

size_t Mixer::FindGroup(std::string_view name) const {
  auto at = std::find_if(groups.begin(), groups.end(), [&](auto& group) { return group.plan.name == name; });
  // For an unknown name this is the number of groups, an index out of range that Mix plays at a
  // gain of 1.
  return size_t(at - groups.begin());
}

void Mixer::Mix(std::span<Clip::Frame> frames) {
  const std::lock_guard lock(mutex);
  // Only when the fade is done are the sources left alone, so they go on later from where they
  // stopped.
  if (rests && presence == 0) return std::fill(frames.begin(), frames.end(), Clip::Frame());
  samples.assign(frames.size(), {});
  for (Source* source : sources)
    source->Mix(samples, source->group < groups.size() ? groups[source->group].gain : 1);
  for (size_t i = 0; i < frames.size(); ++i) {
    const Sample& sample = samples[i];
    const float loudness = std::max(std::abs(sample.left), std::abs(sample.right));
    // It recovers slowly but gives way at once, so that no frame gets above kLoudest. A loudness
    // of 62000 sets the limit to 0.5 and comes out as 31000. The louder side decides for both,
    // which keeps the balance between left and right.
    limit += (1 - limit) * kRecovery;
    if (loudness * limit > kLoudest) limit = kLoudest / loudness;
    presence = Clamp01(presence + (rests ? -kFrameOfRest : kFrameOfRest));
    frames[i] = {int16_t(sample.left * limit * presence), int16_t(sample.right * limit * presence)};
  }
}

void Mixer::Step() {
  if (speakers && speakers->IsLost()) ReopenSpeakers().Forget();
  if (!speakers) {
    // Only whole frames are passed on and the rest is carried over: 480.48 frames pass as 480, and
    // 0.48 is added next time. Without this, the sound would fall behind the game's clock.
    due += double(The<Clock>().UnscaledDelta()) * Clip::kRate;
    const double frames = std::floor(due);
    due -= frames;
    const std::lock_guard lock(mutex);
    for (Source* source : sources) source->Pass(frames);
  }
  // Clips may be big: they are freed here, not while the device waits.
  std::vector<Asset<Clip>> ended;  // outlives the lock
  const std::lock_guard lock(mutex);
  for (Source* source : sources) source->TakeEnded(ended);
}

}  // namespace engine::audio
