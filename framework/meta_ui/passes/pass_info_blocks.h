/*
 * Declares the head of the pass screen as a common base with two final blocks. The screen calls
 * Inject once, UpdateViews when the pass has changed, and listens to two events; it needs no
 * knowledge of which block it holds. The base keeps the pass, the buttons and the last shown
 * second for the blocks to share. Each block adds its own timer handling and its own info alert.
 */
#pragma once
#include "framework/meta_ui/passes/pass_buttons.h"
#include "framework/meta_ui/passes/pass_progress.h"
#include "framework/ui/widgets/loaders.h"

namespace Tovaru::GameCore::Features::BattlePass {

// The head of the screen: what the pass is called, how long it lasts and what it costs.
class InfoBlock : public engine::Component {
 public:
  // It sets the pass that the other methods use, so it comes before them. An override calls this
  // one first.
  virtual void Inject(IBattlePassInstance& shown);
  virtual void UpdateViews();
  // Moves the buttons out of the block to a place that the screen chooses, and fits them to it.
  void SetButtonContainerParent(engine::Object& parent) const;
  void OnTryToTakePaidRewardAnimation();  // points the player to the purchase

  // What it asks of the screen.
  const engine::Event<>& OnCloseFragment() const { return closeAsked; }
  const engine::Event<>& OnTakeAllReward() const { return takeAllAsked; }

  // The fields marked optional are tested before use. The other single references are used as they
  // are, so a template must set them.
  static void Fields(auto& self, auto& field) {
    field("timeTextList", self.timeTextList);
    field("eventNameText", self.eventNameText);
    field("descriptionText", self.descriptionText, {.optional = true});
    field("gameIconView", self.gameIconView);
    field("shineControllers", self.shineControllers);
    field("showInfoAlertButton", self.showInfoAlertButton, {.optional = true});
    field("progressPoints", self.progressPoints, {.optional = true});
    field("buttonContainer", self.buttonContainer, {.optional = true});
    field("buttons", self.buttons);
  }

 protected:
  virtual void ShowInfoAlert() const = 0;
  // Does nothing by default, as a plain pass has no closing period to settle after a purchase.
  virtual void OnBought() {}
  void ShowTime(int64_t seconds);

  // Null until Inject; OnFrame of both blocks tests it, since frames can come earlier.
  IBattlePassInstance* pass = nullptr;
  // Empty until a time is first shown, so that even 0 counts as a change then.
  std::optional<int64_t> lastSeconds;
  engine::Ref<engine::ui::Label> descriptionText;
  engine::Ref<AddressableSpriteView> gameIconView;
  engine::Ref<PassButtons> buttons;
  // The blocks raise these, while outsiders get only the const events above and can subscribe but
  // not raise.
  engine::EventSource<> closeAsked, takeAllAsked;

 private:
  std::vector<engine::Ref<engine::ui::Label>> timeTextList;
  engine::Ref<engine::ui::Label> eventNameText;
  std::vector<engine::Ref<ButtonShineAnimationController>> shineControllers;
  engine::Ref<engine::ui::Button> showInfoAlertButton;
  engine::Ref<ProgressPointsController> progressPoints;
  engine::Ref<engine::Object> buttonContainer;
  // Kept so that the next failed try can see whether the last animation still runs.
  engine::Tween wobble;
};

// The head of a battle pass: its points, its time, and whether it was bought.
class InfoBlockController final : public InfoBlock {
 public:
  void Inject(IBattlePassInstance& shown) override;
  void UpdateViews() override;
  void OnFrame() override;

  // The base fields are visited first, under the same self, so a template lists both sets side by
  // side.
  static void Fields(auto& self, auto& field) {
    InfoBlock::Fields(self, field);
    field("defaultContainer", self.defaultContainer);
    field("purchasedContainer", self.purchasedContainer);
    field("background", self.background);
    field("defaultBgColor", self.defaultBgColor);
    field("purchasedBgColor", self.purchasedBgColor);
    field("pointsBackground", self.pointsBackground, {.optional = true});
    field("defaultPointsBgColor", self.defaultPointsBgColor);
    field("purchasedPointsBgColor", self.purchasedPointsBgColor);
  }

 private:
  void ShowInfoAlert() const override;

  // One stands for a pass that was not bought and the other for one that was; UpdateViews switches
  // them together.
  engine::Ref<engine::Object> defaultContainer, purchasedContainer;
  engine::Ref<engine::ui::Image> background, pointsBackground;
  engine::Color defaultBgColor = engine::kWhite, purchasedBgColor = engine::kWhite;
  engine::Color defaultPointsBgColor = engine::kWhite, purchasedPointsBgColor = engine::kWhite;
};

// With the season's battles, and with its closing period.
class SeasonInfoBlockController final : public InfoBlock {
 public:
  void Inject(IBattlePassInstance& shown) override;
  // Needs a season: the result of AsSeason is used without a test, here and in OnFrame.
  void UpdateViews() override;
  // Beyond the timer, this calls UpdateViews itself when a period ends or an attack delay runs
  // out, as time alone changes what should be shown.
  void OnFrame() override;

  static void Fields(auto& self, auto& field) {
    InfoBlock::Fields(self, field);
    field("iconContainer", self.iconContainer, {.optional = true});
    field("notPaidBeforeEndTimeContainer", self.notPaidBeforeEndTimeContainer);
    field("paidIconView", self.paidIconView);
    field("attackButton", self.attackButton);
    field("attackCounterText", self.attackCounterText);
    field("attackDelayContainer", self.attackDelayContainer);
    field("attackDelayTimerText", self.attackDelayTimerText);
  }

 private:
  void ShowInfoAlert() const override;
  // Matters only when the time of the pass is up; before that it returns at once.
  void OnBought() override;
  void CloseOut();

  // The delay container is more than decoration: OnFrame reads whether it is on to know that a
  // delay was being shown.
  engine::Ref<engine::Object> iconContainer, notPaidBeforeEndTimeContainer, attackDelayContainer;
  engine::Ref<AddressableSpriteView> paidIconView;
  engine::Ref<engine::ui::Button> attackButton;
  engine::Ref<engine::ui::Label> attackCounterText, attackDelayTimerText;
  // wasClosing is the period seen when the timer last moved. isClosedOut goes from false to true
  // once and never back, so the closing requests go out a single time.
  bool wasClosing = false, isClosedOut = false;
};

}  // namespace Tovaru::GameCore::Features::BattlePass
