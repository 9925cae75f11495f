#pragma once
#include "engine/core/event.h"
#include "engine/skeletal/skeleton.h"

namespace engine::skeletal {

// One animation that plays, or waits, on a track.
struct TrackEntry {
  float Time() const { return time; }  // within the animation
  bool IsComplete() const { return loops > 0; }

  std::shared_ptr<const Animation> animation;
  int32_t track = 0;
  bool loop = false;
  float timeScale = 1;
  float alpha = 1;  // how much of it shows over what lies below
  float mix = 0;    // seconds over which the one before it fades into it

  // Told beside the listeners of the animation state.
  std::function<void(const struct TrackEvent&)> onEvent;

 private:
  friend class AnimationState;
  float time = 0;
  float heard = -1;  // events up to this time have been told
  float shown = 0;   // seconds since it began
  int32_t loops = 0;
};

enum class TrackMoment : int32_t {
  Start,      // it became its track's current one
  Interrupt,  // another one took its place and fades it out
  End,        // it shows no more
  Dispose,    // it is let go; also what was still waiting
  Complete,   // it reached its end, for a looping one at each loop
  Event,      // a named moment of the animation
};

struct TrackEvent {
  TrackMoment moment = TrackMoment::Event;
  std::shared_ptr<TrackEntry> entry;
  const Animation::Event* event = nullptr;  // with TrackMoment::Event only
};

// Plays animations on numbered tracks; a higher track shows over the lower ones.
//   state.Play(0, "attack_1");
//   state.Queue(0, "idle_1", true);
// What happens is kept, and told in order when Deliver is called: Advance may run on any thread, the rest
// belongs to the main thread.
class AnimationState {
 public:
  // Forgets everything that plays, without telling. Listeners stay.
  void Reset(std::shared_ptr<const SkeletonData> data);

  // An animation that the skeleton does not have is logged and plays as a short pause, so that whoever waits
  // for its end goes on.
  std::shared_ptr<TrackEntry> Play(int32_t track, std::string_view animation, bool loop = false);
  // After what plays or waits there already; a looping one ends with its current loop.
  std::shared_ptr<TrackEntry> Queue(int32_t track, std::string_view animation, bool loop = false);
  void Stop(int32_t track, float seconds = 0);  // fades it out
  std::shared_ptr<TrackEntry> Current(int32_t track) const;

  float timeScale = 1;
  void Advance(float seconds);
  void Apply(Skeleton& skeleton);  // lets the skeleton take the pose of this moment

  void Deliver();
  const Event<const TrackEvent&>& OnEvent() const { return listeners; }
  bool IsChanged() const { return changed; }  // since it was last applied

 private:
  using Entry = std::shared_ptr<TrackEntry>;
  struct Track {
    std::vector<Entry> playing;  // the current one last, before it those that fade out
    std::vector<Entry> waiting;
  };
  Track& TrackAt(int32_t index);
  Entry Make(int32_t track, std::string_view animation, bool loop) const;
  void Begin(Track& track, Entry entry);
  void Run(Track& track, float seconds);
  bool IsOver(const Entry& entry, bool nextWaits, float& seconds);
  void Hear(const Entry& entry);
  void DropFaded(Track& track);
  void Tell(TrackMoment moment, const Entry& entry, const Animation::Event* event = nullptr);
  void Show(const Track& track, const Posture& own);

  std::shared_ptr<const SkeletonData> data;
  std::vector<Track> tracks;
  std::vector<TrackEvent> kept;
  EventSource<const TrackEvent&> listeners;
  Posture result, below, single;  // kept between frames, so that posing allocates nothing
  bool delivering = false;
  bool changed = false;
};

}  // namespace engine::skeletal
