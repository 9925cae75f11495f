#pragma once
#include "game/ui/kit/basics/ui_button.h"
#include "game/ui/kit/widgets/animations.h"
#include "game/ui/kit/widgets/tips.h"

namespace Tovaru::Game {

// The battle's speed is different in one thing: its buttons go on when they are disabled.
enum class AdsStatesType : int32_t { Standard = 0, BattleSpeed = 1 };

// The spinner of a busy reward button, and what that says when it is tapped.
class AdsViewLoadingController final : public engine::Component {
 public:
  void InjectActivation(engine::Ref<TipsAnimationContainer> tips) { tipsContainer = std::move(tips); }
  void ShowTips();
  void StartProgressAnimation();
  void Disable();

  static void Fields(auto& self, auto& field) { field("root", self.root); }

 private:
  engine::Ref<engine::Object> root;
  engine::Ref<TipsAnimationContainer> tipsContainer;
  engine::Tween spin;
};

// Claims an extra reward at a tap, and is then busy for a real second. Whoever listens to OnSuccess gives it.
// Once it was hidden or disabled it needs a new Init, or a tap to wake it.
class AdsButton final : public engine::Component {
 public:
  // The place's name and the kind are those of the first call. Each call listens once more: Dispose between.
  void Init(std::string source, engine::Ref<TipsAnimationContainer> tips = {},
            AdsStatesType statesType = AdsStatesType::Standard);
  void Disable();
  void Dispose() { disp.Clear(); }

  const engine::Event<>& OnSuccess() const { return succeeded; }
  void OnAdsClicked();
  UIButton* TutorialButton() const { return button.Get(); }
  const std::string& Source() const { return source; }

  void OnDeactivated() override { Disable(); }

  static void Fields(auto& self, auto& field) {
    field("button", self.button);
    field("loadingState", self.loadingState);
    field("readyState", self.readyState);
    field("grantState", self.grantState, {.optional = true});
    field("viewController", self.viewController);
    field("shine", self.shine, {.optional = true});
  }

 private:
  enum class State { Unbound, Grant, Busy, Disabled };

  std::string NameOf(State which) const;  // for the log
  void SwitchState(State next);
  void Grant();

  engine::Ref<UIButton> button;
  engine::Ref<engine::Object> loadingState, readyState, grantState;
  engine::Ref<AdsViewLoadingController> viewController;
  engine::Ref<ShineAnimationContainer> shine;
  std::string source;
  AdsStatesType type = AdsStatesType::Standard;
  State state = State::Unbound;
  engine::Tween busy;
  engine::EventSource<> succeeded;
  engine::Bag disp;
};

}  // namespace Tovaru::Game
