#pragma once
#include "engine/core/task.h"
#include "engine/data/json.h"
#include "foundation/base/callbacks.h"

namespace Tovaru::GameCore {

class Deals;

// The calendar of events lives on the clan server. This is found among the features when there are clans.
class IClanCalendarServer {
 public:
  virtual ~IClanCalendarServer() = default;
  virtual bool IsUserInClan() const = 0;
  virtual engine::Task<AsyncResultOf<engine::Json>> GetEventsInfo(std::string playerId) = 0;
  // True: the reward has not been taken yet.
  virtual engine::Task<AsyncResultOf<bool>> CheckEventsReward(int32_t eventId, std::string playerId) = 0;
  virtual engine::Task<AsyncResultOf<bool>> SubmitEventsReward(int32_t eventId, std::string playerId,
                                                               std::string deal) = 0;
  virtual GameCore::Deals* Deals() = 0;  // with this server; none when it cannot be asked
};

}  // namespace Tovaru::GameCore
