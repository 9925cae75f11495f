/*
 * Runs the alerts that ask for a rating, pay a reward, ask for a store review or offer to write to
 * the support. On creation the controllers tie buttons to the handlers in the alert's payload, and
 * on showing they fill in texts and pictures before the base class shows the alert. Closing
 * without a button still gives an answer where the payload has one for it. The pictures come from
 * the configuration of the rate feature, which in turn raises these alerts and receives the
 * answers.
 */
#include "framework/ui/rate/rate_alerts.h"

#include "engine/data/settings.h"
#include "engine/ui/label.h"
#include "foundation/adapters/game_adapter.h"
#include "framework/device/core_defaults_feature.h"
#include "framework/localization/localization_feature.h"
#include "framework/ui/alert_views/notice_controllers.h"
#include "framework/ui/rate/rate_feature.h"
#include "framework/ui/widgets/sprite_views.h"

namespace Tovaru::GameCore::Features::Alerts {

namespace {

using engine::Ref;
using engine::ui::Button;
using engine::ui::Label;

// Without the rate feature this gives a default configuration, so the callers need no null check
// of their own.
Rate::RateFeatureConfig RatePictures() {
  const auto* rate = FindThe<Rate::RateFeature>();
  return rate ? rate->Config() : Rate::RateFeatureConfig();
}

// With the game's icon on its background.
class GamePictureAlertController : public NoticeAlertController {
 public:
  // The base fields go first, and derived controllers extend the list in the same way. Leaving out
  // the base call would leave its members unbound.
  static void Fields(auto& self, auto& field) {
    NoticeAlertController::Fields(self, field);
    field("gameBgSprite", self.gameBgSprite);
    field("gameIconSprite", self.gameIconSprite);
  }

 protected:
  // The pictures load on their own and the alert does not wait for them. Derived classes fill in
  // their own parts and then call this, so the base show comes last.
  void ProcessShow() override {
    gameBgSprite->SetSprite(RatePictures().bgSprite).Forget();
    gameIconSprite->SetSprite(RatePictures().gameSprite).Forget();
    NoticeAlertController::ProcessShow();
  }

 private:
  // Bound through Fields and used without a check, so the template has to supply both.
  Ref<AddressableSpriteView> gameBgSprite, gameIconSprite;
};

// Asks whether the player likes the game.
class RateAlertController final : public AlertControllerOf<RateAlert, GamePictureAlertController> {
 public:
  // The payload is read inside the handlers, at the click, and not when the controller is created.
  void OnCreated() override {
    GamePictureAlertController::OnCreated();
    OnClick(*goodRateButton, [this] { CloseWith(Payload().RateContinuedHandler); });
    OnClick(*badRateButton, [this] { CloseWith(Payload().BadRatedHandler); });
  }

  static void Fields(auto& self, auto& field) {
    GamePictureAlertController::Fields(self, field);
    field("goodRateButton", self.goodRateButton);
    field("badRateButton", self.badRateButton);
    field("titleText", self.titleText);
    field("goodRateSprite", self.goodRateSprite);
    field("goodRateButtonRect", self.goodRateButtonRect);
    field("goodRateSpriteLayout", self.goodRateSpriteLayout);
  }

 private:
  // Without the localization feature the title is built with an empty application name. The like
  // picture is sized separately, as its dimensions are known only after loading.
  void ProcessShow() override {
    const auto* texts = FindThe<Localization::LocalizationFeature>();
    titleText->SetText(UpperText("TQGC_RATE_TITLE_2", texts ? texts->GetApplicationName() : ""));
    ShowLike(this).Forget();
    GamePictureAlertController::ProcessShow();
  }
  // Closing without choosing counts as postponing. The check keeps an alert that is no longer
  // shown from giving an answer.
  void ProcessClose() override {
    if (IsShown()) CloseWith(Payload().RatePostponedHandler);
  }
  // Static and holding a Ref, because the alert may be gone by the time the picture has loaded;
  // self is tested again after the wait for that reason. A missing picture, or one without height,
  // leaves the layout alone and avoids a division by zero.
  static engine::Task<> ShowLike(Ref<RateAlertController> self) {
    co_await self->goodRateSprite->SetSprite(RatePictures().likeButtonSprite);
    const auto picture = self ? self->goodRateSprite->Image().GetSprite() : nullptr;
    if (!picture || picture->size.y <= 0) co_return;
    // Scales the picture to the height of the button and keeps its proportions. A picture of 200
    // by 100 on a button 50 high gets the factor 0.5 and becomes 100 by 50.
    const engine::Vec2 size =
        picture->size * (self->goodRateButtonRect->Rect().Local().height / picture->size.y);
    // Minimum and preferred size are set alike, so the layout has no smaller size to fall back to.
    self->goodRateSpriteLayout->SetMin(size);
    self->goodRateSpriteLayout->SetPreferred(size);
  }

