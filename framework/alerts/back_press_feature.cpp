/*
 * Offers the back key to the listeners, from the end of the list to its start, until one returns
 * true; when none does, the player is asked whether to leave. Enable ties this to the frame loop
 * and to the farewell, where closing the window can be refused for the sake of unsaved progress.
 * Both ways build their question in MakeQuestion, and a weak pointer to it tells whether one is
 * still open.
 */
#include "framework/alerts/back_press_feature.h"

#include "engine/core/clock.h"
#include "engine/core/farewell.h"
#include "engine/platform/device.h"
#include "engine/ui/pointer.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/core/start_services.h"
#include "framework/core/tqgc.h"

using engine::Subscription;

namespace Tovaru::GameCore::Features::BackPress {

namespace {

bool SaveBeforeLeaving() {
  auto* saving = FindThe<ISaving>();
  // Without a saving feature this counts as saved, so no loss is announced.
  return !saving || saving->SaveBeforeLeaving();
}

const char* WhatIsLost(bool isSaved) {
  if (isSaved) return "TQGC_EXIT_MESSAGE";
  return engine::HasDiskRoom() ? "TQGC_EXIT_MESSAGE_UNSAVED" : "TQGC_EXIT_MESSAGE_NO_ROOM";
}

}  // namespace

void BackPressFeature::Enable() {
  bag += The<engine::Loop>().On(engine::Phase::Frame, [this] {
    if (The<engine::ui::Pointers>().WentDown("Escape")) Press();
  });
  bag += The<engine::Farewell>().OnSaid().Subscribe([this](bool& isKept) { isKept |= KeepsPlayer(); });
}

Subscription BackPressFeature::AddListener(Listener onBackPress) {
  return Insert(listeners.size(), std::move(onBackPress));
}

Subscription BackPressFeature::AddLowestListener(Listener onBackPress) {
  return Insert(0, std::move(onBackPress));
}

Subscription BackPressFeature::Insert(size_t place, Listener onBackPress) {
  // Functions cannot be compared, so the shared pointer serves as the identity by which the
  // subscription finds its entry again.
  auto listener = std::make_shared<Listener>(std::move(onBackPress));
  listeners.insert(listeners.begin() + ptrdiff_t(place), listener);
  return Subscription::Do([self = engine::Ref<BackPressFeature>(this), listener] {
    if (self) std::erase(self->listeners, listener);
  });
}

void BackPressFeature::Press() {
  const auto asked = listeners;  // some go while they are asked
  for (auto listener = asked.rbegin(); listener != asked.rend(); ++listener) {
    // A listener removed by one asked before it is skipped. The copy also keeps a listener alive
    // that removes itself while it runs.
    const bool isStillThere = std::find(listeners.begin(), listeners.end(), *listener) != listeners.end();
    if (isStillThere && (**listener)()) return;
  }
  AskToLeave();
}

void BackPressFeature::AskToLeave() {
  auto* alerts = FindThe<Alerts::AlertsFeature>();
  if (!alerts || IsAskingToLeave()) return;
  alerts->AddAlert(MakeQuestion(SaveBeforeLeaving()));
}

// Asked above everything else, or he could not see it. Who closes the window again, and not only with a
// double click, means it.
bool BackPressFeature::KeepsPlayer() {
  constexpr double kSecondsToSee = 2;
  auto* alerts = FindThe<Alerts::AlertsFeature>();
  if (!alerts || SaveBeforeLeaving()) return false;
  // Asked at 100 s, a second attempt at 101.5 s is still refused, and one at 102 s goes through.
  if (IsAskingToLeave() && isAboutLoss)
    return The<engine::WallClock>().BootSeconds() < askedAt + kSecondsToSee;
  alerts->AddForegroundAlert(MakeQuestion(false));
  // False if nobody kept the alert, so that the window is not held open without a question.
  return IsAskingToLeave();
}

std::shared_ptr<Alerts::Alert> BackPressFeature::MakeQuestion(bool isSaved) {
  auto leave = [this] {
    exits.Raise();
    TQGC::Quit();
  };
  auto asked = std::make_shared<Alerts::YesNoAlert>(
      isSaved ? Alerts::AlertType::Negative : Alerts::AlertType::Destructive, "TQGC_EXIT_HEADER",
      WhatIsLost(isSaved), "TQGC_EXIT_CONFIRM", "CANCEL", leave, [this] { cancels.Raise(); });
  question = asked;
  isAboutLoss = !isSaved;
  askedAt = The<engine::WallClock>().BootSeconds();
  return asked;
}

}  // namespace Tovaru::GameCore::Features::BackPress
