/*
 * Declares the two alerts of hell mode and the controllers that show them. The one that sells
 * energy builds on the one that explains, and takes over its closing. While it is shown it checks
 * the energy on each frame and closes by itself once that is full.
 */
#pragma once
#include "engine/ui/label.h"
#include "framework/alerts/alert_controller.h"
#include "game/ui/kit/purchases/ads_button.h"
#include "game/ui/kit/purchases/price_button.h"
#include "game/ui/kit/purchases/real_button.h"

namespace Tovaru::Game {

// Neither alert carries data. The fragment tells them from others by their type when they hide.
struct HellModeInfoAlert final : GameCore::Features::Alerts::GameAlert {};
struct HellModeBuyEnergyAlert final : GameCore::Features::Alerts::GameAlert {};

// Explains hell mode. Its cross, its shade and the back key close it.
class HellModeInfoAlertCanvas : public GameCore::Features::Alerts::FadingAlertController {
 public:
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    FadingAlertController::Fields(self, field);
    field("closeButtons", self.closeButtons);
  }

 protected:
  void ProcessClose() override {
    // Buttons, the back key and finished purchases can all ask to close, so a request that comes
    // when it is no longer shown is ignored.
    if (IsShown()) Hide();
  }
  void ProcessBackPress() override { ProcessClose(); }

  engine::Bag disp;

 private:
  std::vector<engine::Ref<UIButton>> closeButtons;
};

// Three ways to all the energy: for nothing now and then, for crystals, or in the store.
class HellModeBuyEnergyAlertCanvas final : public HellModeInfoAlertCanvas {
 public:
  void OnCreated() override;
  void OnFrame() override { UpdateTimer(); }
  // Makes UpdateTimer set the ads button up again the next time an ad can restore energy.
  void OnDeactivated() override { isAdsButtonAwake = false; }

  static void Fields(auto& self, auto& field) {
    HellModeInfoAlertCanvas::Fields(self, field);
    field("reward", self.adsButton);
    field("wait", self.adsNotAvailable);
    field("waitText", self.adsTimerText);
    field("price", self.hardPriceButton);
    field("forMoney", self.realContainer);
    field("store", self.realButton);
    field("energyTexts", self.energyTexts);
  }

 private:
  void ProcessShow() override;
  void InitStore();
  void UpdateTimer();
  void Finish();

  engine::Ref<AdsButton> adsButton;
  engine::Ref<engine::Object> adsNotAvailable;
  engine::Ref<engine::ui::Label> adsTimerText;
  engine::Ref<PriceButton> hardPriceButton;
  engine::Ref<engine::Object> realContainer;
  engine::Ref<RealButton> realButton;
  std::vector<engine::Ref<engine::ui::Label>> energyTexts;
  // Apart from disp, because each showing subscribes anew and replaces the one before.
  engine::Subscription selling;
  bool isAdsButtonAwake = false;
};

}  // namespace Tovaru::Game
