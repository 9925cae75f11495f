#pragma once
#include "engine/tween/tween.h"
#include "engine/ui/image.h"
#include "foundation/base/di.h"

namespace Tovaru::Game {

class ITimeManager;

// A glare that sweeps from one point to another again and again, in real time.
class ShineAnimationContainer final : public engine::Component {
 public:
  void Init();
  void Dispose() { sequence.Kill(); }

  static void Fields(auto& self, auto& field) {
    field("shine", self.shine);
    field("startPoint", self.startPoint);
    field("endPoint", self.endPoint);
    field("duration", self.duration, {.min = 0.01});
    field("recharge", self.recharge, {.min = 0});
  }

 private:
  engine::Ref<engine::Object> shine, startPoint, endPoint;
  float duration = 1.2f, recharge = 1;
  engine::Tween sequence;
};

// Lets its object swell and shrink while it is shown.
class CounterAnimationContainer final : public engine::Component {
 public:
  void StartAnimation();
  void StopAnimation();

  void OnActivated() override { StartAnimation(); }
  void OnDeactivated() override { StopAnimation(); }

  static void Fields(auto& self, auto& field) {
    field("duration", self.duration, {.min = 0.01});
    field("recharge", self.recharge, {.min = 0});
    field("scaleMultiplier", self.scaleMultiplier);
    field("scaleStart", self.scaleStart);
  }

 private:
  float duration = 0.8f, recharge = 0.3f, scaleMultiplier = 1.3f;
  engine::Vec3 scaleStart{1, 1, 1};
  engine::Tween sequence;
};

// Slides a highlight from its place to another one, for ever.
class BlinkAnimation final : public engine::Component {
 public:
  void OnStarted() override;

  static void Fields(auto& self, auto& field) {
    field("endPos", self.endPos);
    field("image", self.image);
    field("timeMove", self.timeMove, {.min = 0.01});
    field("delayTime", self.delayTime, {.min = 0});
  }

 private:
  engine::Ref<engine::Object> endPos, image;
  float timeMove = 0.5f, delayTime = 1.7f;
};

engine::Tween SpinClockwise(engine::Object& object);  // until it is killed

// A spinner that can follow the battle's speed, or only its pauses.
class LoaderRotate final : public engine::Component {
 public:
  void OnActivated() override;
  void OnDeactivated() override;

  static void Fields(auto& self, auto& field) {
    field("root", self.root);
    field("isScaledTime", self.isScaledTime);
    field("isPauseListener", self.isPauseListener);
  }

 private:
  engine::Ref<engine::Object> root;
  bool isScaledTime = true, isPauseListener = false;
  LazyInject<ITimeManager> time;
  engine::Tween spin;
  engine::Subscription pauses;
};

// Takes a cover away a frame after its loader was shown.
class LoaderDelayController final : public engine::Component {
 public:
  void OnActivated() override;

  static void Fields(auto& self, auto& field) { field("hideRoot", self.hideRoot); }

 private:
  engine::Routine Uncover();

  engine::Ref<engine::Object> hideRoot;
};

}  // namespace Tovaru::Game
