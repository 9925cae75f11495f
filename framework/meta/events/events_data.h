#pragma once
#include "engine/core/task.h"
#include "engine/data/fields.h"
#include "foundation/base/callbacks.h"
#include "framework/save/deals.h"

namespace Tovaru::GameCore::Features::Events {

// How an event is known again. Its dates move when the server's clock is set. They only stand in where an
// earlier version, of the game or of the server, has left out the id.
struct EventKey {
  int32_t id = 0;
  int64_t endDate = 0;

  bool IsSameAs(const EventKey& other) const {
    return id != 0 && other.id != 0 ? id == other.id : endDate == other.endDate;
  }
};

// One event as the server lists it.
struct EventsItemData {
  static EventsItemData FromJson(const engine::Json& item);
  engine::Json ToJson() const;
  EventKey Key() const { return {eventId, endDate}; }

  int32_t eventType = 0;
  int32_t eventId = 0;
  bool canTakeReward = false;
  int32_t place = 0;
  int64_t startDate = 0, endDate = 0;  // Unix time
  engine::Json additionalData;
};

struct EventsData {
  static std::optional<EventsData> FromJson(const engine::Json& response);  // none for what is no calendar

  std::vector<EventsItemData> historyEvents, futureEvents, currentEvents;
};

class IEventsNetworkModule {
 public:
  virtual ~IEventsNetworkModule() = default;
  virtual engine::Task<AsyncResultOf<EventsData>> GetEventsInfo(std::string playerId) = 0;
  // True: the server has not yet recorded this reward.
  virtual engine::Task<AsyncResultOf<bool>> CheckEventsReward(int32_t eventId, std::string playerId) = 0;
  virtual engine::Task<AsyncResultOf<bool>> SubmitEventsReward(int32_t eventId, std::string playerId,
                                                               std::string deal) = 0;
  virtual GameCore::Deals* Deals() = 0;  // with that server; none when it cannot be asked
};

}  // namespace Tovaru::GameCore::Features::Events

template <>
struct engine::Codec<Tovaru::GameCore::Features::Events::EventKey> {
  using EventKey = Tovaru::GameCore::Features::Events::EventKey;
  static void Read(const Json& json, EventKey& key, Reading&) {  // in older saves it is the end date
    key = json.IsObject() ? EventKey{json["event_id"].AsInt(), json["end_date"].AsLong()}
                          : EventKey{0, json.AsLong()};
  }
  static Json Write(const EventKey& key) {
    return Json::Object({{"event_id", key.id}, {"end_date", key.endDate}});
  }
};
