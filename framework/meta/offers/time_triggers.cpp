/*
 * Decides which events fire the clock triggers, and carries triggers to JSON and back. A trigger
 * first looks at the dynamic type of the event and answers false when it is not the kind it wants.
 * OfferTriggerFactory asks its factories by falling priority until one builds something. The
 * default factory hands the inner list of a composite back to that root, so nested triggers can
 * come from a game's own factories too.
 */
#include "framework/meta/offers/time_triggers.h"

#include "engine/core/date.h"

namespace Tovaru::GameCore::Features::Offers {

using engine::Json;

namespace {

// Empty text gives no moment, which Create turns into no trigger. Text that ParseDate refuses
// throws instead, and no further factory is asked.
std::optional<int64_t> ReadMoment(const Json& date) {
  if (date.AsText().empty()) return {};
  if (const auto moment = engine::ParseDate(date.AsText())) return moment;
  throw engine::JsonError(date.Write() + " is no date", date.Line());
}

std::string WriteMoment(int64_t moment) {
  return engine::ToText(engine::UtcDate(moment), "yyyy-MM-dd HH:mm:ss'Z'");
}

}  // namespace

bool SeasonalOfferTrigger::TriggersOnEvent(const OfferTriggerEvent& event) {
  // The catch-up event derives from the tick, so coming back within the season fires this too.
  const auto* tick = dynamic_cast<const TickTriggerEvent*>(&event);
  return tick && InTimeInterval(tick->CurrentTime);
}

Json SeasonalOfferTrigger::ToJson() const {
  return OfferTrigger::ToJson()
      .Set("start_date_time", WriteMoment(StartTime))
      .Set("end_date_time", WriteMoment(EndTime));
}

bool OfflineTimeOfferTrigger::TriggersOnEvent(const OfferTriggerEvent& event) {
  // A plain tick fails this cast. With a threshold of 3600, an absence of 3599 does not fire and
  // one of 3600 does.
  const auto* absence = dynamic_cast<const OfflineTimeTriggerEvent*>(&event);
  return absence && absence->OfflineTime >= OfflineThreshold;
}

Json OfflineTimeOfferTrigger::ToJson() const {
  return OfferTrigger::ToJson().Set("offline_time", OfflineThreshold);
}

bool TotalTimeOfferTrigger::TriggersOnEvent(const OfferTriggerEvent& event) {
  const auto* tick = dynamic_cast<const TickTriggerEvent*>(&event);
  return tick && tick->TotalTime >= TimeThreshold;
}

Json TotalTimeOfferTrigger::ToJson() const { return OfferTrigger::ToJson().Set("total_time", TimeThreshold); }

bool CompositeOfferTrigger::TriggersOnEvent(const OfferTriggerEvent& event) {
  // Starts false for an empty list, since the loop can only keep or clear it.
  bool all = !InnerTriggers.empty();
  for (const auto& inner : InnerTriggers) all &= inner->TriggersOnEvent(event);  // each may be counting
  return all;
}

Json CompositeOfferTrigger::ToJson() const {
  Json inner = Json::List();
  for (const auto& trigger : InnerTriggers) inner.Add(trigger->ToJson());
  return OfferTrigger::ToJson().Set("inner", std::move(inner));
}

std::unique_ptr<OfferTrigger> DefaultOfferTriggerFactory::Create(const Json& data) const {
  switch (OfferTriggerType(data["type"].AsInt())) {
    case OfferTriggerType::Seasonal: {
      // Both moments are needed: with one of them empty there is no trigger.
      const auto start = ReadMoment(data["start_date_time"]), end = ReadMoment(data["end_date_time"]);
      return start && end ? std::make_unique<SeasonalOfferTrigger>(*start, *end) : nullptr;
    }
    case OfferTriggerType::OfflineTime:
      return std::make_unique<OfflineTimeOfferTrigger>(data["offline_time"].AsLong());
    case OfferTriggerType::TotalTime:
      return std::make_unique<TotalTimeOfferTrigger>(data["total_time"].AsLong());
    case OfferTriggerType::Composite:
      if (!data["inner"].IsList()) return nullptr;
      return std::make_unique<CompositeOfferTrigger>(root.CreateAll(data["inner"]));
    default:
      // Null means "not mine", so the root goes on to the next factory.
      return nullptr;
  }
}

OfferTriggerFactory::OfferTriggerFactory(Factories given) : factories(std::move(given)) {
  // Nulls go first, because the sort and Create call through each pointer.
  std::erase(factories, nullptr);
  auto isDefault = [](const auto& factory) {
    return dynamic_cast<const DefaultOfferTriggerFactory*>(factory.get()) != nullptr;
  };
  // The default factory keeps a reference to this object as its root, which is why the class
  // cannot be copied.
  if (std::none_of(factories.begin(), factories.end(), isDefault))
    factories.push_back(std::make_shared<DefaultOfferTriggerFactory>(this));
  // Higher priority comes first, and equal ones keep the given order. A game's factory with 150 is
  // asked before the default with 100, so it can replace a built-in type.
  std::stable_sort(factories.begin(), factories.end(),
                   [](const auto& a, const auto& b) { return a->Priority() > b->Priority(); });
}

std::unique_ptr<OfferTrigger> OfferTriggerFactory::Create(const Json& data) const {
  for (const auto& factory : factories) {
    if (auto trigger = factory->Create(data)) return trigger;
  }
  return nullptr;
}

}  // namespace Tovaru::GameCore::Features::Offers
