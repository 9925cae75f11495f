#pragma once
#include "engine/scene/component.h"
#include "framework/features/alerts.h"
#include "framework/features/feature.h"

namespace Tovaru::GameCore::Features::Alerts {

class AlertsFeature;

// Shows an alert, on an object made for it, and calls ReturnAlert when the player has answered.
class AlertController : public engine::Component {
 public:
  ~AlertController() override { ReturnAlert(); }
  void Inject(AlertsFeature& queue, std::shared_ptr<Alert> alert);
  virtual void Show() = 0;
  void OnDestroyed() override { ReturnAlert(); }

 protected:
  void ReturnAlert();  // lets the next one come; a second call does nothing
  std::shared_ptr<Alert> alert;

 private:
  engine::Ref<AlertsFeature> alerts;
};

class IAlertControllerFactory {
 public:
  virtual ~IAlertControllerFactory() = default;
  // The view of an alert, below the given object; none when this factory does not know its kind.
  virtual AlertController* GetController(const std::shared_ptr<Alert>& alert, engine::Object& root) = 0;
};

// Shows one alert at a time, in the order in which they came.
//
//   TQGC::GetFeature<AlertsFeature>()->AddAlert<YesNoAlert>(AlertType::Negative, "TITLE", "TEXT", "YES",
//   "NO", onYes);
//
class AlertsFeature final : public Feature {
 public:
  AlertsFeature() : Feature(FeatureDependencyType::Alerts, "Alerts Feature") {}

  void AddAlert(std::shared_ptr<Alert> alert);
  template <class T, class... Args>
  void AddAlert(Args&&... args) {
    AddAlert(std::make_shared<T>(std::forward<Args>(args)...));
  }
  void HideAlert(const Alert* alert);  // its view is done with it
  bool IsHasAnyAlert() const { return active != nullptr; }

  // Alerts wait until there is a place for them.
  engine::Object* Root() const { return root.Get(); }
  void SetRoot(engine::Ref<engine::Object> next);
  void AddFactory(std::shared_ptr<IAlertControllerFactory> factory);

  // Holds back alerts of these kinds until it is removed.
  bool AddBlocker(const void* blocker, AlertKinds kinds);
  bool RemoveBlocker(const void* blocker);

  const engine::Event<const Alert&>& OnAlertShow() const { return shown; }
  const engine::Event<const Alert&>& OnAlertHide() const { return hidden; }

 protected:
  engine::Task<AsyncResult> InitProcess(FeaturesInitOptions options, IFeatureStorage& storage) override;

 private:
  void CheckAlerts();
  bool IsBlocked(const Alert& alert) const;

  std::vector<std::shared_ptr<IAlertControllerFactory>> factories;
  std::vector<std::shared_ptr<Alert>> queue;
  std::shared_ptr<Alert> active;
  std::vector<std::pair<const void*, AlertKinds>> blockers;
  engine::Ref<engine::Object> root;
  engine::EventSource<const Alert&> shown, hidden;
};

// Something that the game cannot start without has failed. The one button tries again.
void AddInitErrorAlert(AlertsFeature& alerts, Block<> tryAgain, int64_t code = 0);

}  // namespace Tovaru::GameCore::Features::Alerts
