#pragma once
#include "engine/core/hold.h"
#include "engine/scene/templates.h"
#include "framework/alerts/alert_controller.h"
#include "framework/alerts/alerts_config.h"
#include "framework/core/tqgc.h"

namespace Tovaru::GameCore::Features::Alerts {

class IAlertControllerFactory {
 public:
  virtual ~IAlertControllerFactory() = default;
  // A view that has been given its alert, best made with AlertsFeature::MakeView; none when this factory does
  // not know the alert.
  virtual AlertController* GetController(const std::shared_ptr<Alert>& alert) = 0;
};

// Shows one alert at a time, in the order in which they came.
//
//   auto* alerts = FindThe<AlertsFeature>();
//   alerts->AddAlert<YesNoAlert>(AlertType::Negative, "TITLE", "TEXT", "YES", "NO", onYes);
//
class AlertsFeature final : public Feature, public IStartErrors {
 public:
  explicit AlertsFeature(AlertsFeatureConfig config = {})
      : Feature(FeatureDependencyType::Alerts, "Alerts Feature"), config(std::move(config)) {}
  const AlertsFeatureConfig& Config() const { return config; }

  void AddAlert(std::shared_ptr<Alert> alert);
  template <class T, class... Args>
  void AddAlert(Args&&... args) {
    AddAlert(std::make_shared<T>(std::forward<Args>(args)...));
  }
  void AddForegroundAlert(std::shared_ptr<Alert> alert);  // at once, above all others and past every blocker
  void HideAlert(const Alert* alert);                     // its view is done with it
  void ShowStartError(const FeaturesInitOptions& options, Block<> tryAgain,
                      const AsyncResult& failure) override;
  bool IsHasAnyAlert() const { return !activeAlerts.empty(); }  // also one that is switched off
  bool IsAnyAlertSeen() const { return !std::ranges::all_of(activeAlerts, &ActiveAlert::isHidden); }

  // Switches off what is shown until that token ends. It still holds the others back.
  [[nodiscard]] engine::Subscription HideAlerts();
  // Ends the newest one, or all that are shown. Nobody is told.
  void HideLastAlert();
  void CloseAllAlerts();

  // Holds back alerts of these kinds until that token ends.
  [[nodiscard]] engine::Subscription AddBlocker(AlertKinds kinds);
  bool HasBlockers(AlertKinds kinds) const;

  // Also for alerts that have to wait, but not for those in the foreground.
  const engine::Event<const Alert&>& OnAlertShow() const { return shown; }
  const engine::Event<const Alert&>& OnAlertHide() const { return hidden; }  // the next one is active by then

  // ---- Views ----

  engine::Object* Root() const { return root.Get(); }
  void SetRoot(engine::Ref<engine::Object> next);  // alerts wait until there is a place for them
  void AddFactory(std::shared_ptr<IAlertControllerFactory> factory);

  // A view out of a template whose topmost object has it.
  template <class View>
  View& MakeView(const std::string& address, std::shared_ptr<Alert> alert) {
    engine::Object& object = engine::Instantiate(address, Root());
    View* view = object.Find<View>();
    if (!view) {
      object.Destroy();
      throw std::runtime_error("The template " + address +
                               " cannot show an alert: its topmost object lacks the view");
    }
    view->Inject(*this, std::move(alert));
    return *view;
  }

  // Idle views of questions, for the next ones.
  void ReturnController(AlertController* view);
  AlertController* TakeController();  // none when there is none

 protected:
  engine::Task<AsyncResult> InitProcess(FeaturesInitOptions options, IFeatureStorage& storage) override;

 private:
  struct ActiveAlert {
    std::shared_ptr<Alert> alert;
    engine::Ref<AlertController> view;
    bool isHidden = false;
  };
  void CheckAlerts();
  void ShowAlerts();
  AlertController* GetController(const std::shared_ptr<Alert>& alert);
  void Activate(std::shared_ptr<Alert> alert, AlertController& view);
  static void Destroy(const ActiveAlert& ending);

  AlertsFeatureConfig config;
  std::vector<std::shared_ptr<IAlertControllerFactory>> factories;
  std::vector<std::shared_ptr<Alert>> alertsQueue;
  std::vector<ActiveAlert> activeAlerts;
  engine::Hold hiding{[this](bool isHeld) {
    if (!isHeld) ShowAlerts();
  }};
  std::map<AlertKinds, engine::Hold> blockers;
  std::vector<engine::Ref<AlertController>> yesNoControllers;  // idle, the oldest first
  engine::Ref<engine::Object> root;
  engine::EventSource<const Alert&> shown, hidden;
};

// The views of the framework's own alerts, which no factory makes. Each module declares its own when the
// program starts. The name is that of the template in content/config/features/alerts.json:
//
//   The<AlertViews>().Add<ErrorAlert>("errorAlertTemplate", &ErrorAlertController::UpdateView);
//   The<AlertViews>().Add<RateAlert, RateAlertController>("rateAlertTemplate");
//
// The first row that fits an alert serves it, and a row also fits alerts of derived types: they come first.
class AlertViews {
 public:
  using Maker = std::function<AlertController*(AlertsFeature&, const std::shared_ptr<Alert>&)>;

  template <class T>
  void Add(Maker make) {
    rows.push_back(
        {[](const Alert& alert) { return dynamic_cast<const T*>(&alert) != nullptr; }, std::move(make)});
  }
  template <class T, class View>
  void Add(std::string name, void (View::*prepare)() = nullptr) {
    Add<T>([name, prepare](AlertsFeature& alerts, const std::shared_ptr<Alert>& alert) {
      View& view = alerts.MakeView<View>(Template(alerts, name), alert);
      if (prepare) (view.*prepare)();
      return &view;
    });
  }
  AlertController* Make(AlertsFeature& alerts, const std::shared_ptr<Alert>& alert) const;  // or none

  // The address that the configuration gives for a name; throws when it has none.
  static const std::string& Template(const AlertsFeature& alerts, const std::string& name);

 private:
  struct Row {
    bool (*fits)(const Alert&);
    Maker make;
  };
  std::vector<Row> rows;
};

// Something that the game cannot start without has failed. The one button tries again. Without a reason, a
// sentence for whoever can mend it, it may be the connection.
void AddInitErrorAlert(AlertsFeature& alerts, Block<> tryAgain, int64_t code = 0,
                       const std::string& reason = "");

}  // namespace Tovaru::GameCore::Features::Alerts
