/*
 * Shows the news of an update and hands over its gift. DeclareAppUpdateNews ties the controller to
 * its alert; ProcessShow then fills in texts and rewards from the payload, sizes the panel and
 * sets the shadow. CanTakeReward steers the rest: while it is true the alert cannot be closed and
 * the button takes the gift, and otherwise the button just closes. Padding has to change before
 * the shadow is decided, as UpdateShadow measures the finished layout.
 */
#include "framework/meta_ui/updates/app_update_news.h"

#include "engine/ui/scroll_view.h"
#include "engine/ui/ui_tweens.h"
#include "framework/localization/localization_feature.h"
#include "framework/meta_ui/rewards/reward_controllers.h"
#include "framework/meta_ui/updates/app_update_feature.h"
#include "framework/ui/alert_views/notice_controllers.h"
#include "framework/ui/widgets/sprite_views.h"

namespace Tovaru::GameCore::Features::Alerts {

namespace {

using engine::Object;
using engine::Ref;
using engine::ui::Label;

// One line among the news of an update.
class AppUpdateNewsChangeTextController final : public engine::Component {
 public:
  void Show(const std::string& key, engine::Color color) {
    textObject->SetKey(key);
    textObject->SetColor(color);
    graphicsImage->SetColor(color);
  }

  static void Fields(auto& self, auto& field) {
    field("textObject", self.textObject);
    field("graphicsImage", self.graphicsImage);
  }

 private:
  Ref<Label> textObject;
  Ref<engine::ui::Image> graphicsImage;
};

// Tells what an update has changed, and what it gives the player.
class AppUpdateNewsAlertController final : public FadingAlertControllerOf<AppUpdateNewsAlert> {
 public:
  void OnCreated() override {
    FadingAlertController::OnCreated();
    bag += confirmButton->OnClick().Subscribe([this] { ProcessActionButton(); });
    bag += scrollRect->OnMoved().Subscribe([this](engine::Vec2) { OnScrollValueChanged(); });
    // Hidden from the start, also for news without a gift; ProcessActionButton brings it up once
    // the gift is taken.
    closeButtonContainer->SetActive(false);
  }

  static void Fields(auto& self, auto& field) {
    FadingAlertController::Fields(self, field);
    field("closeButtonContainer", self.closeButtonContainer);
    field("headerText", self.headerText);
    field("descriptionText", self.descriptionText);
    // Instantiate gets this text, and without it ShowTexts has nothing to build the lines of
    // changes from.
    field("changeTextTemplate", self.changeTextTemplate, {.required = true});
    field("scrollRect", self.scrollRect);
    field("changesRoot", self.changesRoot);
    field("backgroundView", self.backgroundView);
    field("gameIconView", self.gameIconView);
    field("confirmButton", self.confirmButton);
    field("confirmButtonLabel", self.confirmButtonLabel);
    field("buttonContainer", self.buttonContainer);
    field("contentShadowImage", self.contentShadowImage);
    field("scrollContentLayoutGroup", self.scrollContentLayoutGroup);
    field("rewardsRoot", self.rewardsRoot);
    field("shadowContentSize", self.shadowContentSize);
    field("shadowRewardSize", self.shadowRewardSize);
    field("rewardsOffsetSize", self.rewardsOffsetSize);
  }

 private:
  // True until the button is pressed, and only if there is a reward at all. Checking alert first
  // keeps Payload from being read without one.
  bool CanTakeReward() const { return alert && Payload().CanTakeReward() && !rewardTaken; }
  void ProcessBackPress() override { ProcessClose(); }
  void ProcessClose() override {
    if (!CanTakeReward()) Hide();  // or he would get his gift only after another start
  }

