#pragma once
#include "engine/tween/tween.h"
#include "engine/ui/input_field.h"
#include "engine/ui/toggle.h"

// Small behaviours that templates put on their objects; none needs anything from code. What only turns takes
// the engine's "spin".

namespace Tovaru::Clans {

// A text whose colour follows a toggle.
class ToggledLabel final : public engine::Component {
 public:
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    field("toggle", self.toggle);
    field("textLabel", self.textLabel);
    field("activeColor", self.activeColor);
    field("inactiveColor", self.inactiveColor);
  }

 private:
  engine::Ref<engine::ui::Toggle> toggle;
  engine::Ref<engine::ui::Label> textLabel;
  engine::Color activeColor{0x8D / 255.f, 0x21 / 255.f, 0x09 / 255.f, 1};
  engine::Color inactiveColor{0x38 / 255.f, 0x2E / 255.f, 0x28 / 255.f, 1};
};

// Its objects follow the toggle from its first change on.
class ToggledObjectsGroup final : public engine::Component {
 public:
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    field("toggle", self.toggle);
    field("toggledObjects", self.toggledObjects);
  }

 private:
  engine::Ref<engine::ui::Toggle> toggle;
  std::vector<engine::Ref<engine::Object>> toggledObjects;
};

// Lets touches through the button on its object while that is off.
class ButtonRaycastTargetSwitcher final : public engine::Component {
 public:
  void OnFrame() override;
};

// Lets the picture on its object pulse.
class CircleAnimator final : public engine::Component {
 public:
  void OnActivated() override { Pulse(std::exchange(startDelay, 0)); }
  void OnDeactivated() override { pulse.Kill(); }

  static void Fields(auto& self, auto& field) {
    field("startScale", self.startScale);
    field("startAlpha", self.startAlpha);
    field("finishScale", self.finishScale);
    field("finishAlpha", self.finishAlpha);
    field("animTime", self.animTime, {.min = 0.01});
    field("startDelay", self.startDelay, {.min = 0});
  }

 private:
  void Pulse(float delay);
  float startScale = 1, startAlpha = 0, finishScale = 0.4f, finishAlpha = 1, animTime = 2, startDelay = 0;
  engine::Tween pulse;
};

// Tells when the writing begins in the field on its object.
class InputFieldSelectionListener final : public engine::Component {
 public:
  const engine::Event<>& OnSelected() const { return selected; }
  void OnStarted() override { isFocused = Field().IsFocused(); }
  void OnFrame() override;

 private:
  engine::ui::InputField& Field() const { return GetObject().Get<engine::ui::InputField>(); }
  bool isFocused = false;
  engine::EventSource<> selected;
};

}  // namespace Tovaru::Clans
