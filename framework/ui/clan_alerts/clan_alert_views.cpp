/*
 * Fills and runs the views of the clan alerts: badges, sheets that slide in, and the question
 * before a reset of perks. DeclareClanAlerts() ties each alert type to a controller and a template
 * name. The controllers read their alert through Payload() and take pictures and descriptions from
 * the clan source, which may be absent; the views then show what the alert alone can tell.
 * Controllers that override ProcessShow() fill their widgets first and call the base afterwards.
 * Pictures are set without waiting for them, so texts do not depend on them.
 */
#include "framework/ui/clan_alerts/clan_alert_views.h"

#include "engine/ui/label.h"
#include "framework/alerts/clan_alerts.h"
#include "framework/device/core_defaults_feature.h"
#include "framework/ui/alert_views/notice_controllers.h"
#include "framework/ui/clan_alerts/badge_alert_animator.h"
#include "framework/ui/widgets/sprite_views.h"
#include "framework/ui/widgets/toggled_item.h"

namespace Tovaru::GameCore::Features::Alerts {

namespace {

using engine::Ref;
using engine::ui::Button;
using engine::ui::Label;

// Null when there is no clan source. Callers ask anew at each use and check the result instead of
// keeping the pointer.
IClanAlertSource* ClanSource() { return FindThe<IClanAlertSource>(); }

// ---- Badges ----

class BadgeViewController : public NoticeAlertController {
 public:
  void OnCreated() override {
    NoticeAlertController::OnCreated();
    // The entrance starts with the creation of the view and not in ProcessShow(), which only
    // supplies texts and pictures.
    badgeAlertAnimator->StartAnimation();
  }

  static void Fields(auto& self, auto& field) {
    NoticeAlertController::Fields(self, field);
    field("badgeImage", self.badgeImage);
    field("badgeLightImage", self.badgeLightImage);
    field("titleText", self.titleText);
    field("descriptionText", self.descriptionText);
    field("badgeAlertAnimator", self.badgeAlertAnimator);
  }

 protected:
  void ProcessClose() override {
    // A request to close during the entrance is dropped, not remembered. One that comes after 1.2
    // s does nothing, and the player has to ask again once the 1.3 s are over.
    if (!badgeAlertAnimator->IsAnimationsActive()) Hide();
  }
  void ShowBadge(const AddressableSprites::AddressableSprite& icon, bool isNew,
                 const std::string& description) {
    titleText->SetText(UpperText(isNew ? "CLANS_PLAYER_BADGES_NEW_REWARD" : "CLANS_BADGES_ABOUT_TITLE"));
    descriptionText->SetText(description);
    // Without a picture both images stay as the template has them, while the title and description
    // are already set.
    if (!icon.Exists()) return;
    badgeImage->SetSprite(icon).Forget();
    badgeLightImage->SetSprite(icon).Forget();
  }

 private:
  Ref<AddressableSpriteView> badgeImage, badgeLightImage;
  Ref<Label> titleText, descriptionText;
  Ref<BadgeAlertAnimator> badgeAlertAnimator;
};

// Shows a badge, and whether it is a new one.
class BadgeAlertController final : public AlertControllerOf<BadgeAlert, BadgeViewController> {
 public:
  static void Fields(auto& self, auto& field) {
    BadgeViewController::Fields(self, field);
    field("buttonText", self.buttonText);
  }

