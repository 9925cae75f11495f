/*
 * Declares two pop-ups about the keys' box: one sells it, the other shows how far it is filled. In
 * the first, the stage decides both which containers are seen and what closing does, so the two
 * must change together.
 */
#pragma once
#include "game/ui/hub/common/pop_up.h"
#include "game/ui/kit/purchases/price_button.h"
#include "game/ui/kit/widgets/timers.h"

namespace Tovaru::Game {

// Sells the full box of keys. Once its time has run out, the player cannot leave without buying it or giving
// it up.
class KeysBoxAlertCanvas final : public PopUpCanvas {
 public:
  // The page passes its frames on to the timer, whose completion brings the last chance.
  void OnFrame() override { timer->Tick(); }
  void OnHide() override;

  static void Fields(auto& self, auto& field) {
    PopUpCanvas::Fields(self, field);
    field("exit", self.exitButton);
    field("stay", self.stayButton);
    field("price", self.priceButton);
    field("offer", self.offerContainer);
    field("lastChance", self.lastChanceContainer);
    field("exitAlert", self.exitAlertContainer);
    field("maxKeysTexts", self.maxKeysTexts);
    field("timer", self.timer);
  }

 private:
  enum class Stage { Countdown, LastChance, AskedToLeave };

  void OnOpen() override;
  void OnClose() override;
  void UpdateView();
  // The one place that sets the stage, which keeps the containers in step with it.
  void ShowStage(Stage next);
  // Takes true for a purchase and false for giving the box up, and reports that before going back.
  void Finish(bool isBought);

  engine::Ref<UIButton> exitButton, stayButton;
  engine::Ref<PriceButton> priceButton;
  engine::Ref<engine::Object> offerContainer, lastChanceContainer, exitAlertContainer;
  // Each of these gets the same number, the most keys that the box can hold.
  std::vector<engine::Ref<UIText>> maxKeysTexts;
  engine::Ref<TimerContainer> timer;
  Stage stage = Stage::Countdown;
};

// How full the box is.
class KeysBoxInfoCanvas final : public PopUpCanvas {
 public:
  static void Fields(auto& self, auto& field) {
    PopUpCanvas::Fields(self, field);
    field("continue", self.continueButton);
    field("progress", self.progressBar);
    field("progressText", self.progressText);
  }

 private:
  void OnOpen() override;

  engine::Ref<UIButton> continueButton;
  engine::Ref<engine::ui::Slider> progressBar;
  engine::Ref<UIText> progressText;
};

}  // namespace Tovaru::Game
