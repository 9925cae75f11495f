#pragma once
#include <gtest/gtest.h>

#include "framework/alerts/alerts_feature.h"
#include "framework/core/tqgc.h"

namespace Tovaru::GameCore::Features::Alerts {

// Stands for the player: shows every alert, and holds it until the test answers.
//
//   auto player = std::make_shared<AlertPlayer>();
//   options.AlertControllerFactories = {player};
//   ...
//   player->Answer(&YesNoAlert::ActionHandler);
//
class AlertPlayer final : public IAlertControllerFactory {
 public:
  class View final : public AlertController {
   public:
    Alert* Shown() const { return alert.get(); }
    void Finish(Block<> handler) {
      const engine::Ref<View> self = this;
      if (Answer(std::move(handler))) ReturnAlert();
      if (self) GetObject().Destroy();
    }

   private:
    void ProcessShow() override {}
    void ProcessHide() override {}
  };

  AlertController* GetController(const std::shared_ptr<Alert>& alert) override {
    View& made = engine::CreateObject("Alert").Add<View>();
    made.Inject(The<AlertsFeature>(), alert);
    view = &made;
    return &made;
  }

  // What is asked now; none when nothing is, or something else.
  template <class T = Alert>
  T* Asked() const {
    return view ? dynamic_cast<T*>(view->Shown()) : nullptr;
  }
  template <class T>
  void Answer(Block<> T::*handler) {
    T* asked = Asked<T>();
    ASSERT_NE(asked, nullptr) << "This is not what the player is asked";
    view->Finish(asked->*handler);
  }

 private:
  engine::Ref<View> view;  // the newest
};

}  // namespace Tovaru::GameCore::Features::Alerts
