/*
 * Keeps parts of a template in step with the widget they belong to. Some subscribe to a toggle
 * when created and pass its value on, others ask their widget each frame, and the pulse runs as an
 * endless tween from activation to deactivation.
 */
#include "clans/widgets/parts/common_views.h"

#include "engine/ui/button.h"
#include "engine/ui/ui_tweens.h"

namespace Tovaru::Clans {

void ToggledLabel::OnCreated() {
  auto show = [this](bool isOn) { textLabel->SetColor(isOn ? activeColor : inactiveColor); };
  bag += toggle->OnChanged().Subscribe(show);
  show(toggle->IsOn());
}

void ToggledObjectsGroup::OnCreated() {
  bag += toggle->OnChanged().Subscribe([this](bool isOn) {
    for (const auto& object : toggledObjects) object->SetActive(isOn);
  });
}

void ButtonRaycastTargetSwitcher::OnFrame() {
  GetObject().Get<engine::ui::Graphic>().SetTouchable(
      GetObject().Get<engine::ui::Button>().IsInteractableItself());
}

void CircleAnimator::Pulse(float delay) {
  auto& picture = GetObject().Get<engine::ui::Graphic>();
  picture.SetAlpha(startAlpha);
  GetObject().SetScale({startScale, startScale, 1});
  pulse = engine::Sequence()
              .Append(engine::Tween::Scale(GetObject(), {finishScale, finishScale, 1}, animTime))
              .Join(engine::ui::Fade(picture, finishAlpha, animTime))
              .SetDelay(delay)
              .SetLoops(engine::kEndless)
              .SetRealTime();
}

void InputFieldSelectionListener::OnFrame() {
  // The exchange stores the present focus and hands back that of the last frame, so false then
  // true raises the event, while true then true does not.
  if (!std::exchange(isFocused, Field().IsFocused()) && isFocused) selected.Raise();
}

}  // namespace Tovaru::Clans
