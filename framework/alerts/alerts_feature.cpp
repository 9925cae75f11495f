/*
 * Runs the queue of alerts. An alert leaves it when there is a root, no other alert is active and
 * no held blocker overlaps its kind. CheckAlerts tests all this, so whatever clears such an
 * obstacle calls it again: a new root, a hidden or closed alert, a released blocker. Views come
 * from the game's factories first and from AlertViews after them. A view hands its alert back
 * through HideAlert, which lets the next one in.
 */
#include "framework/alerts/alerts_feature.h"

#include "engine/platform/processes.h"
#include "engine/ui/pointer.h"
#include "framework/localization/localization_feature.h"

using engine::Object;

namespace Tovaru::GameCore::Features::Alerts {

// What waits already is shown by whatever comes next, when all other features are there too.
engine::Task<AsyncResult> AlertsFeature::InitProcess(FeaturesInitOptions options, IFeatureStorage&) {
  // Set directly, as SetRoot would start showing the queue at once.
  if (options.AlertsRoot) root = options.AlertsRoot;
  for (auto& factory : options.AlertControllerFactories) AddFactory(factory);
  co_return {};
}

// ---- The queue ----

void AlertsFeature::AddAlert(std::shared_ptr<Alert> alert) {
  if (!alert) return;
  alertsQueue.push_back(alert);
  CheckAlerts();
  // Raised for an alert that still waits in the queue as well, so it does not mean that a view is
  // visible.
  shown.Raise(*alert);
}

// Skips the queue and the blockers and may join alerts that are already active. The queue then
// waits until this one is gone too.
void AlertsFeature::AddForegroundAlert(std::shared_ptr<Alert> alert) {
  if (!alert) return;
  if (AlertController* view = GetController(alert)) Activate(std::move(alert), *view);
}

void AlertsFeature::CheckAlerts() {
  // An alert without a view is dropped and the loop tries the next; one with a view fills
  // activeAlerts and so ends the loop.
  while (root && activeAlerts.empty()) {
    // Blocked alerts keep their place: if the first is blocked and the second is not, the second
    // is shown and the first stays at the head.
    auto next = std::find_if(alertsQueue.begin(), alertsQueue.end(),
                             [&](auto& alert) { return !HasBlockers(alert->Kind()); });
    if (next == alertsQueue.end()) return;
    std::shared_ptr<Alert> alert = *next;
    alertsQueue.erase(next);
    if (AlertController* view = GetController(alert)) Activate(std::move(alert), *view);
  }
}

void AlertsFeature::Activate(std::shared_ptr<Alert> alert, AlertController& view) {
  // Listed before the view is touched, so a CheckAlerts that happens meanwhile does not start
  // another alert.
  activeAlerts.push_back({std::move(alert), &view});
  engine::The<engine::ui::Pointers>().SetFocus(nullptr);  // keys are for the alert now, not for a field below
  Object& object = view.GetObject();
  object.SetParent(root.Get());
  object.GetOrAddRect().SetSizeDelta({});
  object.Rect().SetAnchoredPosition({});
  // The largest index puts the view behind all its siblings in order.
  object.SetSiblingIndex(std::numeric_limits<size_t>::max());
  view.Show();
}

void AlertsFeature::HideAlert(const Alert* alert) {
  auto at = std::find_if(activeAlerts.begin(), activeAlerts.end(),
                         [&](auto& active) { return active.alert.get() == alert; });
  if (at == activeAlerts.end()) return;
  // Keeps the alert alive for the event, which is raised after the entry is gone and the next
  // alert has had its turn.
  const std::shared_ptr<Alert> done = at->alert;
  activeAlerts.erase(at);
  CheckAlerts();
  hidden.Raise(*done);
}

engine::Subscription AlertsFeature::HideAlerts() {
  for (ActiveAlert& active : activeAlerts) {
    // The flag marks what has been switched off here, so ShowAlerts switches on just those.
    if (std::exchange(active.isHidden, true) || !active.view) continue;
    active.view->GetObject().SetActive(false);
  }
  return hiding.Take();
}

void AlertsFeature::ShowAlerts() {
  for (ActiveAlert& active : activeAlerts) {
    if (!std::exchange(active.isHidden, false) || !active.view) continue;
    active.view->GetObject().SetActive(true);
  }
}

void AlertsFeature::HideLastAlert() {
  if (activeAlerts.empty()) return;
  // Taken off the list before its view is destroyed. Unlike HideAlert, neither this nor
  // CloseAllAlerts raises `hidden`.
  const ActiveAlert last = std::move(activeAlerts.back());
  activeAlerts.pop_back();
  Destroy(last);
  CheckAlerts();
}

void AlertsFeature::CloseAllAlerts() {
  // The exchange empties the list first, so the loop runs over a list that nothing else can
  // change.
  for (const ActiveAlert& active : std::exchange(activeAlerts, {})) Destroy(active);
  CheckAlerts();
}

// The view must neither answer nor hand its alert back any more: the same one may be shown again by then.
void AlertsFeature::Destroy(const ActiveAlert& ending) {
  if (!ending.view) return;
  ending.view->alert = nullptr;
  ending.view->GetObject().Destroy();
}

// ---- Blockers ----

engine::Subscription AlertsFeature::AddBlocker(AlertKinds kinds) {
  const auto checkAgain = [this](bool isHeld) {
    if (!isHeld) CheckAlerts();
  };
  // Callers that block the same kinds share one entry, made on the first request.
  return blockers.try_emplace(kinds, checkAgain).first->second.Take();
}

bool AlertsFeature::HasBlockers(AlertKinds kinds) const {
  return std::any_of(blockers.begin(), blockers.end(),
                     [&](const auto& each) { return each.second.IsHeld() && Overlap(each.first, kinds); });
}

// ---- Views ----

void AlertsFeature::SetRoot(engine::Ref<Object> next) {
  root = std::move(next);
  CheckAlerts();
}

void AlertsFeature::AddFactory(std::shared_ptr<IAlertControllerFactory> factory) {
  // The same factory can arrive twice, from ShowStartError and then from InitProcess, but must be
  // asked once.
  if (factory && std::find(factories.begin(), factories.end(), factory) == factories.end()) {
    factories.push_back(std::move(factory));
  }
}

// A view that cannot be made costs its alert, never those behind it. But behind an error the game
// waits for an answer that would never come.
AlertController* AlertsFeature::GetController(const std::shared_ptr<Alert>& alert) {
  try {
    // An index stays usable if a factory adds another one while it is asked; an iterator might
    // not.
    for (size_t i = 0; i < factories.size(); ++i) {
      AlertController* view = factories[i]->GetController(alert);
      if (view && !view->HasEnded()) return view;
    }
    return engine::The<AlertViews>().Make(*this, alert);
  } catch (const std::exception& problem) {
    engine::LogCaught("An alert has no view");
    if (dynamic_cast<const ErrorAlert*>(alert.get())) {
      engine::The<engine::Processes>().GiveUp(
          std::string(
              "The game cannot go on, as some of its files are missing or damaged; install it again. ") +
          problem.what());
    }
    return nullptr;
  }
}

void AlertsFeature::ReturnController(AlertController* view) {
  if (view) yesNoControllers.push_back(view);
}

// Gives out the view that was returned first, and drops those that have ended in the meantime.
AlertController* AlertsFeature::TakeController() {
  while (!yesNoControllers.empty()) {
    AlertController* view = yesNoControllers.front().Get();
    yesNoControllers.erase(yesNoControllers.begin());
    if (view) return view;
  }
  return nullptr;
}

AlertController* AlertViews::Make(AlertsFeature& alerts, const std::shared_ptr<Alert>& alert) const {
  // The first row that fits wins, so the order of the rows matters. If none fits, the null makes
  // CheckAlerts drop the alert.
  auto row = std::find_if(rows.begin(), rows.end(), [&](const Row& each) { return each.fits(*alert); });
  return row == rows.end() ? nullptr : row->make(alerts, alert);
}

const std::string& AlertViews::Template(const AlertsFeature& alerts, const std::string& name) {
  const auto& templates = alerts.Config().alertsParams.templates;
  auto at = templates.find(name);
  if (at != templates.end()) return at->second;
  throw std::runtime_error("There is no template for it: config/features/alerts.json has to name one as " +
                           name);
}

// ---- Alerts that many need ----

std::shared_ptr<AppUpdateAlert> AppUpdateAlert::Instance() {
  // The type is local to this function, so no other code can ask The for the same object by
  // accident.
  struct Shared {
    std::shared_ptr<AppUpdateAlert> alert = std::make_shared<AppUpdateAlert>();
  };
  return engine::The<Shared>().alert;
}

void AlertsFeature::ShowStartError(const FeaturesInitOptions& options, Block<> tryAgain,
                                   const AsyncResult& failure) {
  // A start can fail before InitProcess has run, so the factories and the root are put in place
  // here; a root that is already set stays.
  for (auto& factory : options.AlertControllerFactories) AddFactory(factory);
  if (!Root()) SetRoot(options.AlertsRoot);
  // A local failure is explained by its message, others by their code.
  const bool isLocal = failure.ErrorCode == kLocalFailure;
  AddInitErrorAlert(*this, std::move(tryAgain), failure.ErrorCodeOrDefault(),
                    isLocal ? failure.ErrorMessage.value_or("") : "");
}

void AddInitErrorAlert(AlertsFeature& alerts, Block<> tryAgain, int64_t code, const std::string& reason) {
  const std::string text =
      reason.empty() ? Localize("TQGC_INIT_ERROR_DESC") : Localize("TQGC_INIT_ERROR_REASON", {reason});
  // With a reason the code is passed as 0, which makes ErrorAlert leave out its ending. Without
  // one, code 503 adds "(Error: 503)" to the text.
  alerts.AddAlert<ErrorAlert>(Localize("TQGC_INIT_ERROR_TITLE"), text, Localize("TQGC_INIT_ERROR_BTN"),
                              std::move(tryAgain), reason.empty() ? code : 0);
}

}  // namespace Tovaru::GameCore::Features::Alerts
