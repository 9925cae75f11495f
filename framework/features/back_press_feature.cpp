/*
 * Looks for the Escape key in each frame while enabled and offers a press to the listeners from
 * newest to oldest. The first that returns true ends the round; otherwise AskToLeave adds a yes/no
 * alert, whose answers either raise exits and quit or raise cancels. Without an alerts feature
 * nothing is asked.
 */
#include "framework/features/back_press_feature.h"

#include "engine/core/loop.h"
#include "engine/ui/pointer.h"
#include "framework/features/alerts_feature.h"
#include "framework/features/tqgc.h"

using engine::Subscription;
using engine::The;

namespace Tovaru::GameCore::Features {

void Alerts::AddExitAlert(AlertsFeature& alerts, Block<> onAccept, Block<> onCancel) {
  alerts.AddAlert<YesNoAlert>(AlertType::Negative, "TQGC_EXIT_HEADER", "TQGC_EXIT_MESSAGE",
                              "TQGC_EXIT_CONFIRM", "CANCEL", std::move(onAccept), std::move(onCancel));
}

namespace BackPress {

void BackPressFeature::Enable() {
  frames = The<engine::Loop>().On(engine::Phase::Frame, [this] {
    if (The<engine::ui::Pointers>().WentDown("Escape")) Press();
  });
}

Subscription BackPressFeature::AddListener(Listener onBackPress) {
  // Functions cannot be compared, so the shared pointer gives the listener an identity by which it
  // can be erased.
  auto listener = std::make_shared<Listener>(std::move(onBackPress));
  listeners.push_back(listener);
  return Subscription::Do([self = engine::Ref<BackPressFeature>(this), listener] {
    if (self) std::erase(self->listeners, listener);
  });
}

void BackPressFeature::Press() {
  const auto asked = listeners;  // some go while they are asked
  for (auto listener = asked.rbegin(); listener != asked.rend(); ++listener) {
    // The copy keeps a removed listener alive, but it must not be called any more.
    const bool isStillThere = std::find(listeners.begin(), listeners.end(), *listener) != listeners.end();
    if (isStillThere && (**listener)()) return;
  }
  AskToLeave();
}

void BackPressFeature::AskToLeave() {
  auto* alerts = TQGC::GetFeature<Alerts::AlertsFeature>();
  if (!alerts) return;
  auto leave = [this] {
    // Listeners hear of the exit before Quit is called.
    exits.Raise();
    TQGC::Quit();
  };
  AddExitAlert(*alerts, leave, [this] { cancels.Raise(); });
}

}  // namespace BackPress
}  // namespace Tovaru::GameCore::Features
