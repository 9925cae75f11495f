/*
 * Joins the battle and versus events into one module: it builds both, passes on their state
 * changes, saves them under separate keys and answers which event has a card. DeclareClanEvents
 * registers the factory that makes this module for a core, and FindEventsCore later looks it up
 * among the modules of the core's state.
 */
#include "clans/events/events_core.h"

#include "clans/core/clan_core.h"
#include "clans/core/extensions.h"
#include "engine/data/content.h"
#include "framework/core/tqgc.h"

namespace Tovaru::Clans {

using engine::Json;

EventsCore::EventsCore(ClanCore& core, ClanEventsSettings given)
    : settings(std::move(given)),
      battle(core, engine::Read<Clans::BattleEvent::Defaults>(core.Params().events["battle"])),
      versus(core, settings.versusEventEnabled, settings.eventViewConfig) {
  for (const ClanEvent* event : std::initializer_list<ClanEvent*>{&battle, &versus}) {
    bag += event->OnEventStateChanged().Subscribe([this](ClanEvent& which) { EventStateChanged(which); });
    // An event whose main info is out of date makes the core validate again.
    bag += event->OnInvalidate().Subscribe([&core](ClanEvent&) { core.Validate().Forget(); });
  }
}

void EventsCore::EventStateChanged(ClanEvent& event) {
  // Only the enabled battle event passes, so a change of the versus event ends here.
  if (!settings.IsEventSupported(event.Type())) return;
  stateChanged.Raise(event.Type());
  // Starts the event's work without waiting for the next status check. StopEvent clears isExecuted
  // before it raises the change, so an event still in process is executed afresh.
  if (event.EventInProcess()) event.CheckEventStatus();
}

ClanEvent* EventsCore::GetEventWithCard() {
  const bool hasCard = settings.battleEventEnabled && !settings.battleEventCard.empty();
  return hasCard && battle.EventInProcess() ? &battle : nullptr;
}

std::string EventsCore::GetCardPrefabForEvent(const ClanEvent* event) const {
  const EventType type = event ? event->Type() : EventType::Undefined;
  return type == EventType::Battle   ? settings.battleEventCard
         : type == EventType::Versus ? settings.versusEventCard
                                     : "";
}

Json EventsCore::ToJson() const {
  return Json::Object({{"bttlEvnt", battle.ToJson()}, {"vrssEvnt", versus.ToJson()}});
}

void EventsCore::FromJson(const Json& section) {
  battle.FromJson(section["bttlEvnt"]);
  versus.FromJson(section["vrssEvnt"]);
}

EventsCore* FindEventsCore() {
  const ClanCore* core = GameCore::TQGC::IsInternalInitiated() ? Core() : nullptr;
  return core ? core->State().Modules().Find<EventsCore>() : nullptr;
}

VersusEvent* FindVersusEvent() {
  EventsCore* events = FindEventsCore();
  return events ? &events->VersusEvent() : nullptr;
}

void DeclareClanEvents() {
  engine::The<ClanExtensions>().events = [](ClanCore& core) {
    const std::string& file = core.Configuration().clanEvents;
    // Without a file name the default settings leave both events off, yet the module still exists.
    return std::make_unique<EventsCore>(
        core, file.empty() ? ClanEventsSettings()
                           : engine::The<engine::Content>().ReadRecord<ClanEventsSettings>(file));
  };
}

}  // namespace Tovaru::Clans
