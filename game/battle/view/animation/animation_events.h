#pragma once
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/tasks.h"

// Skills act at moments of their animations: a skeleton raises a named event, the unit notes it, the task
// that waits for it is completed, and in the next frame its skill runs what was to be done.
namespace Tovaru::Game::Components {

// A skill's wait for one event.
class EventTask {
 public:
  EventTask(int32_t id, AnimationType aniKey, std::string eventKey)
      : id(id), aniKey(aniKey), eventKey(std::move(eventKey)) {}

  bool IsWaiting() const { return !completeInfo && !isCanceled; }
  void Complete(Vec3 point) {  // once
    if (IsWaiting()) completeInfo = AniEventInfo{point, id, aniKey};
  }
  void CancelEvent() { isCanceled = !completeInfo; }  // what has happened has happened

  const int32_t id;
  const AnimationType aniKey;
  const std::string eventKey;  // any event that has this in its name
  std::optional<AniEventInfo> completeInfo;
  bool isCanceled = false;
};

}  // namespace Tovaru::Game::Components

namespace Tovaru::Game::Animation {

struct UnitViewState;

// The named events of a unit's animations in this frame, in their order.
struct AnimationEvent {
  std::vector<std::pair<AnimationType, std::string>> eventDatas;
};

// Skeletons keep what happens to them while they are advanced on other threads. This tells it, afterwards, to
// the unit's state and to all who listen to the unit.
class EventListenerAdaptorContainer {
 public:
  EventListenerAdaptorContainer() = default;
  explicit EventListenerAdaptorContainer(UnitViewState& view);
  void UpdateEvent() const;

 private:
  struct Adaptor;
  std::shared_ptr<Adaptor> adaptor;
};

struct EventSenderGroupAdapter {  // on a unit whose skeleton's events count for others too
  std::vector<Entity> entitiesListener;
};

}  // namespace Tovaru::Game::Animation
