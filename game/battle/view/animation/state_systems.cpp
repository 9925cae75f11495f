/*
 * Moves the animation of unit views forward, with one system for each of the tags for idle, run,
 * attack and death. A run gathers the states of its units, advances them on worker threads, and
 * then calls the event listeners and the view updates on its own thread. Units with a
 * TimeScaleOffset follow one by one, with a step of their own. Last comes ShouldExit, through
 * which idle and run hand a unit over to each other.
 */
#include "engine/core/workers.h"
#include "game/battle/combat/effects/effects.h"
#include "game/battle/combat/effects/time_scale.h"
#include "game/battle/combat/movement/movement.h"
#include "game/battle/combat/skills/skill.h"
#include "game/battle/combat/units/identity.h"
#include "game/battle/ecs/game_systems.h"
#include "game/battle/view/animation/animation_events.h"
#include "game/battle/view/animation/base_state.h"
#include "game/battle/view/animation/declare.h"

namespace Tovaru::Game::Animation {

using namespace Components;

namespace {

// Advances skeletons on all threads, and returns when they are done.
class UpdateRigJobContainer {
 public:
  // The count of batches is rounded up: 75 states make (75 + 73) / 74 = 2 batches, of 74 and 1,
  // and no states make none. Batches do not overlap, so a state is advanced by one thread.
  // MainUpdate runs at the same time for many units here, so work on shared data belongs in
  // MainUpdateView.
  static void Execute(std::span<BaseState* const> states, float seconds) {
    states = states.first(std::min(states.size(), kSlots));
    The<engine::Workers>().ForEach((states.size() + kBatch - 1) / kBatch, [&](size_t batch) {
      const auto rest = states.subspan(batch * kBatch);
      for (BaseState* state : rest.first(std::min(rest.size(), kBatch))) state->MainUpdate(seconds);
    });
  }

 private:
  static constexpr size_t kSlots = 220;  // those behind them hold their pose
  static constexpr size_t kBatch = 74;   // fewer are done sooner than a thread is woken
};

// Animates all units whose views are in one state.
template <class TAnimationState>
class FSMStateSystemBase : public System {
 public:
  void Run() override {
    // Without a time manager nothing is stepped, and ShouldExit is not reached either.
    if (!time) return;
    const float seconds = time->ScaledDeltaTime();
    states.clear();
    for (auto unit : onBattleTime) {
      if (BaseState* state = MovingState(unit, unit.template Get<CurrentStateAdapter>()))
        states.push_back(state);
    }
    UpdateRigJobContainer::Execute(states, seconds);
    // Waits until the threads are done, so listeners run on this thread. The filter also takes in
    // units with a TimeScaleOffset, whose step for this run comes only afterwards.
    for (auto unit : listening) unit.template Get<EventListenerAdaptorContainer>().UpdateEvent();
    for (BaseState* state : states) state->MainUpdateView();

    for (auto unit : onOwnTime) {
      BaseState* state = MovingState(unit, unit.template Get<CurrentStateAdapter>());
      if (!state) continue;
      state->MainUpdate(GetAnimationStep(unit, seconds));
      state->MainUpdateView();
    }
    // Comes last because it may switch states, and by now the raw pointers gathered above have
    // been used.
    ShouldExit();
  }

 private:
  virtual void ShouldExit() {}

  // None for who is frozen.
  static BaseState* MovingState(Entity unit, const CurrentStateAdapter& current) {
    // A dead unit is not held by its ice, so its death can still play.
    const bool isFrozen = unit.Has<IceBlock>() && !unit.Has<SetColorTag>() && !IsDead(unit);
    return isFrozen || !current.currentState ? nullptr : &current.currentState->State();
  }

