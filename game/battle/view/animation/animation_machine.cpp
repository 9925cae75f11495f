/*
 * Runs a state machine for each unit out of components on its entity. FSMSwitchService only leaves
 * requests, queues and tags there; the systems act on them. A return or a queue becomes a
 * FSMSwitchComponent, FSMSwitchSystem turns that into the new state and sets FSMProcessingCnt, and
 * the listener is asked each frame until it follows. While that count is there no further switch
 * is taken, so the order of the systems sets the pace.
 */
#include "game/battle/view/animation/animation_machine.h"

#include "game/battle/ecs/game_systems.h"
#include "game/battle/view/animation/declare.h"

namespace Tovaru::Game::Animation {

namespace {
// From Idle to Death both enums must list the same states in the same order, since a conversion
// only shifts the number. Init and SetSkin lie before Idle and have no animation.
constexpr int32_t kStatesWithoutAnimation = int32_t(FSMState::Idle) - int32_t(AnimationType::Idle);

void Append(FSMOrders& queue, const FSMOrders& orders) {
  queue.insert(queue.end(), orders.begin(), orders.end());
}
}  // namespace

FSMState ConvertToFSM(AnimationType type) {
  if (type < AnimationType::Idle || type > AnimationType::Death) return FSMState::X;
  return FSMState(int32_t(type) + kStatesWithoutAnimation);
}

AnimationType ConvertToAnimation(FSMState state) {
  if (state < FSMState::Idle || state > FSMState::Death) return AnimationType::None;
  return AnimationType(int32_t(state) - kStatesWithoutAnimation);
}

// When nine states are kept, a tenth pushes out the oldest, so the bottom need not stay the Idle
// that Init put there.
void FSMStack::Add(FSMState state) {
  if (states.size() == kMostStates) states.erase(states.begin());
  states.push_back(state);
}

// The state returned to stays on the stack: {Idle, Run, Attack} gives Run and leaves {Idle, Run}.
// A single state is never popped, so there is then nothing to return to.
std::optional<FSMState> FSMStack::TryPop() {
  if (states.size() < 2) return std::nullopt;
  states.pop_back();
  return states.back();
}

// ---- Asking ----

void FSMSwitchService::Init(IFSMListener& listener) const {
  if (!entity.IsAlive()) return;
  entity.Get<FSMStack>().Add(FSMState::Idle);
  entity.Replace(FSMStateComponent()).Replace(FSMProcessingListener{&listener}).Add<AnimationSystemEntity>();
}

// A waiting return is not overruled. If a switch is under way, the state it led to is given up,
// and the new request waits until FSMProcessingCnt is gone.
void FSMSwitchService::Request(FSMSwitchComponent request) const {
  if (!entity.IsAlive() || entity.Has<FSMReturn>()) return;
  if (entity.Has<FSMProcessingCnt>()) Abandon(Current());
  entity.Replace(request);
}

void FSMSwitchService::AddAutoNextState(const FSMOrders& orders) const {
  if (entity.IsAlive() && !orders.empty()) Append(entity.Get<FSMAutoNext>().orders, orders);
}

void FSMSwitchService::AddAutoPermanentNext(const FSMOrders& orders) const {
  if (entity.IsAlive() && !orders.empty()) Append(entity.Get<FSMAutoPermanentNext>().orders, orders);
}

void FSMSwitchService::RemoveAutoNextSwitch(bool isResetEvent) const {
  // Must come before the removal, because Waiting() reads the queue. It yields nothing unless a
  // switch is under way.
  if (isResetEvent) Abandon(Waiting());
  entity.Remove<FSMAutoNext>();
}

void FSMSwitchService::Reset() const {
  if (!entity.IsAlive() || entity.Has<FSMReset>()) return;
  // Both lists go into one Abandon, as a second call would replace the first one's component. The
  // waiting orders stand first, and the first order decides whether the view is reset.
  FSMOrders abandoned = Waiting();
  Append(abandoned, Current());
  Abandon(std::move(abandoned));
  entity.Add<FSMReset>();
}

void FSMSwitchService::Return() const {
  // A request already made goes before a return, just as Request() refuses while a return waits.
  if (!entity.IsAlive() || entity.Has<FSMSwitchComponent>() || entity.Has<FSMReturn>()) return;
  Abandon(Current());
  entity.Add<FSMReturn>();
}

void FSMSwitchService::Hold() const {
  if (entity.IsAlive()) entity.Add<FSMHoldTag>();
}

void FSMSwitchService::Continue() const {
  if (entity.IsAlive()) entity.Add<FSMContinueTag>();
}

bool FSMSwitchService::HasFSMAutoNextState(FSMState state) const {
  const auto* queue = entity.TryGet<FSMAutoNext>();
  return queue && std::any_of(queue->orders.begin(), queue->orders.end(),
                              [&](const FSMOrder& order) { return order.state == state; });
}

// The event system relies on this answer: a task is cancelled when neither the view nor the
// machine of its unit or group leads to its animation.
bool FSMSwitchService::IsBoundFor(FSMState state) const {
  const auto* now = entity.TryGet<FSMStateComponent>();
  const auto* request = entity.TryGet<FSMSwitchComponent>();
  return (now && now->currentState == state) || (request && request->to == state) ||
         HasFSMAutoNextState(state);
}

FSMOrders FSMSwitchService::Current() const {
  const auto* now = entity.TryGet<FSMStateComponent>();
  return now ? FSMOrders{{false, now->currentState}} : FSMOrders();
}

FSMOrders FSMSwitchService::Waiting() const {
  const auto* queue = entity.TryGet<FSMAutoNext>();
  return queue && entity.Has<FSMProcessingCnt>() ? queue->orders : FSMOrders();
}

void FSMSwitchService::Abandon(FSMOrders orders) const {
  if (!orders.empty()) entity.Replace(AnimationCancelSkill{std::move(orders)});
}

// ---- The machine, in the order in which it runs. So a queue gives a state every second frame at most. ----

namespace {

class FSMHoldSystem final : public System {
 public:
  std::string_view Name() const override { return "FSMHoldSystem"; }
  void Init() override { ListenTo(continuing); }
  void OnEntityAdded(Entity unit) override { unit.Remove<FSMHoldTag>().Remove<FSMContinueTag>(); }

