#pragma once
#include "engine/core/task.h"
#include "engine/data/json.h"
#include "foundation/base/callbacks.h"

namespace Tovaru::GameCore {

// The calendar of events lives on the clan server. This is found among the features when there are clans.
class IClanCalendarServer {
 public:
  virtual ~IClanCalendarServer() = default;
  virtual bool IsUserInClan() const = 0;
  virtual engine::Task<AsyncResultOf<engine::Json>> GetEventsInfo(std::string playerId) = 0;
  // True: the reward has not been taken yet.
  virtual engine::Task<AsyncResultOf<bool>> CheckEventsReward(int32_t eventId, std::string playerId) = 0;
  virtual engine::Task<AsyncResultOf<bool>> SubmitEventsReward(int32_t eventId, std::string playerId) = 0;
};

}  // namespace Tovaru::GameCore
