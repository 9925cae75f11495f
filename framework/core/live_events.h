#pragma once

namespace Tovaru::GameCore::Features::Events {

struct CurrentEvent {
  static constexpr int32_t kBattleType = 2;
  int32_t eventType = 0;
  int32_t eventId = 0;
};

// The feature that knows the calendar of events.
class ILiveEvents {
 public:
  virtual ~ILiveEvents() = default;
  virtual std::vector<CurrentEvent> CurrentEvents() const = 0;
};

}  // namespace Tovaru::GameCore::Features::Events
