/*
 * Passes the loop's pause, resume and quit on to listeners by priority. The constructor subscribes
 * to the loop, and Raise walks a sorted map from the lowest number up.
 */
#include "foundation/base/app_events.h"

#include "engine/core/context.h"

using engine::Subscription;

namespace Tovaru {

AppEvents::AppEvents() {
  engine::Loop& loop = engine::The<engine::Loop>();
  // These handlers capture this. The bag is declared after the lists, so it is destroyed first and
  // ends the subscriptions while the lists still exist.
  bag += loop.OnPause().Subscribe([this] { pauses.Raise(); });
  bag += loop.OnResume().Subscribe([this] { resumes.Raise(); });
  bag += loop.OnQuit().Subscribe([this] { quits.Raise(); });
}

Subscription AppEvents::OnPause(AppEventPriority priority, Handler handler) {
  return pauses.Add(priority, std::move(handler));
}
Subscription AppEvents::OnResume(AppEventPriority priority, Handler handler) {
  return resumes.Add(priority, std::move(handler));
}
Subscription AppEvents::OnQuit(AppEventPriority priority, Handler handler) {
  return quits.Add(priority, std::move(handler));
}

Subscription AppEvents::List::Add(AppEventPriority priority, Handler handler) {
  return byPriority[priority].Subscribe(std::move(handler));
}

void AppEvents::List::Raise() const {
  for (auto& [priority, listeners] : byPriority) listeners.Raise();
}

}  // namespace Tovaru
