/*
 * Declares the view of the battle button. It keeps neither the model nor the location: both come
 * in with each call, so the caller has to call again when either changes. SwitchState is separate
 * and decides whether the button can be pressed.
 */
#pragma once
#include "engine/ui/label.h"
#include "framework/ui/widgets/shown_copies.h"
#include "game/ui/hub/selector/battle_button_model.h"
#include "game/ui/kit/basics/pictures.h"
#include "game/ui/kit/basics/ui_button.h"

namespace Tovaru::Game {

// Starts a battle, and says what it can bring: the factor of gold, and an icon for everything else.
class BattleButtonView final : public engine::Component {
 public:
  enum class State : int32_t { Active = 0, DeActive = 1 };

  UIButton& Button() const { return *button; }
  void SwitchState(State state) const;
  void UpdateView(const BattleButtonViewModel& model, int32_t locationIndex);
  void ShowFactor(const BattleButtonViewModel& model, int32_t locationIndex) const;

  static void Fields(auto& self, auto& field) {
    field("button", self.button);
    // Both state objects may be absent; the button's own interactable state is set in any case.
    field("activeState", self.activeState, {.optional = true});
    field("deActiveState", self.deActiveState, {.optional = true});
    field("rewardTemplate", self.rewards.pattern);
    field("factorText", self.factorText);
    field("defaultBg", self.defaultBg);
    field("goldMadnessBg", self.goldMadnessBg);
  }

 private:
  void AddReward(const Picture& icon);

  engine::Ref<UIButton> button;
  engine::Ref<engine::Object> activeState, deActiveState, defaultBg, goldMadnessBg;
  engine::Ref<engine::ui::Label> factorText;
  // Copies of one template image, one for each reward icon shown.
  ShownCopies<engine::ui::Image> rewards;
};

}  // namespace Tovaru::Game
