#pragma once
#include "game/battle/view/animation/animation_machine.h"
#include "game/battle/view/animation/view_state.h"

namespace Tovaru::Game::Animation {

// What a view does in one state of its machine. As it is, it plays one animation on the skeleton that faces
// the right way, and may be left at any time.
class BaseState {
 public:
  BaseState(UnitViewState& view, AnimationType type, bool isLoop) : view(view), type(type), isLoop(isLoop) {}
  virtual ~BaseState() = default;

  AnimationType Type() const { return type; }
  bool IsLoop() const { return isLoop; }
  virtual bool IsCompleteState() const { return true; }

  virtual void Start();
  virtual void Stop();
  virtual void ResetAnimation() {}          // it is to be left now
  virtual void OnDisable();                 // its view goes back to the pool
  void UpdateTimeScale(float timeScale);    // for when it is next played
  void SetForceTimeScale(float timeScale);  // at once; only running can be hurried so

  void MainUpdate(float seconds);  // on any thread
  virtual void MainUpdateView();
  void Hear(const engine::skeletal::TrackEvent& event);  // of its skeleton, or of one that it listens to

 protected:
  bool PlayAnimation();  // false when its look has none of this type
  virtual void AnimationStart() {}
  virtual void AnimationComplete() {}
  virtual void AnimationViewUpdate();  // only while it plays and is in view

  void UpdateFacing();
  virtual Vec2 GetDirectionView();
  virtual void Turn();  // to the facing that it has just taken
  virtual std::string GetDirectionAnimationName(const std::vector<std::string>& names) const;
  virtual void FitTimeScale();
  void SetTimeScale(float timeScale);

  UnitViewState& view;
  bool isPlay = false;

 private:
  static constexpr float kNoTimeScale = -1;
  std::optional<float> TimeScaleOfSkill(Entity owner) const;

  AnimationType type;
  bool isLoop;
  float currentTimeScale = kNoTimeScale;
};

// While a view is in a state, its unit carries the state's tag, by which the state's system finds it.
struct InitAnimationStateTag {};
struct SetSkinAnimationStateTag {};
struct IdleAnimationStateTag {};
struct RunAnimationStateTag {};
struct AttackAnimationStateTag {};
struct DeathAnimationStateTag {};

// Ties a state of a view to its place in the machine and to the unit's entity.
class StatesAdapter final : public engine::Referable {
 public:
  StatesAdapter(FSMState fsmState, std::unique_ptr<BaseState> state)
      : fsmState(fsmState), state(std::move(state)) {}
  FSMState FsmState() const { return fsmState; }
  BaseState& State() const { return *state; }

  void EnterState(Entity entity);
  void ExitState(Entity entity);

 private:
  FSMState fsmState;
  std::unique_ptr<BaseState> state;
};

struct CurrentStateAdapter {  // stays when its state is left, until the next one is entered
  engine::Ref<StatesAdapter> currentState;
};
StatesAdapter* CurrentStateOf(Entity unit);     // or none
AnimationType CurrentAnimationOf(Entity unit);  // of its own view, whoever stands on it

// Makes the states of a view: those of a figure, or those of a building.
class IAnimationInitializer {
 public:
  virtual ~IAnimationInitializer() = default;
  virtual std::unique_ptr<BaseState> GetAnimationState(AnimationType type, UnitViewState& view) const = 0;
  // The pattern, filled for each UnitDirection in turn.
  virtual std::vector<std::string> GetDirectionAnimationNames(const std::string& pattern) const = 0;

  // None when there is nothing for that state.
  std::shared_ptr<StatesAdapter> GetAnimationStatesAdapter(FSMState state, UnitViewState& view) const;
};
const IAnimationInitializer& GetInitializer(bool isCastle);

}  // namespace Tovaru::Game::Animation
