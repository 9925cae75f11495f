#include "framework/alerts/back_press_feature.h"

#include "engine/core/loop.h"
#include "engine/ui/pointer.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/core/start_services.h"
#include "framework/core/tqgc.h"

using engine::Subscription;

namespace Tovaru::GameCore::Features::BackPress {

void BackPressFeature::Enable() {
  frames = The<engine::Loop>().On(engine::Phase::Frame, [this] {
    if (The<engine::ui::Pointers>().WentDown("Escape")) Press();
  });
}

Subscription BackPressFeature::AddListener(Listener onBackPress) {
  return Insert(listeners.size(), std::move(onBackPress));
}

Subscription BackPressFeature::AddLowestListener(Listener onBackPress) {
  return Insert(0, std::move(onBackPress));
}

Subscription BackPressFeature::Insert(size_t place, Listener onBackPress) {
  auto listener = std::make_shared<Listener>(std::move(onBackPress));
  listeners.insert(listeners.begin() + ptrdiff_t(place), listener);
  return Subscription::Do([self = engine::Ref<BackPressFeature>(this), listener] {
    if (self) std::erase(self->listeners, listener);
  });
}

void BackPressFeature::Press() {
  const auto asked = listeners;  // some go while they are asked
  for (auto listener = asked.rbegin(); listener != asked.rend(); ++listener) {
    const bool isStillThere = std::find(listeners.begin(), listeners.end(), *listener) != listeners.end();
    if (isStillThere && (**listener)()) return;
  }
  AskToLeave();
}

void BackPressFeature::AskToLeave() {
  auto* alerts = FindThe<Alerts::AlertsFeature>();
  if (!alerts || IsAskingToLeave()) return;
  auto leave = [this] {
    exits.Raise();
    TQGC::Quit();
  };
  auto* saving = FindThe<ISaving>();
  const bool isSaved = !saving || saving->SaveBeforeLeaving();
  auto asked = std::make_shared<Alerts::YesNoAlert>(
      isSaved ? Alerts::AlertType::Negative : Alerts::AlertType::Destructive, "TQGC_EXIT_HEADER",
      isSaved ? "TQGC_EXIT_MESSAGE" : "TQGC_EXIT_MESSAGE_UNSAVED", "TQGC_EXIT_CONFIRM", "CANCEL", leave,
      [this] { cancels.Raise(); });
  question = asked;
  alerts->AddAlert(std::move(asked));
}

}  // namespace Tovaru::GameCore::Features::BackPress
