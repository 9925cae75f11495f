/*
 * Lets skills play animations and act on their events. PlayAnimationTask starts the animation once
 * and then asks its AnimationEventActionTasks on each Execute whether they are done. Those place
 * EventTasks in the invoker's EventTaskListener and run their actions when the tasks stop waiting.
 * Task and listener share each EventTask, so it has to leave both lists together. Cancel also
 * cancels the actions, whereas Reset readies the tasks for another run.
 */
#include "game/battle/view/animation/animation_actions.h"

#include "engine/core/numbers.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/view/animation/animation_machine.h"
#include "game/battle/view/animation/declare.h"

namespace Tovaru::Game::Components {

// ---- Waiting for an event ----

void AnimationEventActionTask::SetAnimationData(AnimationType type, bool isSubAnimation) {
  // PlayAnimationTask passes these on in OnCreated, before any Execute, because Subscribe builds
  // its EventTasks from them.
  aniKey = type;
  subAnimation = isSubAnimation;
}

// With a count of 1 the key stays bare, as "shot"; with 2 it becomes "shot-0" and "shot-1". The
// moment stands before the number, as in "shot-start-0". A count of 0 gives no keys, so there is
// nothing to wait for.
std::vector<std::string> AnimationEventActionTask::KeysOf(std::string_view moment) const {
  const std::string key = eventKey + std::string(moment);
  std::vector<std::string> keys;
  for (int32_t i = 0; i < count; ++i) keys.push_back(count == 1 ? key : key + "-" + std::to_string(i));
  return keys;
}

std::vector<std::string> AnimationEventActionTask::EventKeys() const {
  if (!startEndMode) return KeysOf("");
  std::vector<std::string> keys = KeysOf("-start");
  for (std::string& key : KeysOf("-end")) keys.push_back(std::move(key));
  return keys;
}

void AnimationEventActionTask::Subscribe(Entity invoker) {
  // Set before the early return below, so a skipped sub-animation is not tried again: its lists
  // stay empty and the next Execute reports it done.
  subscribed = true;
  if (subAnimation &&
      !Animation::FSMSwitchService(invoker).HasFSMAutoNextState(Animation::ConvertToFSM(aniKey)))
    return;  // it will not be played
  auto wait = [&](EventTasks& tasks, std::string_view moment) {
    for (std::string& key : KeysOf(moment)) {
      // The number is the place within its own list, so start and end tasks both count from 0.
      tasks.push_back(std::make_shared<EventTask>(int32_t(tasks.size()), aniKey, std::move(key)));
      invoker.Get<EventTaskListener>().eventsTasks.push_back(tasks.back());
    }
  };
  wait(startTasks, startEndMode ? "-start" : "");
  if (startEndMode) wait(endTasks, "-end");
}

// May be called twice in a row, as happens when a cancel is followed by a reset: the second call
// finds empty lists. The listener may already be gone, and then only the task's own lists are
// cleared.
void AnimationEventActionTask::Unsubscribe(Entity invoker) {
  subscribed = false;
  auto* listener = invoker.TryGet<EventTaskListener>();
  for (EventTasks* tasks : {&startTasks, &endTasks}) {
    for (const auto& task : std::exchange(*tasks, {})) {
      if (listener) std::erase(listener->eventsTasks, task);
    }
  }
}

// Each task leaves the lists before its action runs, as that may reset the whole skill.
template <class Action>
void AnimationEventActionTask::Update(EventTasks& tasks, Entity invoker, Action action) {
  // The search starts over after each action, because the action may have emptied this very list
  // and left any iterator invalid.
  while (true) {
    const auto at =
        std::find_if(tasks.begin(), tasks.end(), [](const auto& task) { return !task->IsWaiting(); });
    if (at == tasks.end()) return;
    // This copy keeps the EventTask alive once both lists have let go of it, as its completeInfo
    // is still needed.
    const auto task = *at;
    tasks.erase(at);
    if (auto* listener = invoker.TryGet<EventTaskListener>()) std::erase(listener->eventsTasks, task);
    // A task that ended without completeInfo is dropped without running anything, and so is one
    // whose invoker has died in the meantime.
    if (task->completeInfo && invoker.IsAlive()) action(*task->completeInfo);
  }
}

bool AnimationEventActionTask::Execute(Entity invoker, Entity skill, World& world) {
  if (!invoker.Has<UnitController>()) return true;
  // The first call only subscribes, so the task takes at least two calls, even when it has no keys
  // to wait for.
  if (!subscribed) {
    Subscribe(invoker);
    return false;
  }
  // Starts are handled before ends, so if both have come by the same call, the actions run first
  // and are cancelled after. The event's info sits on the invoker only while the actions run, for
  // them to read.
  Update(startTasks, invoker, [&](const AniEventInfo& info) {
    invoker.Replace(info);
    for (const auto& action : actions) action->Execute(invoker, skill, world);
    invoker.Remove<AniEventInfo>();
  });
  Update(endTasks, invoker, [&](const AniEventInfo&) {
    for (const auto& action : actions) action->Cancel(invoker, skill, world);
  });
  return startTasks.empty() && endTasks.empty();
}

// The actions are cancelled even if their event never came, so they must bear a Cancel without an
// Execute before it.
void AnimationEventActionTask::Cancel(Entity invoker, Entity skill, World& world) {
  for (const auto& action : actions) action->Cancel(invoker, skill, world);
  Unsubscribe(invoker);
}

void AnimationEventActionTask::Reset(Entity invoker, Entity skill, World& world) {
  Unsubscribe(invoker);
  actions.Reset(invoker, skill, world);
}

// ---- Playing ----

void PlayAnimationTask::OnCreated(const OverridesContainer& overrides) {
  // The container is a temporary; the tasks live on through the shared pointers in events.
  // Anything but an AnimationEvent is refused here, at creation, rather than in the middle of a
  // skill.
  for (const auto& task : ActionTasksContainer(animationEvents, overrides)) {
    auto event = std::dynamic_pointer_cast<AnimationEventActionTask>(task);
    if (!event) throw std::invalid_argument("Only an AnimationEvent can stand among animationEvents");
    event->SetAnimationData(aniKey, subAnimation);
    events.push_back(std::move(event));
  }
}

// A loop plays whole repeats, as many as come nearest to loopTime. With a length of 2 seconds, 7
// seconds are 3.5 repeats and become 4, while 5 seconds are 2.5 and become 2, as halves go to the
// even number. An animation without length plays once, which avoids dividing by zero.
int32_t PlayAnimationTask::CalcRepeatCount(const IUnitViewController& view) const {
  if (!loop) return repeatCount;
  const float length = view.GetAnimationDuration(aniKey);
  return length > 0 ? int32_t(engine::RoundHalfEven(loopTime / length)) : 1;
}

bool PlayAnimationTask::Execute(Entity invoker, Entity skill, World& world) {
  // Later calls skip this and only ask the events. An invoker without an animation view finishes
  // at once, since its events could never come.
  if (!animationStarted) {
    const auto* unit = invoker.TryGet<UnitController>();
    if (!unit || !unit->animation) return true;
    unit->animation->PlayAnimation(aniKey, CalcRepeatCount(*unit->animation), timeScale, subAnimation,
                                   forceAnimation, ignoreLastLoopTrack);
    animationStarted = true;
  }
  bool isDone = true;
  // With &= each event gets its Execute even when an earlier one is not done; && would leave the
  // later ones unsubscribed. Without events the task is done in the call that starts the
  // animation.
  for (const auto& event : events) isDone &= event->Execute(invoker, skill, world);
  return isDone;
}

void PlayAnimationTask::Cancel(Entity invoker, Entity skill, World& world) {
  const auto* unit = invoker.TryGet<UnitController>();
  // All that the dead have waiting is their death.
  if (unit && unit->animation && !IsDead(invoker)) unit->animation->ResetAnimationState(subAnimation);
  // The events cancel their actions first; the Reset after it clears animationStarted, so the task
  // can play again.
  for (const auto& event : events) event->Cancel(invoker, skill, world);
  Reset(invoker, skill, world);
}

// The view is left alone here, so an animation that is already playing goes on.
void PlayAnimationTask::Reset(Entity invoker, Entity skill, World& world) {
  animationStarted = false;
  for (const auto& event : events) event->Reset(invoker, skill, world);
}

namespace {

// The invoker faces its first selected target for as long as it stands.
class UpdateViewTargetTask final : public ActionTask {
 public:
  // Done in a single call, whatever it finds. If no selected target is alive, the view keeps the
  // target it had.
  bool Execute(Entity invoker, Entity skill, World&) override {
    const auto* selected = skill.TryGet<SelectedTargets>();
    const auto* unit = invoker.TryGet<UnitController>();
    if (!selected || !unit || !unit->view) return true;
    const auto first = std::find_if(selected->entities.begin(), selected->entities.end(),
                                    [](Entity target) { return target.IsAlive(); });
    if (first != selected->entities.end()) unit->view->SetTarget(*first);
    return true;
  }
};

}  // namespace
}  // namespace Tovaru::Game::Components

namespace Tovaru::Game::Animation {

// Gives the tasks the names under which they can be created. UpdateViewTargetTask is local to this
// source file, so it has to be registered here.
void DeclareAnimationActions() {
  using namespace Components;
  AddTask<PlayAnimationTask>("PlayAnimation");
  AddTask<AnimationEventActionTask>("AnimationEvent");
  AddTask<UpdateViewTargetTask>("UpdateViewTarget");
}

}  // namespace Tovaru::Game::Animation
