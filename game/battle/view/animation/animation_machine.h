#pragma once
#include "game/api/unit_view.h"

// Which animation a unit plays is decided by a small machine whose state lies on the unit's entity. Nobody
// sets that state: one asks for a switch, or queues states. A switch changes the state at once and then waits
// until the view has followed, which it does only when what it plays is complete; meanwhile nothing else is
// taken.
namespace Tovaru::Game::Animation {

// X is no state; as the source of a switch it is any.
enum class FSMState : int32_t { X = 0, Init = 1, SetSkin = 2, Idle = 3, Run = 4, Attack = 5, Death = 6 };
FSMState ConvertToFSM(AnimationType type);
AnimationType ConvertToAnimation(FSMState state);

class IFSMListener {
 public:
  virtual ~IFSMListener() = default;
  virtual bool TrySwitchState(FSMState next, FSMState from) = 0;  // false: ask again in the next frame
};

struct FSMOrder {
  bool isStack = false;  // is remembered, to return to
  FSMState state = FSMState::X;
};
using FSMOrders = std::vector<FSMOrder>;

struct AnimationSystemEntity {};  // has a machine
struct FSMStateComponent {
  FSMState currentState = FSMState::X, previousState = FSMState::X;
};
struct FSMSwitchComponent {  // asked for; a newer one takes its place
  FSMState from = FSMState::X, to = FSMState::X;
  bool stack = false;
};
struct FSMStack {
  static constexpr size_t kMostStates = 9;
  void Add(FSMState state);
  std::optional<FSMState> TryPop();  // the one beneath the top, which is the top from then on
  std::vector<FSMState> states;
};
struct FSMProcessingListener {
  engine::Ref<IFSMListener> listener;
};
struct FSMProcessingCnt {  // is there from a switch until the frame after its listener has followed
  int32_t listenerBusyCount = 0;
};
struct FSMAutoNext {
  FSMOrders orders;
};
struct FSMAutoPermanentNext {  // goes before FSMAutoNext, and outlasts a reset
  FSMOrders orders;
};
struct FSMHoldTag {};  // takes nothing until it is told to continue
struct FSMContinueTag {};
struct FSMReturn {};
struct FSMReset {};

// Animations that were given up. Skills that wait for their events are told so at once.
struct AnimationCancelSkill {
  FSMOrders cancelAnimation;
};

// What can be asked of a unit's machine. Of a unit that is gone, nothing.
class FSMSwitchService {
 public:
  explicit FSMSwitchService(Entity entity = {}) : entity(entity) {}
  void Init(IFSMListener& listener) const;

  void SwitchState(FSMState from, FSMState to) const { Request({from, to, false}); }
  void SwitchStateStack(FSMState from, FSMState to) const { Request({from, to, true}); }
  void AddAutoNextState(const FSMOrders& orders) const;
  void AddAutoPermanentNext(const FSMOrders& orders) const;
  void RemoveAutoNextSwitch(bool isResetEvent) const;  // true: those who wait for them are told
  void RemoveAutoPermanentNext() const { entity.Remove<FSMAutoPermanentNext>(); }

  void Reset() const;
  void Return() const;  // to the state beneath the top of its stack
  void Hold() const;
  void Continue() const;
  void ResetProcessing() const { entity.Remove<FSMProcessingCnt>(); }

  bool HasFSMAutoNext() const { return entity.Has<FSMAutoNext>(); }
  bool HasFSMAutoNextState(FSMState state) const;
  bool HasFsmAutoPermanent() const { return entity.Has<FSMAutoPermanentNext>(); }
  bool IsBoundFor(FSMState state) const;  // it is in that state, or will be

 private:
  void Request(FSMSwitchComponent request) const;
  FSMOrders Current() const;
  FSMOrders Waiting() const;  // behind a switch that is under way
  void Abandon(FSMOrders orders) const;

  Entity entity;
};

}  // namespace Tovaru::Game::Animation
