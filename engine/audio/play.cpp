/*
 * Loads a sound of the interface by its name and plays it through one shared source, which
 * outlives the call. Empty names and names without a sound are ignored.
 */
#include "engine/audio/play.h"

#include "engine/audio/source.h"

namespace engine::audio {

namespace {

struct InterfaceSounds {
  Source source{"sounds"};
  std::map<std::string, Asset<Clip>> kept;
};

Task<> PlayWhenLoaded(std::string name) {
  Asset<Clip> clip = co_await The<Assets<Clip>>().Load(name);
  InterfaceSounds& sounds = The<InterfaceSounds>();
  sounds.kept[name] = clip;
  sounds.source.PlayOnce(clip);
}

}  // namespace

void PlaySound(const std::string& name) {
  if (!name.empty() && The<Assets<Clip>>().Exists(name)) PlayWhenLoaded(name).Forget();
}

}  // namespace engine::audio
