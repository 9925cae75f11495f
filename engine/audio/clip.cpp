/*
 * Turns the name of a sound into a Clip. A WAV file is decoded and converted to 16-bit stereo at
 * Clip::kRate; a JSON file is read as a SoundPlan and rendered, or only measured when nobody hears
 * the run. DeclareSounds hands these steps to the asset store as functions, and the flag that
 * LoadSoundsAsSilence clears is looked up at each load.
 */
#include "engine/audio/clip.h"

#include <SDL.h>

#include "engine/audio/synthesiser.h"
#include "engine/core/log.h"
#include "engine/data/content.h"

namespace engine::audio {

Clip ReadWav(std::string_view bytes) {
  SDL_AudioSpec format;
  Uint8* samples = nullptr;
  Uint32 size = 0;
  if (!SDL_LoadWAV_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), 1, &format, &samples, &size)) {
    throw std::runtime_error(std::string("This is no WAV file that can be read: ") + SDL_GetError());
  }
  std::unique_ptr<Uint8, decltype(&SDL_FreeWAV)> loaded(samples, SDL_FreeWAV);
  // This output format has the same layout as Clip::Frame, so the converted bytes can be copied
  // straight into frames.
  std::unique_ptr<SDL_AudioStream, decltype(&SDL_FreeAudioStream)> stream(
      SDL_NewAudioStream(format.format, format.channels, format.freq, AUDIO_S16SYS, 2, Clip::kRate),
      SDL_FreeAudioStream);
  // The flush makes the stream give out the last samples, which its resampler may otherwise hold
  // back.
  if (!stream || SDL_AudioStreamPut(stream.get(), samples, int(size)) != 0 ||
      SDL_AudioStreamFlush(stream.get()) != 0) {
    throw std::runtime_error(std::string("This WAV file cannot be converted: ") + SDL_GetError());
  }
  Clip clip;
  // The stream counts bytes and a frame has four, so 192000 bytes become 48000 frames, one second.
  clip.frames.resize(size_t(SDL_AudioStreamAvailable(stream.get())) / sizeof(Clip::Frame));
  SDL_AudioStreamGet(stream.get(), clip.frames.data(), int(clip.frames.size() * sizeof(Clip::Frame)));
  return clip;
}

namespace {

struct Hearing {
  bool isHeard = true;
};

// Has the same Count and Length as the rendered clip would, so playing it takes as long.
Clip SilenceFor(const SoundPlan& plan) { return {.unheard = plan.FrameCount(), .loops = plan.loops}; }

std::shared_ptr<Clip> Load(const Content& content, const std::string& name, bool isHeard) {
  const std::string path = "sound/" + name;
  if (content.Has(path + ".wav")) {
    auto clip = std::make_shared<Clip>(ReadWav(content.Read(path + ".wav")));
    clip->name = name;
    return clip;
  }
  Reading reading(true);
  SoundPlan plan;
  ReadInto(Json::ParseContent(content.Read(path + ".json")), plan, reading);
  auto clip = std::make_shared<Clip>(isHeard ? Render(plan) : SilenceFor(plan));
  clip->name = name;
  // A fault in the plan does not stop the load: the clip carries the messages until finish logs
  // them.
  for (const Fault& fault : reading.faults) {
    clip->faults.push_back(path + ".json:" + std::to_string(fault.line) + ": " + fault.message);
  }
  return clip;
}

}  // namespace

void LoadSoundsAsSilence() { The<Hearing>().isHeard = false; }

void DeclareSounds() {
  const Content& content = The<Content>();
  const Hearing& hearing = The<Hearing>();
  The<Assets<Clip>>().SetSource(
      {.exists =
           [&](const std::string& name) {
             return content.Has("sound/" + name + ".json") || content.Has("sound/" + name + ".wav");
           },
       .load = [&](const std::string& name) { return Load(content, name, hearing.isHeard); },
       .finish =
           [](Clip& clip) {
             for (const std::string& fault : clip.faults) LogError(fault);
           }});
}

}  // namespace engine::audio
