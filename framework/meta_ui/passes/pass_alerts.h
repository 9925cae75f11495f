/*
 * Defines the alerts about a pass and the controllers that show them. An alert carries nothing but
 * a reference to its pass, and QueueAlert hands that to the alerts feature. The controller gets it
 * back as its payload and reads from the live pass whatever it shows. No copy is made, so a pass
 * must outlive the alerts queued for it.
 */
#pragma once
#include "framework/meta_ui/passes/pass_buttons.h"
#include "framework/ui/alert_views/notice_controllers.h"
#include "framework/ui/clan_alerts/badge_alert_animator.h"

namespace Tovaru::GameCore::Features::BattlePass {

struct PassAlert : Alerts::Alert {
  explicit PassAlert(IBattlePassInstance& pass) : pass(pass) {}
  IBattlePassInstance& pass;  // a season, for its info
};
struct BattlePassInfoAlert final : PassAlert {
  using PassAlert::PassAlert;
};
struct BattlePassSeasonInfoAlert final : PassAlert {
  using PassAlert::PassAlert;
};
struct BattlePassPurchasedAlert final : PassAlert {
  using PassAlert::PassAlert;
};
struct StageSkipAlert final : PassAlert {
  using PassAlert::PassAlert;
};

// The constraint admits only alerts that carry a pass. With the type given, an instance fits any
// callback that takes just a pass.
template <std::derived_from<PassAlert> T>
void QueueAlert(IBattlePassInstance& pass) {
  // Without the alerts feature the request is dropped and the caller is not told.
  if (auto* alerts = FindThe<Alerts::AlertsFeature>()) alerts->AddAlert<T>(pass);
}

// Says what a pass is, and sells it. It stays while that goes on.
class BattlePassInfoAlertController : public Alerts::FadingAlertControllerOf<PassAlert> {
 public:
  void OnStarted() override;
  void OnFrame() override;

  static void Fields(auto& self, auto& field) {
    FadingAlertController::Fields(self, field);
    field("gameIcon", self.gameIcon);
    field("nameText", self.nameText);
    field("descriptionText", self.descriptionText);
    field("timerText", self.timerText);
    field("buttons", self.buttons);
  }

 protected:
  // The number that the timer shows and that OnFrame compares. It reads the pass, so it may be
  // called only once OnStarted has set it.
  virtual int64_t SecondsLeft() const { return pass->GetSecondsToEnd(); }
  // Called from OnFrame and not from OnStarted, so the first drawing comes with the first frame.
  virtual void UpdateGraphics();

  engine::Ref<AddressableSpriteView> gameIcon;
  engine::Ref<engine::ui::Label> nameText, descriptionText, timerText;
  engine::Ref<PassButtons> buttons;
  // Null until OnStarted has found an alert; OnFrame does nothing until then.
  IBattlePassInstance* pass = nullptr;

 private:
  void ProcessClose() override;
  // Back takes the same path as closing, so it cannot leave the alert in the middle of a purchase
  // either.
  void ProcessBackPress() override { ProcessClose(); }

  // Empty until the timer is first written, which makes the first comparison fail and the text
  // appear.
  std::optional<int64_t> lastSeconds;
  std::optional<bool> tookPoints;  // when it was last filled
};

// Explains a battle pass that is one season of several.
class BattlePassSeasonInfoAlertController final : public BattlePassInfoAlertController {
  // A season counts down its current period, so the timer can start anew when the closing period
  // begins.
  int64_t SecondsLeft() const override { return SecondsOfPeriod(*pass->AsSeason()); }
  void UpdateGraphics() override;
};

// Celebrates the purchase. Only its button closes it.
class BattlePassPurchasedAlertController final : public Alerts::NoticeAlertControllerOf<PassAlert> {
 public:
  void OnStarted() override;

  static void Fields(auto& self, auto& field) {
    NoticeAlertController::Fields(self, field);
    field("gameIcon", self.gameIcon);
    field("gameLightIcon", self.gameLightIcon);
    field("badgeAlertAnimator", self.badgeAlertAnimator);
  }

 private:
  void ProcessBackPress() override {}

  // Both views are given the same emblem of the same pass.
  engine::Ref<AddressableSpriteView> gameIcon, gameLightIcon;
  engine::Ref<Alerts::BadgeAlertAnimator> badgeAlertAnimator;
};

// Sells the stage that is being earned, for hard currency.
class StageSkipAlertController final
    : public Alerts::AlertControllerOf<PassAlert, Alerts::SlidingAlertController> {
 public:
  void OnStarted() override;

  static void Fields(auto& self, auto& field) {
    SlidingAlertController::Fields(self, field);
    field("purchaseButton", self.purchaseButton);
    field("price", self.price);
    field("currencyImage", self.currencyImage);
    field("playerCurrencyText", self.playerCurrencyText);
  }

 private:
  void ProcessClose() override;
  void ProcessBuy();

  engine::Ref<engine::ui::Button> purchaseButton;
  engine::Ref<engine::ui::Label> playerCurrencyText;
  engine::Ref<CrystalPrice> price;
  engine::Ref<SpritePackView> currencyImage;
  // It outlives the click that starts it, so that ProcessClose can ask whether a purchase is still
  // running.
  GuardedPurchase purchase;
};

}  // namespace Tovaru::GameCore::Features::BattlePass