 private:
  Filter<FSMHoldTag, FSMContinueTag> continuing;
};

class FSMReturnSystem final : public System {
 public:
  std::string_view Name() const override { return "FSMReturnSystem"; }
  void Run() override {
    for (auto unit : returning) {
      // The stack flag stays false, since the target is already on top and would otherwise be
      // there twice.
      if (const auto state = unit.Get<FSMStack>().TryPop()) unit.Replace(FSMSwitchComponent{.to = *state});
      unit.Remove<FSMReturn>();
    }
  }

 private:
  Filter<FSMStack, FSMReturn> returning{Exclude<FSMHoldTag, FSMSwitchComponent>()};
};

class FSMAutoNextSystem final : public System {
 public:
  std::string_view Name() const override { return "FSMAutoNextSystem"; }
  void Run() override {
    for (Entity unit : urgent) TakeFirst<FSMAutoPermanentNext>(unit);
    // A unit served by the loop above has a FSMSwitchComponent by now, which keeps it out of this
    // one, so it takes one state at a time.
    for (Entity unit : queued) TakeFirst<FSMAutoNext>(unit);
  }

 private:
  template <class Queue>
  static void TakeFirst(Entity unit) {
    FSMOrders& orders = unit.Get<Queue>().orders;
    if (!orders.empty()) {
      unit.Replace(FSMSwitchComponent{.to = orders[0].state, .stack = orders[0].isStack});
      orders.erase(orders.begin());
    }
    // An empty queue is not kept, so HasFSMAutoNext() means that something still waits. Of
    // {Attack, Idle} the first turn takes Attack, the second takes Idle and removes the component.
    if (orders.empty()) unit.Remove<Queue>();
  }

