/*
 * Drives the framework's question, error, tracking and update alerts, and registers which view
 * serves which alert. Buttons, closing and the back key lead to a handler picked from the payload;
 * Answer decides whether it still counts, and only then does the view hide. Question views are
 * reused: a view that has slid out goes back to the alerts feature, and AskQuestion takes it again
 * for the next question. The other views are registered by template name. Texts are set out of the
 * alert, while sprites load later and are checked again on arrival.
 */
#include "framework/ui/alert_views/alert_views.h"

#include "engine/ui/ui_tweens.h"
#include "foundation/base/native_utils.h"
#include "framework/core/tqgc.h"
#include "framework/device/core_defaults_feature.h"
#include "framework/localization/localization_feature.h"
#include "framework/ui/alert_views/awards.h"
#include "framework/ui/alert_views/consent_alerts.h"
#include "framework/ui/alert_views/notice_controllers.h"
#include "framework/ui/alert_views/save_alert_views.h"

using engine::Asset;
using engine::Ease;
using engine::Ref;
using engine::Sprite;
using engine::Task;
using engine::Tween;

namespace Tovaru::GameCore::Features::Alerts {

using Localization::LocalizationFeature;
using Localization::Modificator;

// ---- Questions ----

void YesNoAlertController::OnCreated() {
  ClosableAlertController::OnCreated();
  atlas = The<Scaling::UICache>().TakeAtlas("core");
  bag += okButton->OnClick().Subscribe([this] { Finish(&YesNoAlert::ActionHandler); });
  // Cancel, the background and the back key all end in ProcessClose, so they give the same answer.
  bag += cancelButton->OnClick().Subscribe([this] { ProcessClose(); });
  if (backgroundCloseButton) {
    bag += backgroundCloseButton->OnClick().Subscribe([this] { ProcessClose(); });
  }
  content->SetActive(false);  // until it slides in
}

void YesNoAlertController::UpdateView() {
  const YesNoAlert& question = Payload();
  header->SetText(Localize(question.Header, {}, Modificator::ToUpper));
  message->SetText(Localize(question.Message));
  okButtonText->SetText(Localize(question.ActionButtonText, {}, Modificator::ToUpper));
  cancelButtonText->SetText(Localize(question.CancelButtonText, {}, Modificator::ToUpper));

  const YesNoAlertViewData* look = alerts->Config().alertsParams.ViewDataByType(question.Type);
  // Without a look the view keeps the colours and the button sprite it already has, which in a
  // reused view are those of an earlier question.
  if (!look) return;
  header->SetColor(look->headerColor);
  message->SetColor(look->textColor);
  okButtonText->SetColor(look->okButtonTextColor);
  cancelButtonText->SetColor(look->cancelButtonTextColor);
  background->SetColor(look->backgroundColor);
  wantedSprite = look->buttonSpriteName;
  if (atlas && !wantedSprite.empty()) ShowButton(this, wantedSprite).Forget();
}

// The view may be gone or may serve another question by the time the sprite has loaded. So the
// task holds a Ref and its own copy of the name, and compares that with wantedSprite afterwards.
// If "button_red" arrives when "button_green" is wanted, it is dropped.
Task<> YesNoAlertController::ShowButton(Ref<YesNoAlertController> self, std::string sprite) {
  Asset<Sprite> loaded = co_await self->atlas->Get(sprite);
  const bool isStillWanted = self && self->wantedSprite == sprite;
  if (isStillWanted && loaded) self->okButtonImage->SetSprite(loaded);
}

// The pointer to member selects which handler of the payload is the answer. Further clicks during
// the slide stop at the first check, so a question is answered once. The alert is returned before
// Hide, which lets the next question appear while this one still moves out.
void YesNoAlertController::Finish(Block<> YesNoAlert::*handler) {
  if (!alert || !Answer(Payload().*handler)) return;
  ReturnAlert();
  Hide();
}

void YesNoAlertController::ProcessShow() {
  ClosableAlertController::ProcessShow();
  GetObject().SetActive(true);
  content->SetActive(true);
  // Starts one panel height below its place: a panel 600 high moves from y -600 to 0.
  Slide(-content->Rect().Size().y, 0, Ease::OutQuad);
}

void YesNoAlertController::ProcessHide() {
  ClosableAlertController::ProcessHide();
  // Starts from wherever the panel is now, so an answer given during the slide in does not make it
  // jump.
  Slide(content->Rect().AnchoredPosition().y, -content->Rect().Size().y, Ease::InQuad, [this] {
    GetObject().SetActive(false);
    // Only now can the view be taken again; a question that comes during the slide needs another
    // view. With the alerts feature gone nobody could reuse it, so it is destroyed.
    if (alerts) return alerts->ReturnController(this);
    GetObject().Destroy();
  });
}

void YesNoAlertController::Slide(float from, float to, Ease ease, std::function<void()> done) {
  // A slide that is still running would go on moving the content against the new one.
  Tween::KillAll(*content);
  content->Rect().SetAnchoredPosition({0, from});
  // Real time keeps the panel moving while the game's time scale is 0.
  Tween::MoveAnchored(*content, {0, to}, kSeconds).SetEase(ease).SetRealTime().OnDone(std::move(done));
}

// ---- Errors ----

void ErrorAlertController::OnCreated() {
  FadingAlertController::OnCreated();
  bag += acceptButton->OnClick().Subscribe([this] {
    // Unlike a question, this does not call ReturnAlert before hiding, so the next alert does not
    // overlap the fade.
    if (alert && Answer(Payload().AcceptHandler)) Hide();
  });
}

void ErrorAlertController::UpdateView() {
  headerText->SetText(Payload().Title);
  descriptionText->SetText(Payload().Desc);
  acceptButtonText->SetText(Payload().Button);
  acceptButton->GetObject().SetActive(bool(Payload().AcceptHandler));
}

// ---- Tracking ----

void AppTrackingAlertController::OnCreated() {
  FadingAlertController::OnCreated();
  bag += allowButton->OnClick().Subscribe([this] { Finish(&AppTrackingAlert::ApproveHandler); });
  bag += notNowButton->OnClick().Subscribe([this] { ProcessClose(); });
}

void AppTrackingAlertController::ProcessShow() {
  const AppTrackingAlertParams& params = alerts->Config().appTrackingAlertParams;
  const auto* texts = FindThe<LocalizationFeature>();
  // The configured key wins, then the name from the localization feature; with neither, the
  // paragraph is filled with an empty name.
  const std::string name = !params.appNameKey.empty() ? Localize(params.appNameKey)
                           : texts                    ? texts->GetApplicationName()
                                                      : "";
  gameParagraphText->SetText(Localize(gameParagraphKey, {name}));
  ShowIcon(iconImage, params.iconSprite).Forget();
  FadingAlertController::ProcessShow();
}

// The image is switched on only together with a loaded sprite; a failed load leaves it as it was.
// The Ref is tested after the wait because the alert may have been closed meanwhile.
Task<> AppTrackingAlertController::ShowIcon(Ref<engine::ui::Image> image,
                                            AddressableSprites::AddressableSprite sprite) {
  Asset<Sprite> loaded = co_await sprite.LoadAsync();
  if (!image || !loaded) co_return;
  image->SetSprite(loaded);
  image->GetObject().SetActive(true);
}

void AppTrackingAlertController::Finish(Block<AppTrackingAlert::Query> AppTrackingAlert::*handler) {
  if (!alert) return;
  // Answer takes a handler without arguments, so the handler and its query are copied into one
  // that has none.
  auto answer = [handler = Payload().*handler, query = Payload().HandlerSubject] {
    DelegateUtils::SafeInvoke(handler, query);
  };
  if (Answer(answer)) Hide();
}

// ---- Updates ----

void AppUpdateAlertController::OnCreated() {
  FadingAlertController::OnCreated();
  // The click neither answers nor hides, which keeps the alert up for another try. Without the
  // defaults feature there is no link and nothing happens.
  bag += storeButton->OnClick().Subscribe([] {
    auto* defaults = FindThe<CoreDefaults::CoreDefaultsFeature>();
    if (defaults) NativeUtils::OpenApplicationStore(defaults->Params().AppStoreLink);
  });
}

// ---- Which alert gets which view ----

namespace {

// Takes a returned view if there is one, else makes one from the template. The cast holds only as
// long as nothing but YesNoAlertControllers is given to ReturnController. Both ways end in
// UpdateView, since a reused view still carries the texts of its last question.
AlertController* AskQuestion(AlertsFeature& alerts, const std::shared_ptr<Alert>& question) {
  auto* view = static_cast<YesNoAlertController*>(alerts.TakeController());
  if (view) {
    view->Inject(alerts, question);
  } else {
    view =
        &alerts.MakeView<YesNoAlertController>(AlertViews::Template(alerts, "yesNoAlertTemplate"), question);
  }
  view->UpdateView();
  return view;
}

}  // namespace

void DeclareAlertViews() {
  auto& types = The<engine::ComponentTypes>();
  types.Add<YesNoAlertController>("YesNoAlertController");
  types.Add<ErrorAlertController>("ErrorAlertController");
  types.Add<AppUpdateAlertController>("AppUpdateAlertController");
  types.Add<SaveRestoreAlertController>("SaveRestoreAlertController");
  types.Add<SaveSelectAlertController>("SaveSelectAlertController");
  types.Add<AppTrackingAlertController>("AppTrackingAlertController");

  AlertViews& views = The<AlertViews>();
  // Questions need a function of their own because their views are reused. Of the others, those
  // with an UpdateView name it here to have their texts filled in; the rest name just their class.
  views.Add<YesNoAlert>(AskQuestion);
  views.Add<ErrorAlert>("errorAlertTemplate", &ErrorAlertController::UpdateView);
  views.Add<AppUpdateAlert, AppUpdateAlertController>("appUpdateAlertTemplate");
  views.Add<SaveRestoreAlert, SaveRestoreAlertController>("saveRestoreTemplate");
  views.Add<SaveSelectAlert>("saveSelectAlert", &SaveSelectAlertController::UpdateView);
  views.Add<AppTrackingAlert, AppTrackingAlertController>("appTrackingAlertTemplate");

  types.Add<NoticeAlertController>("NoticeAlertController");
  DeclareAwardAlerts();
  DeclareConsentAlerts();
}

}  // namespace Tovaru::GameCore::Features::Alerts
