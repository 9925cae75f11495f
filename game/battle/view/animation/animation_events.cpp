/*
 * Carries what skeletons report to the unit's current state and to the skills that wait for it.
 * Both players of a view are subscribed to once; UpdateEvent has them deliver what they kept, and
 * a named event is noted in AnimationEvent on the unit and on its listeners. AnimationEventSystem
 * then completes the tasks that match and cancels those whose event can no longer come.
 * AnimationCancelSkillSystem cancels earlier, when the machine gives an animation up.
 */
#include "game/battle/view/animation/animation_events.h"

#include "foundation/assets/skeleton_points.h"
#include "game/battle/combat/units/battle_records.h"
#include "game/battle/ecs/game_systems.h"
#include "game/battle/view/animation/base_state.h"
#include "game/battle/view/animation/declare.h"

namespace Tovaru::Game::Animation {

using namespace Components;

namespace {

void Tell(Entity unit, AnimationType playing, const engine::skeletal::TrackEvent& event) {
  if (!unit.IsAlive()) return;
  if (const StatesAdapter* current = CurrentStateOf(unit)) current->State().Hear(event);
  // Moments without a named event are heard by the state above but not noted for tasks.
  if (event.event) unit.Get<AnimationEvent>().eventDatas.emplace_back(playing, event.event->name);
}

void TellAll(Entity unit, const engine::skeletal::TrackEvent& event) {
  // Taken from the sender, so listeners note the event under its animation, whatever they play
  // themselves.
  const AnimationType playing = CurrentAnimationOf(unit);
  if (const auto* sender = unit.TryGet<EventSenderGroupAdapter>()) {
    for (Entity listener : sender->entitiesListener) Tell(listener, playing, event);
  }
  Tell(unit, playing, event);
}

}  // namespace

struct EventListenerAdaptorContainer::Adaptor {
  std::array<engine::Ref<engine::SkeletonPlayer>, 2> players;
  engine::Bag listening;
};

EventListenerAdaptorContainer::EventListenerAdaptorContainer(UnitViewState& view)
    : adaptor(std::make_shared<Adaptor>()) {
  adaptor->players = {view.skeletons[0].player, view.skeletons[1].player};
  for (const auto& player : adaptor->players) {
    // The callback holds the entity, not the view. The subscriptions are kept in the bag, which
    // copies of the container share.
    adaptor->listening += player->State().OnEvent().Subscribe(
        [unit = view.entity](const engine::skeletal::TrackEvent& event) { TellAll(unit, event); });
  }
}

void EventListenerAdaptorContainer::UpdateEvent() const {
  if (!adaptor) return;
  for (const auto& player : adaptor->players) {
    if (player) player->State().Deliver();
  }
}

namespace {

class AnimationEventSystem final : public System {
 public:
  std::string_view Name() const override { return "AnimationEventSystem"; }
  void Run() override {
    // Delivery comes first: a task completed here no longer waits, so the loop below leaves it
    // alone even if its animation ended in the same frame.
    for (auto unit : hearing) Deliver(unit, unit.Get<AnimationEvent>(), unit.Get<EventTaskListener>());
    for (auto unit : listening) {
      for (const auto& task : unit.Get<EventTaskListener>().eventsTasks) {
        if (task->IsWaiting() && !CanStillCome(unit, task->aniKey)) task->CancelEvent();
      }
    }
  }

 private:
  static void Deliver(Entity unit, const AnimationEvent& events, const EventTaskListener& listener) {
    const auto* skeleton = unit.TryGet<SkeletonPointsData>();
    for (const auto& [type, name] : events.eventDatas) {
      for (const auto& task : listener.eventsTasks) {
        if (task->aniKey != type || !SkeletonUtils::HasKey(name, task->eventKey)) continue;
        task->Complete(skeleton && skeleton->points ? skeleton->points->GetPosition("arm") : Vec2());
      }
    }
  }

  // An animation can be cut short or end without the event, and its skill must not wait for ever then.
  static bool CanStillCome(Entity unit, AnimationType type) {
    // View and machine are both asked because the view follows late: it may still play Attack when
    // the machine is already in Idle, or the machine may be bound for Attack before the view
    // enters it.
    auto plays = [&](Entity each) {
      return CurrentAnimationOf(each) == type || FSMSwitchService(each).IsBoundFor(ConvertToFSM(type));
    };
    const auto* group = unit.TryGet<GroupUnits>();
    return plays(unit) ||
           (group && std::any_of(group->relatedEntities.begin(), group->relatedEntities.end(), plays));
  }

  Filter<AnimationEvent, EventTaskListener, AnimationSystemEntity> hearing;
  Filter<EventTaskListener, AnimationSystemEntity> listening;
};

class AnimationCancelSkillSystem final : public System {
 public:
  std::string_view Name() const override { return "AnimationCancelSkillSystem"; }
  void Init() override { ListenTo(units); }
  void OnEntityAdded(Entity unit) override {
    // Moved out before the component goes. Removing it takes the unit out of the filter, so the
    // next abandonment is noticed as a new entry.
    const FSMOrders abandoned = std::move(unit.Get<AnimationCancelSkill>().cancelAnimation);
    unit.Remove<AnimationCancelSkill>();
    for (const FSMOrder& order : abandoned) CancelFirst(unit, ConvertToAnimation(order.state));
    const auto& view = unit.Get<UnitController>().animation;
    // Only the first order decides. Current() builds its order with isStack false, so giving up
    // just the state in force resets the view.
    if (view && !abandoned.empty() && !abandoned[0].isStack)
      view->TryResetCurrentAnimationState(ConvertToAnimation(abandoned[0].state));
  }

 private:
  static void CancelFirst(Entity unit, AnimationType type) {
    const auto* listener = unit.TryGet<EventTaskListener>();
    if (!listener) return;
    const auto& tasks = listener->eventsTasks;
    // One order gives up one task, the first in the list with that type.
    const auto at =
        std::find_if(tasks.begin(), tasks.end(), [&](const auto& task) { return task->aniKey == type; });
    if (at != tasks.end()) (*at)->CancelEvent();
  }

  Filter<AnimationSystemEntity, AnimationCancelSkill, UnitController> units;
};

}  // namespace

void DeclareAnimationEvents() {
  auto& systems = The<Systems::SystemTable>();
  systems.Add<AnimationCancelSkillSystem>("AnimationCancelSkillSystem");
  systems.Add<AnimationEventSystem>("AnimationEventSystem");
  systems.AddOneFrame<AnimationEvent>("AnimationEvent");
}

}  // namespace Tovaru::Game::Animation