  Filter<FSMAutoPermanentNext, FSMStateComponent> urgent{
      Exclude<FSMProcessingCnt, FSMSwitchComponent, FSMHoldTag>()};
  Filter<FSMAutoNext, FSMStateComponent> queued{
      Exclude<FSMProcessingCnt, FSMSwitchComponent, FSMHoldTag, FSMAutoPermanentNext>()};
};

class FSMSwitchSystem final : public System {
 public:
  std::string_view Name() const override { return "FSMSwitchSystem"; }
  void Run() override {
    for (auto unit : switching) {
      const FSMSwitchComponent request = unit.Get<FSMSwitchComponent>();
      FSMStateComponent& state = unit.Get<FSMStateComponent>();
      const bool isFromAny = request.from == FSMState::X;
      // A request whose source does not fit is not dropped. It stays on the unit and holds back
      // both queues until the state fits or a newer request replaces it.
      if (!isFromAny && request.from != state.currentState) continue;
      // The right side is built from the old value first: Idle with a request for Run becomes
      // {Run, Idle}.
      state = {request.to, state.currentState};
      if (isFromAny && request.stack && !unit.Has<FSMReturn>()) unit.Get<FSMStack>().Add(request.to);
      unit.Replace(FSMProcessingCnt{1}).Remove<FSMSwitchComponent>();
    }
  }

 private:
  Filter<FSMStateComponent, FSMSwitchComponent> switching{Exclude<FSMHoldTag, FSMProcessingCnt>()};
};

// The view is not told: it goes on with what it plays until the next switch.
class FSMResetSystem final : public System {
 public:
  std::string_view Name() const override { return "FSMResetSystem"; }
  void Init() override { ListenTo(resetting); }
  void OnEntityAdded(Entity unit) override {
    unit.Replace(FSMStateComponent()).Replace(FSMStack{{FSMState::Init}});
    // A waiting FSMSwitchComponent stays, as does the permanent queue, so both still take effect
    // after the reset.
    unit.Remove<FSMProcessingCnt>().Remove<FSMAutoNext>().Remove<FSMHoldTag>().Remove<FSMReset>();
  }

 private:
  Filter<FSMStateComponent, FSMReset> resetting;
};

// Stands before FSMProcessingEventSystem, so a count that reaches 0 is only seen a frame later. A
// queued state switched to in frame 1 is cleared in frame 2 at the earliest, and the next one is
// taken in frame 3.
class FSMProcessingSystem final : public System {
 public:
  std::string_view Name() const override { return "FSMProcessingSystem"; }
  void Run() override {
    for (auto unit : processing) {
      if (unit.Get<FSMProcessingCnt>().listenerBusyCount == 0) unit.Remove<FSMProcessingCnt>();
    }
  }

 private:
  Filter<FSMProcessingCnt> processing;
};

class FSMProcessingEventSystem final : public System {
 public:
  std::string_view Name() const override { return "FSMProcessingEventSystem"; }
  void Run() override {
    for (auto unit : processing) {
      const auto [next, from] = unit.Get<FSMStateComponent>();
      const auto& listener = unit.Get<FSMProcessingListener>().listener;
      // A refusal leaves the count as it is, so the same switch is offered again next frame.
      // Without a listener it counts as followed.
      if (listener && !listener->TrySwitchState(next, from)) continue;
      // Looked up again because the listener may have removed it through ResetProcessing().
      if (auto* count = unit.TryGet<FSMProcessingCnt>()) --count->listenerBusyCount;
    }
  }

 private:
  Filter<FSMProcessingCnt, FSMProcessingListener, FSMStateComponent> processing;
};

}  // namespace

// FSMSwitchSystem comes after the return and queue systems so that it takes their requests in the
// same frame.
void DeclareAnimationMachine() {
  auto& systems = The<Systems::SystemTable>();
  systems.Add<FSMHoldSystem>("FSMHoldSystem");
  systems.Add<FSMReturnSystem>("FSMReturnSystem");
  systems.Add<FSMAutoNextSystem>("FSMAutoNextSystem");
  systems.Add<FSMSwitchSystem>("FSMSwitchSystem");
  systems.Add<FSMResetSystem>("FSMResetSystem");
  systems.Add<FSMProcessingSystem>("FSMProcessingSystem");
  systems.Add<FSMProcessingEventSystem>("FSMProcessingEventSystem");
}

}  // namespace Tovaru::Game::Animation
