/*
 * Supplies the calendar and the answers about rewards, either from the clan server or made up
 * around the present time. Both ways end in ReadCalendar, so the mock's events pass through the
 * same parser as real ones.
 */
#include "framework/meta/events/events_network.h"

#include "engine/core/clock.h"

namespace Tovaru::GameCore::Features::Events {

using engine::Json;
using engine::Task;

namespace {

constexpr const char* kNoClans = "There are no clans, and so no calendar";

// An answer that arrived but cannot be read becomes a local failure, so callers have only one kind
// of error to handle.
AsyncResultOf<EventsData> ReadCalendar(const Json& response) {
  if (std::optional<EventsData> data = EventsData::FromJson(response)) return std::move(*data);
  return {kLocalFailure, "Parse server answer error"};
}

}  // namespace

Task<AsyncResultOf<EventsData>> EventsNetworkModule::GetEventsInfo(std::string playerId) {
  // Checked in each call, as the server may be null for the whole life of the module.
  if (!server) co_return {kLocalFailure, kNoClans};
  const AsyncResultOf<Json> reply = co_await server->GetEventsInfo(std::move(playerId));
  // The failure is built anew because the reply carries JSON and the caller expects events. Code
  // and message are kept.
  if (!reply.Success()) co_return {*reply.ErrorCode, reply.ErrorMessage};
  co_return ReadCalendar(reply.Result);
}

Task<AsyncResultOf<bool>> EventsNetworkModule::CheckEventsReward(int32_t eventId, std::string playerId) {
  if (!server) co_return {kLocalFailure, kNoClans};
  co_return co_await server->CheckEventsReward(eventId, std::move(playerId));
}

Task<AsyncResultOf<bool>> EventsNetworkModule::SubmitEventsReward(int32_t eventId, std::string playerId,
                                                                  std::string deal) {
  if (!server) co_return {kLocalFailure, kNoClans};
  // The id of the deal travels with the claim.
  co_return co_await server->SubmitEventsReward(eventId, std::move(playerId), std::move(deal));
}

Task<AsyncResultOf<EventsData>> EventsNetworkModuleMock::GetEventsInfo(std::string) {
  const int64_t now = engine::The<engine::WallClock>().UnixSeconds();
  Json calendar;
  // Start and end are seconds from now, so no event goes stale however late the mock runs. The
  // first entry under a name creates that list.
  auto add = [&](const char* list, int32_t type, int32_t id, bool gotReward, int64_t start, int64_t end) {
    calendar.At(list).Add(Json::Object({{"event_type", type},
                                        {"event_id", id},
                                        {"got_reward", gotReward},
                                        {"place", 1},
                                        {"start_date", now + start},
                                        {"end_date", now + end}}));
  };
  // Collected already, unlike the next two, so both kinds of past event can be seen. Its id is 0,
  // so it is recognised by its end date, which it shares with event 1.
  add("history", 0, 0, true, -172800, -86400);
  add("history", 0, 1, false, -172800, -86400);
  add("history", 1, 2, false, -172800, -1800);
  add("future_events", 1, 3, true, 86400, 172800);
  add("future_events", 1, 4, false, 90000, 176400);
  add("future_events", 1, 50, false, 93600, 180000);
  // Starts in one hour and lasts two: 10800 - 3600 = 7200 seconds.
  add("future_events", 3, 60, false, 3600, 10800);
  add("future_events", 3, 70, false, 7200, 18000);
  // Began an hour ago and has an hour left, so there is always one running. It shares id 3 with a
  // future event, and a viewed mark on either therefore counts for both.
  add("current_event", 0, 3, false, -3600, 3600);
  co_return ReadCalendar(calendar);
}

}  // namespace Tovaru::GameCore::Features::Events