 private:
  void ProcessShow() override {
    // Reads only what BadgeAlert offers, because DeclareClanAlerts() uses this controller for the
    // player's badges and for those of the clan.
    const BadgeAlert& badge = Payload();
    ShowBadge(badge.BadgeIcon, badge.NewAward, badge.Description);
    buttonText->SetText(UpperText(badge.NewAward ? "CLANS_BADGES_NEW_BADGE_BUTTON" : "UNDERSTANDABLY"));
    BadgeViewController::ProcessShow();
  }
  Ref<Label> buttonText;
};

// Shows the player's new badge, and offers to wear it.
class NewPlayerBadgeAlertController final
    : public AlertControllerOf<NewPlayerBadgeAlert, BadgeViewController> {
 public:
  void OnCreated() override {
    BadgeViewController::OnCreated();
    OnClick(*confirmButton, [this] {
      // The action holds its own copy of the payload, so it does not need the alert when it runs.
      // The clan source is looked up at that moment too, and without one no badge is put on.
      CloseWith([badge = Payload()] {
        if (auto* clans = ClanSource()) clans->SetActiveBadge(badge.BadgeId, badge.BadgeLevel);
      });
    });
  }

  static void Fields(auto& self, auto& field) {
    BadgeViewController::Fields(self, field);
    field("confirmButton", self.confirmButton);
    field("backText", self.backText);
    field("playerPlace", self.playerPlace);
  }

 private:
  void ProcessShow() override {
    const NewPlayerBadgeAlert& badge = Payload();
    backText->SetKey("TQGC_CANCEL");
    if (auto* clans = ClanSource()) {
      ShowBadge(clans->GetLargeBadgeIcon(badge), badge.IsNewBadge, clans->GetBadgeDescription(badge));
      clans->ShowPlayerWithBadge(*playerPlace, badge);
    } else {
      // Without a clan source the title still tells whether the badge is new, the description is
      // empty, and the empty picture makes ShowBadge() leave the images alone.
      ShowBadge({}, badge.IsNewBadge, "");
    }
    BadgeViewController::ProcessShow();
  }
  Ref<Button> confirmButton;
  Ref<Label> backText;
  Ref<engine::Object> playerPlace;
};

// ---- Sheets ----

// Slides in on the first visit to a clan's chat, and tells how to answer a message.
class ChatMentionAlertController : public SlidingAlertController {
 protected:
  void ProcessHide() override {
    SlidingAlertController::ProcessHide();
    ReturnAlert();
  }
};

// Slides in when the player has got a new sticker.
class NewStickerAlertController final : public AlertControllerOf<NewStickerAlert, SlidingAlertController> {
 public:
  void OnStarted() override {
    SlidingAlertController::OnStarted();
    // The bag keeps the subscription, and with it the calls to UpdateView(), for as long as this
    // controller holds it.
    if (auto* clans = ClanSource()) bag += clans->HoldStickers([this] { UpdateView(); });
    // Called directly as well, so the description appears without a clan source and without
    // waiting for the first call from HoldStickers().
    UpdateView();
  }

  static void Fields(auto& self, auto& field) {
    SlidingAlertController::Fields(self, field);
    field("stickerImage", self.stickerImage);
    field("descriptionText", self.descriptionText);
  }

 private:
  void ProcessHide() override {
    SlidingAlertController::ProcessHide();
    ReturnAlert();
  }
  void UpdateView() {
    // HoldStickers() can call at a moment when no alert is set, and Payload() must not be read
    // then. Repeated calls do no harm: they set the same text again and pick up the picture once
    // it exists.
    if (!alert) return;
    descriptionText->SetText(Payload().Description);
    // A missing source gives an empty sprite, so the one Exists() check below covers both a
    // missing source and a missing picture.
    const auto picture =
        ClanSource() ? ClanSource()->GetStickerPicture(Payload().StickerId) : IClanAlertSource::Sprite();
    if (picture.Exists()) stickerImage->SetSprite(picture).Forget();
  }
  Ref<AddressableSpriteView> stickerImage;
  Ref<Label> descriptionText;
};

// The switch shows the wish until the player is back from the device's settings.
class ClanPushAlertController final : public SlidingAlertController {
 public:
  void OnCreated() override {
    SlidingAlertController::OnCreated();
    bag += pushButton->OnClick().Subscribe([this] { SetAsked(true); });
    // Half a second after the return, in real time, the switch goes back and the button works
    // again, whatever the player chose in the settings. If the permission was given,
    // UpdateAuthorization(true) closes the sheet.
    bag += The<AppEvents>().OnResume(AppEventPriority::Game, [this] {
      engine::Tween::After(0.5f, [this] { SetAsked(false); }).SetRealTime().SetTarget(*this);
    });
  }
  void OnStarted() override {
    SlidingAlertController::OnStarted();
    // The switch only displays a state. Taps go to pushButton, and SetAsked() moves the switch.
    pushToggle->SetInteractable(false);
    SetAsked(false);
  }
  void UpdateAuthorization(bool isAuthorized) {
    if (isAuthorized) ProcessClose();
  }

