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

Rate::RateFeatureConfig RatePictures() {
  const auto* rate = FindThe<Rate::RateFeature>();
  return rate ? rate->Config() : Rate::RateFeatureConfig();
}

// With the game's icon on its background.
class GamePictureAlertController : public NoticeAlertController {
 public:
  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    NoticeAlertController::Fields(self, field);
    field("gameBgSprite", self.gameBgSprite, {.required = true});
    field("gameIconSprite", self.gameIconSprite, {.required = true});
  }

 protected:
  void ProcessShow() override {
    gameBgSprite->SetSprite(RatePictures().bgSprite).Forget();
    gameIconSprite->SetSprite(RatePictures().gameSprite).Forget();
    NoticeAlertController::ProcessShow();
  }

 private:
  Ref<AddressableSpriteView> gameBgSprite, gameIconSprite;
};

// Asks whether the player likes the game.
class RateAlertController final : public AlertControllerOf<RateAlert, GamePictureAlertController> {
 public:
  void OnCreated() override {
    GamePictureAlertController::OnCreated();
    OnClick(*goodRateButton, [this] { CloseWith(Payload().RateContinuedHandler); });
    OnClick(*badRateButton, [this] { CloseWith(Payload().BadRatedHandler); });
  }

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    GamePictureAlertController::Fields(self, field);
    field("goodRateButton", self.goodRateButton, {.required = true});
    field("badRateButton", self.badRateButton, {.required = true});
    field("titleText", self.titleText, {.required = true});
    field("goodRateSprite", self.goodRateSprite, {.required = true});
    field("goodRateButtonRect", self.goodRateButtonRect, {.required = true});
    field("goodRateSpriteLayout", self.goodRateSpriteLayout, {.required = true});
  }

 private:
  void ProcessShow() override {
    const auto* texts = FindThe<Localization::LocalizationFeature>();
    titleText->SetText(UpperText("TQGC_RATE_TITLE_2", texts ? texts->GetApplicationName() : ""));
    ShowLike(this).Forget();
    GamePictureAlertController::ProcessShow();
  }
  void ProcessClose() override {
    if (IsShown()) CloseWith(Payload().RatePostponedHandler);
  }
  static engine::Task<> ShowLike(Ref<RateAlertController> self) {
    co_await self->goodRateSprite->SetSprite(RatePictures().likeButtonSprite);
    const auto picture = self ? self->goodRateSprite->Image().GetSprite() : nullptr;
    if (!picture || picture->size.y <= 0) co_return;
    const engine::Vec2 size =
        picture->size * (self->goodRateButtonRect->Rect().Local().height / picture->size.y);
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
  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    NoticeAlertController::Fields(self, field);
    field("rewardCountText", self.rewardCountText, {.required = true});
    field("currencyIcon", self.currencyIcon, {.required = true});
  }

 private:
  void ProcessShow() override {
    rewardCountText->SetText(engine::Format("×{0}", Payload().RewardCount));
    currencyIcon->SetSprite(RatePictures().rewardSprite).Forget();
    NoticeAlertController::ProcessShow();
  }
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
  void OnCreated() override {
    GamePictureAlertController::OnCreated();
    OnClick(*reviewButton, [this] { CloseWith(Payload().AppRatedHandler); });
  }

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    GamePictureAlertController::Fields(self, field);
    field("titleText", self.titleText, {.required = true});
    field("reviewButton", self.reviewButton, {.required = true});
  }

 private:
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
  void OnCreated() override {
    GamePictureAlertController::OnCreated();
    OnClick(*writeMessageButton, [this] { CloseWith(WriteToSupport); });
  }

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    GamePictureAlertController::Fields(self, field);
    field("writeMessageButton", self.writeMessageButton, {.required = true});
  }

 private:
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

void DeclareRateAlerts() {
  DeclareAlertView<RateAlert, RateAlertController>("RateAlertController", "rateAlertTemplate");
  DeclareAlertView<BadRateAlert, BadRateAlertController>("BadRateAlertController", "badRateAlertTemplate");
  DeclareAlertView<ReviewRateAlert, ReviewRateAlertController>("ReviewRateAlertController",
                                                               "reviewRateAlertController");
  DeclareAlertView<RewardRateAlert, RewardRateAlertController>("RewardRateAlertController",
                                                               "rewardRateAlertController");
}

}  // namespace Tovaru::GameCore::Features::Alerts
