#pragma once
#include "game/battle/view/animation/base_state.h"
#include "game/battle/view/units/unit_bars.h"

namespace Tovaru::Game::Animation {

// The picture of a unit: a skeleton for its front and one for its back, and the bars above it. It follows the
// unit's animation machine with a state of its own for each of the machine's.
class UnitViewController final : public engine::Component, public IUnitViewController, public IFSMListener {
 public:
  void InjectActivation(Entity entity, std::shared_ptr<UnitTempState> setUp,
                        std::shared_ptr<const AnimTempState> look);
  void OnUpdate();  // once a frame while it is bound
  void Disable();

  bool IsInitAnimationNames() const { return !view.namesDirection.empty(); }
  bool IsAllInit() const override { return currentState && currentState->FsmState() > FSMState::SetSkin; }
  std::string RigIdDefault() const { return originalRigId; }  // the first look that it wore
  std::string RigIdLast() const override { return view.look ? view.look->rigInfo->data.id : ""; }

  std::optional<AnimationType> CurrentAnimationType() const override;
  float GetAnimationDuration(AnimationType type) const override { return view.GetAnimationDuration(type); }
  void PlayAnimation(AnimationType type, int32_t repeatCount, float timeScale, bool subAnimation,
                     bool forceAnimation, bool ignoreLastLoopTrack) override;
  void ResetAnimationState(bool subAnimation) override;
  bool TryResetCurrentAnimationState(AnimationType type) override;
  bool TryAddListenerEventAnimation(Entity listener);  // who then hears its skeleton's events
  bool TrySwitchState(FSMState next, FSMState from) override;
  bool HasAnimation(AnimationType type) const { return StateFor(ConvertToFSM(type)) != nullptr; }
  bool IsLoopAnimation(AnimationType type) const;
  bool CheckCurrentAnimation(AnimationType type, bool subAnimation) const;  // it waits, or else it plays
  void ResetSwitchService();  // and nobody listens to it any more

  engine::Object* RenderRoot() const override { return rendererRoot.Get(); }
  engine::Rect GetSize() const override { return view.Shown().Bounds(); }
  void SetDrawPosition(Vec3 worldPosition, bool keep);  // is sorted as if it stood there
  bool TryEquipObject(engine::Object& object);          // puts it on a bone
  Color GetColor() const override { return IsAllInit() ? view.GetColor() : Color{0, 0, 0, 0}; }
  void SetColor(Color color) override;

  const UnitViewState& ViewState() const { return view; }

  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    field("rendererRoot", self.rendererRoot);
    field("front", self.front);
    field("back", self.back);
    field("bars", self.bars, {.optional = true});
    field("health", self.health, {.optional = true});
    field("lifetime", self.lifetime, {.optional = true});
    field("obstacle", self.obstacle, {.optional = true});
    field("tintStrength", self.view.tintStrength, {.min = 0, .max = 1});
  }

 private:
  void CreateStates();
  BaseState* StateFor(FSMState state) const;
  FSMState GetOptimalNextLoop() const;
  void Reveal();
  void ResetEquip(engine::Object& object) const;

  engine::Ref<engine::Object> rendererRoot;
  engine::Ref<engine::SkeletonPlayer> front, back;
  engine::Ref<engine::Object> bars;  // is put on top of the figure
  engine::Ref<UnitHealthController> health;
  engine::Ref<UnitLifetimeController> lifetime;
  engine::Ref<engine::Object> obstacle;

  UnitViewState view;
  std::map<FSMState, std::shared_ptr<StatesAdapter>> allStates;
  std::shared_ptr<StatesAdapter> currentState;  // outlasts a change of look
  FSMSwitchService machine;
  std::string originalRigId;
  bool saveDrawPosition = false;
};

}  // namespace Tovaru::Game::Animation