  static void Fields(auto& self, auto& field) {
    SlidingAlertController::Fields(self, field);
    field("pushButton", self.pushButton);
    field("pushToggle", self.pushToggle);
  }

 private:
  void SetAsked(bool isAsked) {
    // Button and switch are always set to opposite states: while the wish is shown, the button
    // takes no second tap.
    pushButton->SetInteractable(!isAsked);
    pushToggle->SetActivity(isAsked);
  }
  Ref<Button> pushButton;
  Ref<ToggledItem> pushToggle;
};

// Asks before the perks of a clan are reset, with what comes back and what it costs.
class PerksResetAlertController final : public NoticeAlertControllerOf<PerksResetAlert> {
 public:
  void OnCreated() override {
    NoticeAlertController::OnCreated();
    // The handler is taken from the payload at the click, not when the view is created, and goes
    // to CloseWith(), so closing in another way does not pass it on.
    OnClick(*confirmButton, [this] { CloseWith(Payload().ClickHandler); });
  }

  static void Fields(auto& self, auto& field) {
    NoticeAlertController::Fields(self, field);
    field("upgradeText", self.upgradeText);
    field("pointsText", self.pointsText);
    field("priceText", self.priceText);
    field("confirmButton", self.confirmButton);
    field("currencySpritePackView", self.currencySpritePackView);
    field("perkPointsImage", self.perkPointsImage);
  }

 private:
  void ProcessShow() override {
    upgradeText->SetText(Payload().UpgradesText);
    pointsText->SetText(std::to_string(Payload().PointsCount));
    priceText->SetText(Payload().Price);
    // The view gets a pointer into the feature's own configuration, not a copy made here. Without
    // the feature it keeps the sprite pack it has.
    if (const auto* core = FindThe<CoreDefaults::CoreDefaultsFeature>())
      currencySpritePackView->SetSpritePack(&core->Config().hardCurrencyIconPack);
    // Without a clan source the image of the perk points stays as the template has it.
    if (const auto* clans = ClanSource()) perkPointsImage->SetSprite(clans->GetPerkPointIcon()).Forget();
    NoticeAlertController::ProcessShow();
  }
  Ref<Label> upgradeText, pointsText, priceText;
  Ref<Button> confirmButton;
  Ref<SpritePackView> currencySpritePackView;
  Ref<AddressableSpriteView> perkPointsImage;
};

}  // namespace

void DeclareClanAlerts() {
  // The animator is a component of its own, which the badge views refer to by a field, so it needs
  // a type name beside the controllers.
  The<engine::ComponentTypes>().Add<BadgeAlertAnimator>("BadgeAlertAnimator");
  DeclareAlertView<NewStickerAlert, NewStickerAlertController>("NewStickerAlertController",
                                                               "newStickerAlertTemplate");
  DeclareAlertView<PerksResetAlert, PerksResetAlertController>("PerksResetAlertController",
                                                               "perksResetAlertTemplate");
  DeclareAlertView<PlayerBadgeAlert, BadgeAlertController>("BadgeAlertController",
                                                           "playerBadgeAlertTemplate");
  DeclareAlertView<NewPlayerBadgeAlert, NewPlayerBadgeAlertController>("NewPlayerBadgeAlertController",
                                                                       "newPlayerBadgeAlertTemplate");
  // The same controller under the same type name as for PlayerBadgeAlert; only the alert type and
  // the template differ.
  DeclareAlertView<ClanBadgeAlert, BadgeAlertController>("BadgeAlertController", "clanBadgeAlertTemplate");
  // This sheet needs nothing beyond sliding in and out, so the base controller serves it directly.
  DeclareAlertView<ClanPushDescriptionAlert, SlidingAlertController>("SlidingAlertController",
                                                                     "clanPushDescriptionAlertController");
  DeclareAlertView<ClanPushAlert, ClanPushAlertController>("ClanPushAlertController",
                                                           "clanPushAlertController");
  DeclareAlertView<ChatMentionAlert, ChatMentionAlertController>("ChatMentionAlertController",
                                                                 "chatMentionAlertController");
}

}  // namespace Tovaru::GameCore::Features::Alerts
