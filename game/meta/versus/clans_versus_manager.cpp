#include "game/meta/versus/clans_versus_manager.h"

#include "framework/meta/events/events_feature.h"
#include "framework/time/time_module.h"
#include "game/core/features.h"

namespace Tovaru::Game {

using GameCore::Features::Events::EventsFeature;
using GameCore::Features::Events::EventsItemData;

int32_t ClansVersusManager::CountRewardAvailable() const {
  auto* calendar = FindFeature<EventsFeature>();
  return calendar ? calendar->GetHistoryEventCounter() : 0;
}

bool ClansVersusManager::IsAnyOfCurrentsEventsStarted() const {
  const auto* calendar = FindFeature<EventsFeature>();
  if (!calendar || !calendar->Data()) return false;
  const int64_t now = engine::The<Chronometer::TimeModule>().ActualTime();
  return std::ranges::any_of(calendar->Data()->currentEvents, [now](const EventsItemData& event) {
    return event.startDate < now && event.endDate > now;
  });
}

}  // namespace Tovaru::Game
