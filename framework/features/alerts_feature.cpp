/*
 * Queues alerts and shows one at a time through the first factory that makes a view for it.
 * CheckAlerts is the one place where an alert leaves the queue; a new alert, a new root, a removed
 * blocker and a hidden alert all lead there. The view reports back through ReturnAlert to
 * HideAlert, which frees the active place.
 */
#include "framework/features/alerts_feature.h"

#include "framework/features/localization_feature.h"

namespace Tovaru::GameCore::Features::Alerts {

void AlertController::Inject(AlertsFeature& queue, std::shared_ptr<Alert> shown) {
  alerts = &queue;
  alert = std::move(shown);
}

void AlertController::ReturnAlert() {
  // The pointer is emptied before the call, so that OnDestroyed and the destructor do not report
  // the same alert again.
  if (auto done = std::exchange(alert, nullptr); done && alerts) alerts->HideAlert(done.get());
}

engine::Task<AsyncResult> AlertsFeature::InitProcess(FeaturesInitOptions options, IFeatureStorage&) {
  // Factories come before the root, because SetRoot starts the showing, and an alert that no
  // factory knows is dropped.
  for (auto& factory : options.AlertControllerFactories) AddFactory(factory);
  SetRoot(options.AlertsRoot);
  co_return {};
}

void AlertsFeature::AddAlert(std::shared_ptr<Alert> alert) {
  if (!alert) return;
  queue.push_back(alert);
  CheckAlerts();
  shown.Raise(*alert);
}

void AlertsFeature::HideAlert(const Alert* alert) {
  if (!alert || active.get() != alert) return;
  auto done = std::exchange(active, nullptr);
  // The next alert may already be active when listeners hear that this one was hidden.
  CheckAlerts();
  hidden.Raise(*done);
}

void AlertsFeature::SetRoot(engine::Ref<engine::Object> next) {
  root = std::move(next);
  CheckAlerts();
}

void AlertsFeature::AddFactory(std::shared_ptr<IAlertControllerFactory> factory) {
  if (factory && std::find(factories.begin(), factories.end(), factory) == factories.end()) {
    factories.push_back(std::move(factory));
  }
}

bool AlertsFeature::AddBlocker(const void* blocker, AlertKinds kinds) {
  auto isKnown = [&](auto& each) { return each.first == blocker; };
  // The pointer serves only as a key; a second call with it changes nothing.
  if (!blocker || std::any_of(blockers.begin(), blockers.end(), isKnown)) return false;
  blockers.emplace_back(blocker, kinds);
  return true;
}

bool AlertsFeature::RemoveBlocker(const void* blocker) {
  if (std::erase_if(blockers, [&](auto& each) { return each.first == blocker; }) == 0) return false;
  CheckAlerts();
  return true;
}

bool AlertsFeature::IsBlocked(const Alert& alert) const {
  return std::any_of(blockers.begin(), blockers.end(),
                     [&](auto& each) { return Overlap(each.second, alert.Kind()); });
}

void AlertsFeature::CheckAlerts() {
  while (root && !active) {
    // A blocked alert keeps its place and is passed over: with A blocked and B behind it free, B
    // is shown first.
    auto next = std::find_if(queue.begin(), queue.end(), [&](auto& alert) { return !IsBlocked(*alert); });
    if (next == queue.end()) return;
    std::shared_ptr<Alert> alert = *next;
    queue.erase(next);
    for (size_t i = 0; i < factories.size() && !active; ++i) {
      AlertController* view = factories[i]->GetController(alert, *root);
      if (!view) continue;
      // Set before Show, since HideAlert ignores an alert that is not active.
      active = alert;
      view->Inject(*this, alert);
      view->Show();
    }
  }
}

void AddInitErrorAlert(AlertsFeature& alerts, Block<> tryAgain, int64_t code) {
  alerts.AddAlert<ErrorAlert>(Localize("TQGC_INIT_ERROR_TITLE"), Localize("TQGC_INIT_ERROR_DESC"),
                              Localize("TQGC_INIT_ERROR_BTN"), std::move(tryAgain), code);
}

}  // namespace Tovaru::GameCore::Features::Alerts
