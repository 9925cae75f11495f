#pragma once
#include "engine/tween/tween.h"
#include "engine/ui/button.h"
#include "framework/alerts/alerts.h"

namespace Tovaru::GameCore::Features::Alerts {

class AlertsFeature;

// Shows one alert, and hands it back to the queue when the player is done with it. Derive from one of the
// templates below and call the hooks of the base first:
//
//   class RateAlertController final : public FadingAlertControllerOf<RateAlert> {
//     void OnCreated() override {
//       FadingAlertController::OnCreated();
//       bag += rate->OnClick().Subscribe([this] { if (Answer(Payload().RateHandler)) Hide(); });
//     }
//     ...
class AlertController : public engine::Component {
 public:
  void Inject(AlertsFeature& queue, std::shared_ptr<Alert> shown);  // what it shows from now on
  // A view that has just been made appears at the end of the frame in which it starts.
  void Show(bool force = false);
  void Hide();
  bool IsShown() const { return isShown; }

  void OnActivated() override;
  void OnStarted() override;
  void OnDestroyed() override { ReturnAlert(); }

 protected:
  virtual void ProcessShow() = 0;
  virtual void ProcessHide() = 0;

  // Calls back, if this is the first answer to the alert. False: there is nothing left to do for the view.
  bool Answer(Block<> handler);
  void ReturnAlert();  // lets the next one come; a second call does nothing

  engine::Ref<AlertsFeature> alerts;
  std::shared_ptr<Alert> alert;  // none once it has been returned

 private:
  friend class AlertsFeature;
  engine::Routine ShowAtEndOfFrame();

  bool hasStarted = false;
  bool isShown = false;
  bool showsSoon = false;
  bool isAnswered = false;
};

// One with a dark ground behind it and a button to close it, both of which its template may leave out. While
// it is shown it takes every press of the back key.
class ClosableAlertController : public AlertController {
 public:
  void OnCreated() override;
  void OnDestroyed() override;

  static void Fields(auto& self, auto& field) {
    field("closeButton", self.closeButton, {.optional = true});
    field("bgCanvas", self.bgCanvas, {.optional = true});
  }

 protected:
  virtual void ProcessClose() = 0;
  virtual void ProcessBackPress() = 0;
  void ProcessShow() override;
  void ProcessHide() override;
  void SubscribeBackPress();
  void UnsubscribeBackPress() { backPresses.End(); }

  // Whatever moves in an alert does so in real time: the game may stand still behind it.
  static constexpr float kSeconds = 0.2f;
  static engine::Tween Fade(engine::ui::Group& group, float alpha);  // ends other fades of it

 private:
  engine::Ref<engine::ui::Button> closeButton;
  engine::Ref<engine::ui::Group> bgCanvas;
  engine::Subscription backPresses;
};

// The usual kind: it fades in and out as a whole. Once it has faded out it lets the next one come and ends.
class FadingAlertController : public ClosableAlertController {
 public:
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    ClosableAlertController::Fields(self, field);
    field("canvasGroup", self.canvasGroup);
  }

 protected:
  void ProcessShow() override;
  void ProcessHide() override;
  virtual void OnFadedOut();

 private:
  engine::Ref<engine::ui::Group> canvasGroup;
};

// One that listens to the back key for as long as it is switched on.
class GameAlertController : public ClosableAlertController {
 public:
  void OnActivated() override;
  void OnDeactivated() override { UnsubscribeBackPress(); }
};

template <class T, class Base = AlertController>
class AlertControllerOf : public Base {
 protected:
  T& Payload() const { return static_cast<T&>(*this->alert); }  // only while the view holds it
};
template <class T>
using ClosableAlertControllerOf = AlertControllerOf<T, ClosableAlertController>;
template <class T>
using FadingAlertControllerOf = AlertControllerOf<T, FadingAlertController>;

template <class T>
class GameAlertControllerOf : public AlertControllerOf<T, GameAlertController> {
  static_assert(std::is_base_of_v<GameAlert, T>);

 public:
  virtual bool CanProcessAlert(const GameAlert& alert) const { return dynamic_cast<const T*>(&alert); }
};

}  // namespace Tovaru::GameCore::Features::Alerts