  // This filter and the next divide the units by TimeScaleOffset, so that none is advanced twice
  // in a run.
  Filter<CurrentStateAdapter, TAnimationState> onBattleTime{Exclude<TimeScaleOffset>()};
  Filter<CurrentStateAdapter, TAnimationState, TimeScaleOffset> onOwnTime;
  Filter<EventListenerAdaptorContainer, TAnimationState> listening;
  LazyInject<ITimeManager> time;
  std::vector<BaseState*> states;
};

// Standing gives way to running, and running to standing, as the unit moves. A unit in the first state leaves
// it when it does not carry the tag that belongs to it.
template <class TAnimationState, class TMoveTag, AnimationType kOther>
class WalkStateSystem : public FSMStateSystemBase<TAnimationState> {
  // True for the system of the idle state, whose way out is Run, and false for that of the running
  // state. It turns the same tests round for both.
  static constexpr bool kStands = kOther == AnimationType::Run;
  static constexpr float kSpeedThreshold = 0.08f;  // of the squared speed

  void ShouldExit() override {
    Leave(searching, [](const IUnitMoveController& move) {
      const bool walks = !move.ReachedDestination() && move.PathAgent() && move.PathAgent()->canMove;
      // An idle unit leaves when it walks, a running one when it does not. Walking needs a path
      // agent that can move and a destination not yet reached.
      return walks == kStands;
    });
    const BattleProgress* battle = gameState ? gameState->GetBattleInfo() : nullptr;
    // While the battle is undecided, or there is no battle to ask, the tags alone decide for units
    // without perfect avoidance. The speed test below is for a battle with a result.
    if (!battle || battle->result == BattleResult::None) return Leave(unfitting, [](auto&) { return true; });
    // Nobody tells them to start or stop any more.
    Leave(others, [](const IUnitMoveController& move) {
      // Squared, to match the threshold: a speed of 0.3 gives 0.09 and sets an idle unit running,
      // while 0.2 gives 0.04 and stops a running one.
      const float speed = move.Velocity().LengthSquared();
      return kStands ? speed >= kSpeedThreshold : speed <= kSpeedThreshold;
    });
  }

  template <class Units, class Test>
  static void Leave(const Units& units, Test test) {
    for (auto unit : units) {
      const UnitController& controller = unit.template Get<UnitController>();
      if (controller.move && controller.animation && test(*controller.move))
        controller.animation->PlayAnimation(kOther, 1, -1, false, false, false);
    }
  }

  Filter<UnitController, TAnimationState, PerfectAvoidanceTag> searching{Exclude<DeadTag, StunnedTag>()};
  Filter<UnitController, TAnimationState, NotPerfectAvoidanceTag> others{Exclude<DeadTag, StunnedTag>()};
  Filter<UnitController, TAnimationState, NotPerfectAvoidanceTag> unfitting{Exclude<TMoveTag, StunnedTag>()};
  LazyInject<IGameState> gameState;
};

class IdleStateSystem final : public WalkStateSystem<IdleAnimationStateTag, IdleTag, AnimationType::Run> {
  std::string_view Name() const override { return "IdleStateSystem"; }
};
class RunStateSystem final : public WalkStateSystem<RunAnimationStateTag, MovingTag, AnimationType::Idle> {
  std::string_view Name() const override { return "RunStateSystem"; }
};
// Attack and death keep the empty ShouldExit, so these two systems advance their units but do not
// move them to another state.
class AttackStateSystem final : public FSMStateSystemBase<AttackAnimationStateTag> {
  std::string_view Name() const override { return "AttackStateSystem"; }
};
class DeathStateSystem final : public FSMStateSystemBase<DeathAnimationStateTag> {
  std::string_view Name() const override { return "DeathStateSystem"; }
};

}  // namespace

void DeclareStateSystems() {
  auto& systems = The<Systems::SystemTable>();
  systems.Add<IdleStateSystem>("IdleStateSystem");
  systems.Add<RunStateSystem>("RunStateSystem");
  systems.Add<AttackStateSystem>("AttackStateSystem");
  systems.Add<DeathStateSystem>("DeathStateSystem");
}

}  // namespace Tovaru::Game::Animation
