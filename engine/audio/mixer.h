#pragma once
#include <mutex>

#include "engine/audio/clip.h"
#include "engine/core/event.h"
#include "engine/core/task.h"

namespace engine::audio {

class Source;

// Sources play into groups, each with a loudness that the game knows by a name of its own.
struct MixerPlan {
  struct Group {
    std::string name;    // as sources say it
    std::string level;   // as the game says it: The<Mixer>().SetLevel("MusicVolume", -10)
    float decibels = 0;  // until the game says otherwise

    static void Fields(auto& self, auto& field) {
      field("name", self.name, {.required = true});
      field("level", self.level, {.required = true});
      field("decibels", self.decibels, {.min = -80, .max = 20});
    }
  };
  std::vector<Group> groups;

  static void Fields(auto& self, auto& field) { field("groups", self.groups, {.required = true}); }
};

// Mixes everything that sounds. Time goes by the frames of the game, in silence, until OpenSpeakers.
class Mixer {
 public:
  static constexpr float kSilence = -80;  // decibels at which nothing is left

  Mixer();  // with the groups of content/config/mixer.json
  explicit Mixer(MixerPlan plan);
  ~Mixer();

  // From now on it is heard, and goes by the device's own time. Without a device it stays as it was; one that
  // is lost later, like when the sound server starts anew, is asked for again.
  void OpenSpeakers();

  bool SetLevel(std::string_view level, float decibels);  // false when there is no such level
  std::optional<float> Level(std::string_view level) const;

  // The next frames of everything. Called by the device.
  void Mix(std::span<Clip::Frame> frames);

 private:
  friend class Source;
  struct Group {
    MixerPlan::Group plan;
    float gain = 1;
  };
  struct Sample {
    float left = 0, right = 0;
  };
  class Speakers;

  size_t FindGroup(std::string_view name) const;
  void Rest(bool on);
  void Step();
  Task<> ReopenSpeakers();

  mutable std::mutex mutex;  // the device asks from a thread of its own
  std::vector<Group> groups;
  std::vector<Source*> sources;
  std::vector<Sample> samples;
  float limit = 1;     // by how much everything is turned down, so that a throng does not crackle
  bool rests = false;  // like the game; then time stands still here, too
  float presence = 1;  // fades out before a rest and in after it, as a sudden end clicks
  double due = 0;      // part of a frame that the game's frames have not used up yet
  Bag bag;
  std::shared_ptr<Speakers> speakers;  // ends first: it calls Mix
};

}  // namespace engine::audio
