/*
 * Turns the server's calendar into event records, and a record back into the same JSON form.
 * EventsData reads three lists through one helper, which builds each entry with
 * EventsItemData::FromJson. A wrong entry is skipped, but a wrong list rejects the whole answer.
 */
#include "framework/meta/events/events_data.h"

namespace Tovaru::GameCore::Features::Events {

using engine::Json;

namespace {

// Whatever a server says, the screen can write it down and subtract it.
int64_t DateIn(const Json& value, int64_t otherwise) {
  constexpr int64_t kYear9999 = 253'402'214'400;
  return std::clamp<int64_t>(value.AsLong(otherwise), 0, kYear9999);
}

bool ReadItems(const Json& list, std::vector<EventsItemData>& items) {
  // Entries that are not objects are left out without failing the list. An absent list counts as
  // empty, while a list name that holds, say, a number makes the answer unsound.
  for (const Json& item : list.AsList()) {
    if (item.IsObject()) items.push_back(EventsItemData::FromJson(item));
  }
  return list.IsList() || list.IsNothing();
}

}  // namespace

EventsItemData EventsItemData::FromJson(const Json& item) {
  // Read first because it stands in for a missing end date, which gives an event of no length.
  const int64_t start = DateIn(item["start_date"], 0);
  // Without a word on got_reward it counts as collected, so no reward is offered by mistake.
  return {.eventType = item["event_type"].AsInt(),
          .eventId = item["event_id"].AsInt(),
          .canTakeReward = !item["got_reward"].AsBool(true),
          .place = item["place"].AsInt(),
          .startDate = start,
          .endDate = DateIn(item["end_date"], start),
          .additionalData = item["additional_data"]};
}

// Has to mirror FromJson, with got_reward turned round again: the terms of a reward deal are
// written here and read back there.
Json EventsItemData::ToJson() const {
  return Json::Object({{"event_type", eventType},
                       {"event_id", eventId},
                       {"got_reward", !canTakeReward},
                       {"place", place},
                       {"start_date", startDate},
                       {"end_date", endDate},
                       {"additional_data", additionalData}});
}

std::optional<EventsData> EventsData::FromJson(const Json& response) {
  EventsData data;
  const bool isSound = response.IsObject() && ReadItems(response["history"], data.historyEvents) &&
                       ReadItems(response["future_events"], data.futureEvents) &&
                       ReadItems(response["current_event"], data.currentEvents);
  return isSound ? std::optional(std::move(data)) : std::nullopt;
}

}  // namespace Tovaru::GameCore::Features::Events
