/*
 * Keeps the last calendar the server sent, counts what is new in it, and pays out event rewards.
 * InitProcess comes first, because it sets the storage and the network that nearly everything else
 * goes through. GetMainInfo then fills the data, which the counters compare with the marks in the
 * saved state. A reward goes from the server's check through a deal to Grant, where the mark of a
 * taken reward keeps it from being paid twice. Handlers registered for a type of event come before
 * the game, both for opening and for paying.
 */
#include "framework/meta/events/events_feature.h"

#include "engine/core/format.h"
#include "foundation/adapters/game_adapter.h"
#include "foundation/base/logger.h"
#include "framework/core/start_services.h"
#include "framework/meta/events/events_network.h"

namespace Tovaru::GameCore::Features::Events {

namespace {

constexpr const char* kRewardDeal = "event";  // stands in players' saves

// Ids decide when both sides have one, otherwise the end dates do. A mark {0, 500} fits the event
// {7, 500}, but a mark {3, 500} does not.
bool Holds(const std::vector<EventKey>& marks, const EventKey& event) {
  return std::ranges::any_of(marks, [&](const EventKey& mark) { return mark.IsSameAs(event); });
}

// Adds no second mark for a known event, so the first one stays with the end date it had then.
void Mark(std::vector<EventKey>& marks, const EventKey& event) {
  if (!Holds(marks, event)) marks.push_back(event);
}

template <class Handler>
void Register(std::vector<Handler*>& handlers, Handler* handler) {
  // Null and repeated handlers are ignored. The list only borrows them.
  if (handler && std::ranges::find(handlers, handler) == handlers.end()) handlers.push_back(handler);
}

template <class Handler>
Handler* HandlerOf(const std::vector<Handler*>& handlers, const EventsItemData& event) {  // or none
  // Of several handlers for one type, the one registered first is used.
  const auto at = std::ranges::find(handlers, event.eventType, &Handler::EventTypeId);
  return at == handlers.end() ? nullptr : *at;
}

}  // namespace

const EventsFeatureConfig::EventContainer* EventsFeatureConfig::Find(int32_t eventType) const {
  const auto at = std::ranges::find(eventContainerList, eventType, &EventContainer::eventId);
  return at == eventContainerList.end() ? nullptr : &*at;
}

// ---- The start ----

std::vector<FeatureDependencyType> EventsFeature::DependencyMask() const {
  using enum FeatureDependencyType;
  return {Chronometer, CoreDefaults, GameServer, Clans};
}

engine::Task<AsyncResult> EventsFeature::InitProcess(FeaturesInitOptions, IFeatureStorage& storage) {
  features = &storage;
  if (config.useNetworkMock) {
    network = std::make_unique<EventsNetworkModuleMock>();
  } else {
    // The server is looked up once, here. If there is none, the module keeps the null and answers
    // with failures.
    network = std::make_unique<EventsNetworkModule>(storage.GetFeature<IClanCalendarServer>());
  }
  if (GameCore::Deals* deals = network->Deals()) {
    // Finishes a reward from the deal alone. The event is rebuilt from the terms that TakeReward
    // wrote, so no calendar has to be loaded. The inner lambda copies the deal, because this
    // function is no coroutine and its parameter is gone once the task is returned.
    deals->Handle(kRewardDeal, [this, deals](Deal deal) {
      return deals->End(deal, deal.LastAnswer(),
                        [this, deal] { Grant(EventsItemData::FromJson(deal.terms)); });
    });
  }
  co_return {};
}

void EventsFeature::PrepareFromSave(const engine::Json& section) {
  const auto saved = engine::Read<EventsState>(section);
  // Merges into the present state instead of replacing it, so loading a save cannot make a paid
  // reward payable again.
  for (const EventKey& event : saved.viewedEvents) Mark(state.viewedEvents, event);
  for (const EventKey& event : saved.eventsWithTakenRewards) Mark(state.eventsWithTakenRewards, event);
}

// Looked up on each call, since the game may connect after this feature has started. It needs the
// storage from InitProcess.
Adapters::IGameAdapter* EventsFeature::Game() const {
  const auto* connection = features->GetFeature<IGameConnection>();
  return connection ? connection->GameAdapter() : nullptr;
}

std::string EventsFeature::PlayerId() const { return Game() ? Game()->PlayerId() : ""; }

void EventsFeature::LogFailure(std::string_view operation, const AsyncResult& failure) const {
  Logger::Log(Name(), engine::Format("{0} Events Fails: {1}; {2}", operation, failure.ErrorCodeOrDefault(),
                                     failure.ErrorMessage.value_or("")));
}

// ---- The events ----

engine::Task<AsyncResult> EventsFeature::GetMainInfo() {
  // The server has to be met before it is asked. If that fails, no calendar is requested, and the
  // failure goes back without a log entry here. Without a game the request is made with an empty
  // player id.
  if (Game()) {
    const AsyncResult met = co_await Game()->MeetServer();
    if (!met.Success()) co_return met;
  }
  const AsyncResultOf<EventsData> reply = co_await network->GetEventsInfo(PlayerId());
  if (reply.Success()) {
    data = reply.Result;
  } else {
    LogFailure("GetMainInfo", reply);
  }
  co_return reply;
}

bool EventsFeature::IsPlayerInClan() const {
  const auto* clans = features->GetFeature<IClanCalendarServer>();
  return clans && clans->IsUserInClan();
}

bool EventsFeature::CanBattle(const EventsItemData& event) const {
  return Game() && Game()->CheckCanBattle(event.eventType, event.endDate, event.additionalData);
}

void EventsFeature::OpenEvent(const EventsItemData& event) {
  IEventRouteHandler* handler = HandlerOf(routeHandlers, event);
  // A handler whose route is closed just now is passed over, and the game's own screen opens
  // instead.
  if (handler && handler->IsRouteAvailable()) return handler->OpenEvent(event);
  if (Game()) Game()->ShowEventScreen(event.eventType);
}

void EventsFeature::RegisterRouteHandler(IEventRouteHandler* handler) { Register(routeHandlers, handler); }

void EventsFeature::RegisterRewardHandler(IEventRewardHandler* handler) { Register(rewardHandlers, handler); }

// ---- Rewards ----

engine::Task<AsyncResult> EventsFeature::TakeReward(EventsItemData event) {
  // The event is taken by value, so it outlasts the waits below even if GetMainInfo replaces the
  // calendar meanwhile.
  const AsyncResultOf<bool> isOwed = co_await network->CheckEventsReward(event.eventId, PlayerId());
  if (!isOwed.Success()) LogFailure("CheckEventsReward", isOwed);
  // A no ends here, before any deal is opened, so there is nothing to clean up.
  if (!isOwed.Result) co_return OnlyYes(isOwed);
  GameCore::Deals* deals = network->Deals();
  // Opened before the claim because its id goes along with it. The terms hold the whole event for
  // the handler set in InitProcess.
  const AsyncResultOf<Deal> deal = co_await deals->Open(kRewardDeal, event.ToJson());
  if (!deal.Success()) co_return deal;
  const AsyncResultOf<bool> claimed =
      co_await network->SubmitEventsReward(event.eventId, PlayerId(), deal.Result.id);
  if (!claimed.Success()) LogFailure("SubmitEventsReward", claimed);
  // A failed claim is also passed on to end the deal. Capturing by reference works here, as this
  // coroutine keeps its frame until End has finished.
  co_return co_await deals->End(deal.Result, OnlyYes(claimed), [&] { Grant(event); });
}

// An earlier version may have granted it without the server's hearing of that.
void EventsFeature::Grant(const EventsItemData& event) {
  if (IsContainsInRewardsTaken(event.Key())) return;
  // Marked before it is paid, so that a handler that leads back here finds it taken. A handler
  // replaces the payment by the game and does not add to it.
  SetRewardTaken(event.Key());
  if (IEventRewardHandler* handler = HandlerOf(rewardHandlers, event)) return handler->TakeEventReward(event);
  if (Game()) Game()->TakeEventReward(event.eventType, event.place, event.additionalData, {});
}

void EventsFeature::SetRewardTaken(const EventKey& event) { Mark(state.eventsWithTakenRewards, event); }

bool EventsFeature::IsContainsInRewardsTaken(const EventKey& event) const {
  return Holds(state.eventsWithTakenRewards, event);
}

// ---- Counters ----

void EventsFeature::SetEventViewed(const EventKey& event) { Mark(state.viewedEvents, event); }

int32_t EventsFeature::GetHistoryEventCounter() {
  if (!data) return 0;
  // Stays behind the check for data, which ClearViewedEvents reads without asking.
  ClearViewedEvents();
  // The calendar still offers a reward just paid until it is fetched again, so the marks are asked
  // as well. The mock's three past events, one of them collected, give 2, and 1 after event 1 is
  // taken.
  return int32_t(std::ranges::count_if(data->historyEvents, [this](const EventsItemData& event) {
    return event.canTakeReward && !IsContainsInRewardsTaken(event.Key());
  }));
}

int32_t EventsFeature::GetCurrentEventCounter() { return data ? CountUnviewed(data->currentEvents) : 0; }
int32_t EventsFeature::GetFutureEventCounter() { return data ? CountUnviewed(data->futureEvents) : 0; }

int32_t EventsFeature::CountUnviewed(const std::vector<EventsItemData>& events) {
  ClearViewedEvents();
  return int32_t(std::ranges::count_if(
      events, [this](const EventsItemData& event) { return !Holds(state.viewedEvents, event.Key()); }));
}

// Keeps the saved list from growing for ever. All three lists are searched, because an event moves
// from future to current to history and must not lose its mark on the way. The marks of taken
// rewards are left alone.
void EventsFeature::ClearViewedEvents() {
  std::erase_if(state.viewedEvents, [this](const EventKey& mark) {
    auto lists = [&mark](const auto& events) {
      return std::ranges::any_of(events, [&](const auto& event) { return mark.IsSameAs(event.Key()); });
    };
    return !lists(data->currentEvents) && !lists(data->futureEvents) && !lists(data->historyEvents);
  });
}

}  // namespace Tovaru::GameCore::Features::Events
