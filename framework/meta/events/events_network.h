#pragma once
#include "framework/core/clan_calendar_server.h"
#include "framework/meta/events/events_data.h"

namespace Tovaru::GameCore::Features::Events {

// Asks the clan server. In a game without clans everything fails.
class EventsNetworkModule final : public IEventsNetworkModule {
 public:
  explicit EventsNetworkModule(IClanCalendarServer* server) : server(server) {}
  engine::Task<AsyncResultOf<EventsData>> GetEventsInfo(std::string playerId) override;
  engine::Task<AsyncResultOf<bool>> CheckEventsReward(int32_t eventId, std::string playerId) override;
  engine::Task<AsyncResultOf<bool>> SubmitEventsReward(int32_t eventId, std::string playerId,
                                                       std::string deal) override;
  GameCore::Deals* Deals() override { return server ? server->Deals() : nullptr; }

 private:
  IClanCalendarServer* server;
};

// For work on the screen: always the same events around this moment, and yes to every reward.
class EventsNetworkModuleMock final : public IEventsNetworkModule {
 public:
  engine::Task<AsyncResultOf<EventsData>> GetEventsInfo(std::string) override;
  engine::Task<AsyncResultOf<bool>> CheckEventsReward(int32_t, std::string) override { co_return true; }
  engine::Task<AsyncResultOf<bool>> SubmitEventsReward(int32_t, std::string, std::string) override {
    co_return true;
  }
  GameCore::Deals* Deals() override { return &deals; }

 private:
  GameCore::Deals deals;
};

}  // namespace Tovaru::GameCore::Features::Events
