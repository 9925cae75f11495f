#pragma once
#include "engine/core/task.h"
#include "engine/data/json.h"
#include "foundation/base/callbacks.h"

namespace Tovaru::GameCore::Features::Events {

// One event as the server lists it. On this side its end date is its identity.
struct EventsItemData {
  static EventsItemData FromJson(const engine::Json& item);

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
  virtual engine::Task<AsyncResultOf<bool>> SubmitEventsReward(int32_t eventId, std::string playerId) = 0;
};

}  // namespace Tovaru::GameCore::Features::Events
