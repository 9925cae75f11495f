#pragma once
#include "engine/tween/tween.h"
#include "engine/ui/element.h"

// Signs that something is on its way. They run in real time.

namespace Tovaru::GameCore {

// A glare that sweeps across a button now and then.
class ButtonShineAnimationController final : public engine::Component {
 public:
  engine::Tween StartAnimate();

  void OnStarted() override;
  void OnActivated() override;
  void OnDeactivated() override;

  static void Fields(auto& self, auto& field) {
    field("glareRect", self.glareRect);
    field("glareOffsetX", self.glareOffsetX);
    field("time", self.time, {.min = 0});
    field("delay", self.delay, {.min = 0});
    field("ease", self.ease);
    field("autoStart", self.autoStart);
  }

 private:
  void Rest();
  engine::Ref<engine::Object> glareRect;
  float glareOffsetX = 254, time = 0.5f, delay = 3;
  engine::Ease ease = engine::Ease::OutQuad;
  bool autoStart = true;
  std::optional<engine::Vec2> home;  // of the glare; known from the start on
};

// A turning picture that never jumps: it finishes appearing before it goes, and going before it comes back.
class CircleLoader final : public engine::Component {
 public:
  enum class LoaderState : int32_t { Hided, Showing, Showed, Hiding };

  void Show();
  void Hide();
  LoaderState State() const { return state; }
  bool IsWork() const { return state != LoaderState::Hided; }
  const engine::Event<>& OnShow() const { return shown; }
  const engine::Event<>& OnHide() const { return hidden; }

 private:
  void StartShowing();
  void Spin();
  void AfterTurn();
  void StartHiding();
  void Hidden();
  engine::Tween Turn(float degrees, engine::Ease ease);
  engine::Tween Fade(float alpha);

  LoaderState state = LoaderState::Hided;
  bool waitForShowing = false, waitForHiding = false;
  engine::EventSource<> shown, hidden;
};

// Something that hops while a glare passes over it. It has a group on its object.
class LoaderAnimator final : public engine::Component {
 public:
  void Show(bool force = false);  // forced: without the fade
  void Hide(bool force = false);

  void OnStarted() override;
  void OnActivated() override;
  void OnDeactivated() override { pulse.Kill(); }

  static void Fields(auto& self, auto& field) {
    field("glareRect", self.glareRect);
    field("glareOffsetX", self.glareOffsetX);
    field("containerOffsetY", self.containerOffsetY);
  }

 private:
  void Pulse();
  engine::Ref<engine::Object> glareRect;
  float glareOffsetX = 43, containerOffsetY = -2;
  bool started = false;
  engine::Vec2 home, glareHome;
  engine::Tween pulse;
};

// Switches the object of a group on and fades it in, or fades it out and then switches it off. A fade that is
// under way ends there.
constexpr float kFadeSeconds = 0.2f;
engine::Tween FadeIn(engine::ui::Group& group);
engine::Tween FadeOut(engine::ui::Group& group);
void ShowAtOnce(engine::ui::Group& group, bool on);
engine::Tween FadeTo(engine::ui::Group& group, float alpha, float seconds = kFadeSeconds);  // only fades

}  // namespace Tovaru::GameCore