  Ref<Button> goodRateButton, badRateButton;
  Ref<Label> titleText;
  Ref<AddressableSpriteView> goodRateSprite;
  Ref<engine::Object> goodRateButtonRect;
  Ref<engine::ui::LayoutElement> goodRateSpriteLayout;
};

// Thanks for a review with a reward, which every way out takes.
class RewardRateAlertController final : public NoticeAlertControllerOf<RewardRateAlert> {
 public:
  static void Fields(auto& self, auto& field) {
    NoticeAlertController::Fields(self, field);
    field("rewardCountText", self.rewardCountText);
    field("currencyIcon", self.currencyIcon);
  }

 private:
  // The count comes with the alert, while the currency picture comes from the rate configuration.
  void ProcessShow() override {
    rewardCountText->SetText(engine::Format("×{0}", Payload().RewardCount));
    currencyIcon->SetSprite(RatePictures().rewardSprite).Forget();
    NoticeAlertController::ProcessShow();
  }
  // Closing the alert while it is shown takes the reward, so a player who dismisses it does not
  // lose it.
  void ProcessClose() override {
    if (IsShown()) CloseWith(Payload().RewardTaken);
  }
  Ref<Label> rewardCountText;
  Ref<AddressableSpriteView> currencyIcon;
};

// Asks who likes the game for a review in the store.
class ReviewRateAlertController final
    : public AlertControllerOf<ReviewRateAlert, GamePictureAlertController> {
 public:
  // The one button here means going to the store. Any other close of the shown alert goes through
  // ProcessClose and postpones.
  void OnCreated() override {
    GamePictureAlertController::OnCreated();
    OnClick(*reviewButton, [this] { CloseWith(Payload().AppRatedHandler); });
  }

  static void Fields(auto& self, auto& field) {
    GamePictureAlertController::Fields(self, field);
    field("titleText", self.titleText);
    field("reviewButton", self.reviewButton);
  }

 private:
  // The store's name comes from the engine settings, so one text serves different stores.
  void ProcessShow() override {
    titleText->SetText(UpperText("TQGC_GOOD_RATE_TITLE", The<engine::Settings>().Text("store_name")));
    GamePictureAlertController::ProcessShow();
  }
  void ProcessClose() override {
    if (IsShown()) CloseWith(Payload().RatePostponedHandler);
  }
  Ref<Label> titleText;
  Ref<Button> reviewButton;
};

// Offers who does not like the game to write to its makers.
class BadRateAlertController final : public GamePictureAlertController {
 public:
  // This alert has no payload to answer with, so the button runs a fixed action. Closing it
  // otherwise needs no report, since the rate feature records the bad answer when it raises the
  // alert.
  void OnCreated() override {
    GamePictureAlertController::OnCreated();
    OnClick(*writeMessageButton, [this] { CloseWith(WriteToSupport); });
  }

  static void Fields(auto& self, auto& field) {
    GamePictureAlertController::Fields(self, field);
    field("writeMessageButton", self.writeMessageButton);
  }

 private:
  // Static, so it needs nothing from the alert that is closing. Without the core defaults there is
  // no address to write to and nothing is sent; without a game adapter the mail still goes, with
  // an empty version.
  static void WriteToSupport() {
    const auto* core = FindThe<CoreDefaults::CoreDefaultsFeature>();
    if (!core) return;
    const Adapters::IGameAdapter* game = core->GameAdapter();
    EmailUtils::SendMailByUrl(core->PlayerId(), game ? game->ConfigVersion() : "", core->Params().SupportMail,
                              core->Params().SupportMailSubject);
  }
  Ref<Button> writeMessageButton;
};

}  // namespace

// Ties the alert types to their controllers. The last strings follow no single pattern, two ending
// in Template and two in Controller, so take them as they stand.
void DeclareRateAlerts() {
  DeclareAlertView<RateAlert, RateAlertController>("RateAlertController", "rateAlertTemplate");
  DeclareAlertView<BadRateAlert, BadRateAlertController>("BadRateAlertController", "badRateAlertTemplate");
  DeclareAlertView<ReviewRateAlert, ReviewRateAlertController>("ReviewRateAlertController",
                                                               "reviewRateAlertController");
  DeclareAlertView<RewardRateAlert, RewardRateAlertController>("RewardRateAlertController",
                                                               "rewardRateAlertController");
}

}  // namespace Tovaru::GameCore::Features::Alerts
