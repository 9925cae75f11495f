/*
 * Turns four kinds of framework alert into one plain content record and shows it in a shared
 * question panel. The factory tries each kind in turn, instantiates the panel for the first match
 * and fills it; Show then fades it in. Click subscriptions and the back press listener share one
 * bag, and each answer goes through Close, which empties that bag, gives the alert back and runs
 * the chosen handler while the panel still fades out.
 */
#include "framework/ui/alert_view.h"

#include "engine/scene/templates.h"
#include "engine/tween/tween.h"
#include "foundation/dates.h"
#include "framework/features/back_press_feature.h"
#include "framework/features/localization_feature.h"
#include "framework/features/tqgc.h"

using engine::Tween;
using engine::ui::Group;

namespace Tovaru::GameCore::Features::Alerts {

constexpr float kFadeSeconds = 0.2f;

// ---- The view ----

void AlertView::SetContent(Content content) {
  title->SetText(content.title);
  text->SetText(content.text);
  Offer(*accept, content.accept);
  // The button object is switched both ways, so an alert without a second answer shows no dead
  // button.
  cancel->GetObject().SetActive(content.cancel.has_value());
  if (content.cancel) Offer(*cancel, *content.cancel);

  auto* backPress = TQGC::GetFeature<BackPress::BackPressFeature>();
  if (!backPress) return;
  // The listener keeps its own copy of the content, as it is called long after SetContent has
  // returned. Reading cancel there relies on a rule: whoever sets backCancels must also give a
  // cancel answer.
  bag += backPress->AddListener([this, content] {
    if (content.backCancels) Close(content.cancel->handler);
    return true;
  });
}

void AlertView::Offer(engine::ui::Button& button, const Answer& answer) {
  button.GetObject().FindBelow<engine::ui::Label>()->SetText(answer.text);
  bag += button.OnClick().Subscribe([this, handler = answer.handler] { Close(handler); });
}

void AlertView::Show() {
  group->SetAlpha(0);
  Tween::Change(*group, &Group::Alpha, &Group::SetAlpha, 1, kFadeSeconds).SetRealTime();
}

// The handler comes by value because clearing the bag may destroy the subscription that held it.
void AlertView::Close(Block<> handler) {
  bag.Clear();  // one answer is enough
  group->SetInteractable(false);
  Tween::Change(*group, &Group::Alpha, &Group::SetAlpha, 0, kFadeSeconds).SetRealTime().OnDone([this] {
    GetObject().Destroy();
  });
  // The alert goes back before the handler runs, and neither waits for the fade. Only the
  // destruction of the object does.
  ReturnAlert();
  DelegateUtils::SafeInvoke(handler);
}

// ---- What the alerts say ----

namespace {

// Whole days, then the hours and minutes left over; spare seconds are dropped. 93784 gives 1 day,
// 26 % 24 = 2 hours and 1563 % 60 = 3 minutes.
std::string TimePlayed(int64_t seconds) {
  return Localize("TQGC_DHM_FORMAT", {seconds / 86400, seconds / 3600 % 24, seconds / 60 % 60});
}

AlertView::Content Describe(const ErrorAlert& alert) {
  return {alert.Title, alert.Desc, {alert.Button, alert.AcceptHandler}, {}};
}
AlertView::Content Describe(const YesNoAlert& alert) {
  return {Localize(alert.Header),
          Localize(alert.Message),
          {Localize(alert.ActionButtonText), alert.ActionHandler},
          AlertView::Answer{Localize(alert.CancelButtonText), alert.CancelHandler},
          true};
}
// Cancel is a real choice here, the cloud save, so backCancels stays false and the back key cannot
// pick a save by accident.
AlertView::Content Describe(const SaveSelectAlert& alert) {
  return {
      Localize("TQGC_SAVE_SELECT_TITLE"),
      Localize("TQGC_SAVE_SELECT_DESC", {TimePlayed(alert.LocalSaveTime), TimePlayed(alert.CloudSaveTime)}),
      {Localize("TQGC_SAVE_SELECT_LOCAL"), alert.LocalSelectedHandler},
      AlertView::Answer{Localize("TQGC_SAVE_SELECT_CLOUD"), alert.CloudSelectedHandler}};
}
AlertView::Content Describe(const SaveRestoreAlert& alert) {
  return {Localize("TQGC_SAVE_RESTORE_TITLE"),
          Localize("TQGC_SAVE_RESTORE_DESC"),
          {Localize("TQGC_SAVE_RESTORE_BTN"), alert.AcceptHandler},
          AlertView::Answer{Localize("TQGC_SAVE_START_OVER_BTN"), alert.CancelHandler}};
}

template <class T>
std::optional<AlertView::Content> TryDescribe(const Alert& alert) {
  // The cast also accepts types derived from T, which are then described as a T.
  const T* known = dynamic_cast<const T*>(&alert);
  return known ? std::optional(Describe(*known)) : std::nullopt;
}

}  // namespace

AlertController* CoreAlertViews::GetController(const std::shared_ptr<Alert>& alert, engine::Object& root) {
  auto content = TryDescribe<ErrorAlert>(*alert);
  if (!content) content = TryDescribe<YesNoAlert>(*alert);
  if (!content) content = TryDescribe<SaveSelectAlert>(*alert);
  if (!content) content = TryDescribe<SaveRestoreAlert>(*alert);
  // An unknown kind yields null before anything has been instantiated.
  if (!content) return nullptr;
  AlertView& view = engine::Instantiate("alerts/question", &root).Get<AlertView>();
  view.SetContent(std::move(*content));
  return &view;
}

}  // namespace Tovaru::GameCore::Features::Alerts
