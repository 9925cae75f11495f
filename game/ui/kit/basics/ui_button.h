#pragma once
#include "engine/ui/button.h"

namespace Tovaru::Game {

// Every "button" of a template is one of these while the game runs. It sounds at the press, and the tutorial
// can act in the player's place. Its "sound" is a preset of config/fx.json.
class UIButton final : public engine::ui::Button {
 public:
  const engine::Event<>& OnDown() const { return OnPress(); }
  const engine::Event<>& OnUp() const { return OnRelease(); }
  void SetInteractableState(bool on) { SetInteractable(on); }
  const engine::Event<>& OnClickWhileOff() const { return clicksWhileOff; }  // one that is locked answers it

  // As if it had happened. They ask only the button's own switch, not whether it is seen or blocked.
  void OnDownCallback();
  void OnUpCallback();
  void OnClickCallback();

  // Where any button was clicked last, in the world of the overlays: pixels, y up.
  static engine::Vec2& ClickPositionLast();

  void OnPointerDown(const engine::ui::PointerEvent& event) override;
  void OnPointerClick(const engine::ui::PointerEvent& event) override;

 private:
  void SoundClick() override {}  // it has been heard at the press
  void SoundPress();
  engine::EventSource<> clicksWhileOff;
};

}  // namespace Tovaru::Game