  void ProcessShow() override {
    const auto* updates = FindThe<AppUpdate::AppUpdateFeature>();
    // A copy, or the default white look when the feature is absent, so the alert can be shown
    // without it.
    const AppUpdate::AppUpdateNewsView look = updates ? updates->NewsView() : AppUpdate::AppUpdateNewsView();
    ShowTexts(look);
    rewardsRoot->SetActive(CanTakeReward());
    Rewards::SpawnRewardViews(Payload().RewardSet, "small", *rewardsRoot);
    confirmButtonLabel->SetText(UpperText(CanTakeReward() ? "TQGC_UPDATE_NEWS_TAKE" : "UNDERSTANDABLY"));
    gameIconView->SetSprite(look.gameIcon).Forget();
    backgroundView->SetSprite(look.background).Forget();
    FadingAlertController::ProcessShow();
    // The room for the reward goes in before the shadow is judged and the text scrolled to its
    // top, since it changes the height both depend on.
    AddRoomBelowText(CanTakeReward() ? rewardsOffsetSize : 0);
    UpdateShadow();
    scrollRect->SetNormalizedPosition({0, 1});
  }
  // The panel is no higher than both need.
  void AddRoomBelowText(float height) {
    // Adds to the padding that is there, so the same amount with a minus takes it back once the
    // gift is gone.
    engine::ui::Padding padding = scrollContentLayoutGroup->GetPadding();
    padding.bottom += height;
    scrollContentLayoutGroup->SetPadding(padding);
    engine::RectTransform& panel = scrollRect->GetObject().Parent()->Rect();
    // With a content of 300 in a view of 400, HiddenHeight gives -100, spare is 100 and the panel
    // gets 100 shorter. With a content of 500 it gives 100, spare is 0 and the panel stays as it
    // is.
    const float spare = std::max(-HiddenHeight(), 0.0f);
    engine::ui::SetLength(panel, engine::ui::Axis::Vertical, panel.Local().height - spare);
  }
  // Of the text; below 0 while there is room for more.
  float HiddenHeight() const {
    // Padding or lines may have changed a moment ago; unless the layout is finished now, the
    // heights read below are the old ones.
    The<engine::ui::Layouts>().FinishNow();
    const Object& content = *scrollRect->Content();
    return content.Rect().Local().height - content.Parent()->Rect().Local().height;
  }
  void ShowTexts(const AppUpdate::AppUpdateNewsView& look) {
    headerText->SetText(UpperText(Payload().HeaderKey));
    headerText->SetColor(look.headerColor);
    descriptionText->SetText(UpperText(Payload().DescriptionKey));
    descriptionText->SetColor(look.descriptionColor);
    for (const std::string& key : Payload().ChangeKeysList) {
      engine::Instantiate(changeTextTemplate, changesRoot.Get())
          .Get<AppUpdateNewsChangeTextController>()
          .Show(key, look.changesColor);
    }
  }

  void ProcessActionButton() {
    if (!CanTakeReward()) return ProcessClose();
    // Set first, because UpdateShadow below asks CanTakeReward, and a second press must not get
    // past the check above.
    rewardTaken = true;
    buttonContainer->SetActive(false);
    rewardsRoot->SetActive(false);
    closeButtonContainer->SetActive(true);
    AddRoomBelowText(-rewardsOffsetSize);
    UpdateShadow();
    OnScrollValueChanged();
    // Either feature may be absent, and then its part is left out.
    if (auto* updates = FindThe<AppUpdate::AppUpdateFeature>()) updates->NoteGiftTaken();
    if (auto* rewards = FindThe<Rewards::RewardsFeature>()) rewards->TakeRewards(Payload().RewardSet);
  }

  // The shadow says that there is more to read, and sets the gift off from the text.
  void UpdateShadow() {
    // A hidden rest of up to 1 does not count as more to read. While the gift is open the shadow
    // shows even if the whole text fits.
    const bool isLong = HiddenHeight() > 1;
    engine::ui::SetLength(contentShadowImage->Rect(), engine::ui::Axis::Vertical,
                          CanTakeReward() ? shadowRewardSize : shadowContentSize);
    contentShadowImage->GetObject().SetActive(isLong || CanTakeReward());
  }
  void OnScrollValueChanged() {
    const float target = scrollRect->NormalizedPosition().y > 0 ? 1 : 0;
    // The order of the checks counts: with the shadow off, shadowTarget stays as it was, so the
    // fade still runs once it is on again. The exchange drops repeats, or each bit of scrolling
    // would restart the fade.
    if (!contentShadowImage->GetObject().IsActive() || std::exchange(shadowTarget, target) == target) return;
    engine::Tween::KillAll(*contentShadowImage);
    engine::ui::Fade(*contentShadowImage, target, 0.25f).SetRealTime();
  }

  Ref<Object> closeButtonContainer, changesRoot, buttonContainer, rewardsRoot;
  Ref<Label> headerText, descriptionText, confirmButtonLabel;
  std::string changeTextTemplate;
  Ref<engine::ui::ScrollView> scrollRect;
  Ref<AddressableSpriteView> backgroundView, gameIconView;
  Ref<engine::ui::Button> confirmButton;
  Ref<engine::ui::Image> contentShadowImage;
  Ref<engine::ui::ColumnLayout> scrollContentLayoutGroup;
  float shadowContentSize = 105, shadowRewardSize = 148, rewardsOffsetSize = 56;
  // Neither 0 nor 1, so the first target differs from it whichever it is.
  float shadowTarget = -1;
  bool rewardTaken = false;
};

}  // namespace

void DeclareAppUpdateNews() {
  The<engine::ComponentTypes>().Add<AppUpdateNewsChangeTextController>("AppUpdateNewsChangeTextController");
  DeclareAlertView<AppUpdateNewsAlert, AppUpdateNewsAlertController>("AppUpdateNewsAlertController",
                                                                     "appUpdateNewsAlertController");
}

}  // namespace Tovaru::GameCore::Features::Alerts
