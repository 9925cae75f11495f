#pragma once
#include "framework/meta/offers/offer_trigger.h"

// The triggers that every game has: they listen to the clock, and remember nothing.
namespace Tovaru::GameCore::Features::Offers {

struct TickTriggerEvent : OfferTriggerEvent {
  TickTriggerEvent(int64_t currentTime, int64_t totalTime) : CurrentTime(currentTime), TotalTime(totalTime) {}
  int64_t CurrentTime;  // Unix seconds
  int64_t TotalTime;    // game seconds
};

// The tick that catches up an absence.
struct OfflineTimeTriggerEvent final : TickTriggerEvent {
  OfflineTimeTriggerEvent(int64_t offlineTime, int64_t currentTime, int64_t totalTime)
      : TickTriggerEvent(currentTime, totalTime), OfflineTime(offlineTime) {}
  int64_t OfflineTime;
};

// Between two moments, both included. Its offer lasts until the second one, whatever has started it.
struct SeasonalOfferTrigger final : OfferTrigger {
  SeasonalOfferTrigger(int64_t start, int64_t end)
      : OfferTrigger(OfferTriggerType::Seasonal), StartTime(start), EndTime(end) {}
  int64_t Duration() const { return EndTime - StartTime; }
  bool InTimeInterval(int64_t time) const { return StartTime <= time && time <= EndTime; }
  bool TriggersOnEvent(const OfferTriggerEvent& event) override;
  engine::Json ToJson() const override;

  int64_t StartTime, EndTime;  // Unix seconds
};

// When the player comes back after so many seconds, or more.
struct OfflineTimeOfferTrigger final : OfferTrigger {
  explicit OfflineTimeOfferTrigger(int64_t seconds)
      : OfferTrigger(OfferTriggerType::OfflineTime), OfflineThreshold(seconds) {}
  bool TriggersOnEvent(const OfferTriggerEvent& event) override;
  engine::Json ToJson() const override;

  int64_t OfflineThreshold;
};

// Each second from this game time on.
struct TotalTimeOfferTrigger final : OfferTrigger {
  explicit TotalTimeOfferTrigger(int64_t seconds)
      : OfferTrigger(OfferTriggerType::TotalTime), TimeThreshold(seconds) {}
  bool TriggersOnEvent(const OfferTriggerEvent& event) override;
  engine::Json ToJson() const override;

  int64_t TimeThreshold;
};

// When all its triggers fire on one event. Without any it never does.
struct CompositeOfferTrigger final : OfferTrigger {
  explicit CompositeOfferTrigger(OfferTriggers inner = {})
      : OfferTrigger(OfferTriggerType::Composite), InnerTriggers(std::move(inner)) {}
  bool TriggersOnEvent(const OfferTriggerEvent& event) override;
  engine::Json ToJson() const override;

  OfferTriggers InnerTriggers;
};

// Builds these four. A date that cannot be read is a JsonError.
class DefaultOfferTriggerFactory final : public IOfferTriggerFactory {
 public:
  // The root builds what stands inside a composite.
  explicit DefaultOfferTriggerFactory(const IOfferTriggerFactory* root) : root(*root) {}
  int32_t Priority() const override { return 100; }
  std::unique_ptr<OfferTrigger> Create(const engine::Json& data) const override;

 private:
  const IOfferTriggerFactory& root;
};

// A game's factories together with the default one.
class OfferTriggerFactory final : public IOfferTriggerFactory {
 public:
  using Factories = std::vector<std::shared_ptr<const IOfferTriggerFactory>>;
  explicit OfferTriggerFactory(Factories given = {});
  OfferTriggerFactory(const OfferTriggerFactory&) = delete;

  int32_t Priority() const override { return 0; }
  std::unique_ptr<OfferTrigger> Create(const engine::Json& data) const override;

 private:
  Factories factories;
};

}  // namespace Tovaru::GameCore::Features::Offers
