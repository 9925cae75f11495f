/*
 * Turns playing animations into one posture and a list of news. Play and Queue put entries on
 * tracks; Advance moves their clocks, hands over to waiting entries and drops those that have
 * faded; Apply starts from the skeleton's own posture, lays the tracks over it in rising order and
 * passes the result to Skeleton::Stand. News goes through Tell into `kept`, and listeners hear it
 * only in Deliver. An entry whose animation has an empty name is a fade to nothing: it takes part
 * in mixing, but Tell and Current pass over it.
 */
#include "engine/skeletal/animation_state.h"

#include "engine/core/log.h"

namespace engine::skeletal {
namespace {

constexpr float kPause = 0.3f;  // plays instead of an animation that is missing

// Needs at least one key, sorted by time; outside their range the first or last value holds. The
// later key's curve shapes the way to it, and a negative one other than kStepped means a straight
// line: with 0 at 0 s and 90 at 1 s, time 0.5 gives 45.
template <class T>
T Sample(const std::vector<Animation::Key<T>>& keys, float time, const std::vector<Curve>& curves) {
  if (time <= keys.front().time) return keys.front().value;
  for (size_t i = 1; i < keys.size(); ++i) {
    const auto &from = keys[i - 1], &to = keys[i];
    // Past this line from.time <= time < to.time holds, so the division below never meets two keys
    // at the same time.
    if (time >= to.time) continue;
    if (to.curve == Animation::kStepped) return from.value;
    const float share = (time - from.time) / (to.time - from.time);
    return Lerp(from.value, to.value, to.curve < 0 ? share : curves[size_t(to.curve)].At(share));
  }
  return keys.back().value;
}

// The last key that has been reached.
template <class T>
const T* Latest(const std::vector<Animation::Key<T>>& keys, float time) {
  const T* latest = nullptr;
  for (auto& key : keys) {
    if (key.time > time) break;
    latest = &key.value;
  }
  return latest;
}

// Lets an animation change what lies below it. Its keys are changes to the skeleton's own pose.
void Overlay(const Animation& animation, float time, float share, const Posture& own, Posture& posture) {
  // Pictures and draw order below are taken whole at whatever share, so an entry at share 0 has to
  // leave here or it would still switch them.
  if (share <= 0) return;
  for (auto& line : animation.moves) {
    Vec2& at = posture.bones[size_t(line.target)].at;
    at = Lerp(at, own.bones[size_t(line.target)].at + Sample(line.keys, time, animation.curves), share);
  }
  for (auto& line : animation.turns) {
    float& turn = posture.bones[size_t(line.target)].turn;
    turn = Lerp(turn, own.bones[size_t(line.target)].turn + Sample(line.keys, time, animation.curves), share);
  }
  for (auto& line : animation.scales) {
    Vec2& scale = posture.bones[size_t(line.target)].scale;
    scale =
        Lerp(scale, own.bones[size_t(line.target)].scale * Sample(line.keys, time, animation.curves), share);
  }
  for (auto& line : animation.colors) {
    Color& color = posture.slots[size_t(line.target)].color;
    color =
        Lerp(color, own.slots[size_t(line.target)].color * Sample(line.keys, time, animation.curves), share);
  }
  for (auto& line : animation.shows) {
    if (auto* shows = Latest(line.keys, time)) posture.slots[size_t(line.target)].shows = *shows;
  }
  if (auto* order = Latest(animation.orders, time)) posture.order = order;
}

// Moves `from` towards `to`; pictures and draw order are those of `to` at once.
void Mix(Posture& from, const Posture& to, float share) {
  for (size_t i = 0; i < from.bones.size(); ++i) {
    Pose& pose = from.bones[i];
    pose.at = Lerp(pose.at, to.bones[i].at, share);
    // From 350 to 10 the remainder is 20, not -340, so half way is 360.
    pose.turn += std::remainder(to.bones[i].turn - pose.turn, 360.0f) * share;  // the short way round
    pose.scale = Lerp(pose.scale, to.bones[i].scale, share);
  }
  for (size_t i = 0; i < from.slots.size(); ++i) {
    from.slots[i].color = Lerp(from.slots[i].color, to.slots[i].color, share);
    from.slots[i].shows = to.slots[i].shows;
  }
  from.order = to.order;
}

}  // namespace

void AnimationState::Reset(std::shared_ptr<const SkeletonData> shared) {
  data = std::move(shared);
  tracks.clear();
  kept.clear();
  changed = true;
}

AnimationState::Track& AnimationState::TrackAt(int32_t index) {
  if (tracks.size() <= size_t(index)) tracks.resize(size_t(index) + 1);
  return tracks[size_t(index)];
}

AnimationState::Entry AnimationState::Make(int32_t track, std::string_view name, bool loop) const {
  auto entry = std::make_shared<TrackEntry>();
  entry->animation = data ? data->FindAnimation(name) : nullptr;
  if (!entry->animation) {
    LogWarning("The skeleton " + (data ? data->name : "(none)") + " has no animation " + std::string(name));
    auto pause = std::make_shared<Animation>();
    pause->name = name;
    pause->length = kPause;
    entry->animation = std::move(pause);
  }
  entry->track = track;
  entry->loop = loop;
  entry->mix = entry->animation->mix;
  return entry;
}

AnimationState::Entry AnimationState::Play(int32_t index, std::string_view animation, bool loop) {
  Entry entry = Make(index, animation, loop);
  Track& track = TrackAt(index);
  // Waiting entries go before the new one begins, so their Dispose is told ahead of its Start.
  for (const Entry& dropped : std::exchange(track.waiting, {})) Tell(TrackMoment::Dispose, dropped);
  Begin(track, entry);
  return entry;
}

AnimationState::Entry AnimationState::Queue(int32_t index, std::string_view animation, bool loop) {
  Track& track = TrackAt(index);
  if (track.playing.empty()) return Play(index, animation, loop);
  track.waiting.push_back(Make(index, animation, loop));
  return track.waiting.back();
}

void AnimationState::Stop(int32_t index, float seconds) {
  Track& track = TrackAt(index);
  if (track.playing.empty()) return;
  for (const Entry& dropped : std::exchange(track.waiting, {})) Tell(TrackMoment::Dispose, dropped);
  auto nothing = std::make_shared<TrackEntry>();  // an animation without keys; nothing is told of it
  nothing->animation = std::make_shared<Animation>();
  nothing->track = index;
  nothing->mix = seconds;
  Begin(track, std::move(nothing));
  // With 0 seconds the fade is over already, and the track is emptied here rather than at the next
  // Advance.
  DropFaded(track);
}

AnimationState::Entry AnimationState::Current(int32_t track) const {
  if (track < 0 || size_t(track) >= tracks.size() || tracks[size_t(track)].playing.empty()) return nullptr;
  const Entry& current = tracks[size_t(track)].playing.back();
  return current->animation->name.empty() ? nullptr : current;
}

void AnimationState::Tell(TrackMoment moment, const Entry& entry, const Animation::Event* event) {
  if (!entry->animation->name.empty()) kept.push_back({moment, entry, event});
}

void AnimationState::Begin(Track& track, Entry entry) {
  if (!track.playing.empty()) {
    Tell(TrackMoment::Interrupt, track.playing.back());
  } else if (entry->track == 0) {
    entry->shown = entry->mix;  // nothing lies below that it could grow out of
  }
  Tell(TrackMoment::Start, entry);
  track.playing.push_back(std::move(entry));
  changed = true;
}

void AnimationState::Hear(const Entry& entry) {
  for (auto& event : entry->animation->events) {
    // The span is open at `heard` and closed at `time`, so no event is told twice in one pass, and
    // the initial -1 lets one at 0 through.
    if (event.time > entry->heard && event.time <= entry->time) Tell(TrackMoment::Event, entry, &event);
  }
  entry->heard = entry->time;
}

// Plays an entry on. True when it has ended and the next one's turn has come, with the seconds that are left
// for it.
bool AnimationState::IsOver(const Entry& entry, bool nextWaits, float& seconds) {
  if (entry->IsComplete() && !entry->loop) return nextWaits;  // holds its last pose
  const float length = entry->animation->length;
  float step = seconds * entry->timeScale;
  // Runs once even for a step of 0, so that Advance(0) tells events at 0. The length test at the
  // bottom keeps a looping animation of length 0 from going round forever.
  do {
    const float from = entry->time;
    entry->time = std::min(from + step, length);
    step -= entry->time - from;
    Hear(entry);
    if (entry->time < length) return false;
    ++entry->loops;
    Tell(TrackMoment::Complete, entry);
    if (nextWaits) {
      // Back from the animation's clock to the track's: at timeScale 2, 1 second on a length of 1
      // leaves a step of 1, which is 0.5 seconds for the next entry.
      seconds = entry->timeScale > 0 ? step / entry->timeScale : 0;
      return true;
    }
    if (!entry->loop) return false;
    entry->time = 0;
    entry->heard = -1;
  } while (step > 0 && length > 0);
  return false;
}

void AnimationState::Run(Track& track, float seconds) {
  // Done before the loop below, so that an entry displaced there is not moved twice in one call.
  for (size_t i = 0; i + 1 < track.playing.size(); ++i) {  // what fades out plays on, but silently
    TrackEntry& fading = *track.playing[i];
    const float length = fading.animation->length, time = fading.time + seconds * fading.timeScale;
    fading.time = fading.loop && length > 0 ? std::fmod(time, length) : std::min(time, length);
  }
  while (true) {
    const Entry current = track.playing.back();
    // Fades run on the track's seconds; the entry's own timeScale does not stretch them.
    current->shown += seconds;
    if (!IsOver(current, !track.waiting.empty(), seconds)) break;
    Entry next = std::move(track.waiting.front());
    track.waiting.erase(track.waiting.begin());
    Begin(track, std::move(next));
  }
  DropFaded(track);
}

void AnimationState::DropFaded(Track& track) {
  const TrackEntry& current = *track.playing.back();
  if (current.shown < current.mix) return;
  // A nameless entry has nothing to show once its fade is done, so it goes as well and the track
  // becomes empty.
  const size_t faded = current.animation->name.empty() ? track.playing.size() : track.playing.size() - 1;
  for (size_t i = 0; i < faded; ++i) {
    Tell(TrackMoment::End, track.playing[i]);
    Tell(TrackMoment::Dispose, track.playing[i]);
  }
  track.playing.erase(track.playing.begin(), track.playing.begin() + ptrdiff_t(faded));
}

void AnimationState::Advance(float seconds) {
  for (Track& track : tracks) {
    if (!track.playing.empty()) Run(track, seconds * timeScale);
  }
  changed = true;
}

// The oldest entry goes straight onto the tracks below. Each later one is posed on a copy of what
// lies below and then mixed in, so bones that it has no keys for return to the lower tracks' pose
// instead of keeping the older entry's.
void AnimationState::Show(const Track& track, const Posture& own) {
  auto share = [](const TrackEntry& entry) {
    // A mix of 0 shows in full at once, without a division by it. The next line softens both ends:
    // a quarter of the time gives 0.25 * 0.25 * 2.5 = 0.156, half gives 0.5.
    const float share = entry.mix > 0 ? Clamp01(entry.shown / entry.mix) : 1;
    return share * share * (3 - 2 * share);
  };
  const TrackEntry& oldest = *track.playing.front();
  if (track.playing.size() > 1) below = result;
  Overlay(*oldest.animation, oldest.time, oldest.alpha * share(oldest), own, result);
  for (size_t i = 1; i < track.playing.size(); ++i) {
    const TrackEntry& entry = *track.playing[i];
    single = below;
    Overlay(*entry.animation, entry.time, entry.alpha, own, single);
    Mix(result, single, share(entry));
  }
}

void AnimationState::Apply(Skeleton& skeleton) {
  // Starting afresh each time keeps shares from piling up from frame to frame.
  result = skeleton.Own();
  for (const Track& track : tracks) {
    if (!track.playing.empty()) Show(track, skeleton.Own());
  }
  skeleton.Stand(result);
  changed = false;
}

void AnimationState::Deliver() {
  if (delivering) return;  // asked from inside a listener; its news come next anyway
  delivering = true;
  while (!kept.empty()) {
    // Taken out before listeners are called, because they may call Play, which appends to `kept`
    // and can move its elements.
    const TrackEvent next = std::move(kept.front());
    kept.erase(kept.begin());
    try {
      // A copy, so a listener may replace its own onEvent while it runs.
      if (auto told = next.entry->onEvent) told(next);
    } catch (...) {
      LogCaught("A listener of an animation failed");
    }
    listeners.Raise(next);
  }
  delivering = false;
}

}  // namespace engine::skeletal
