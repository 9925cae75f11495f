/*
 * Defines the kinds of trigger that the game adds to offers and the factory that reads them. An
 * event trigger gets its matching and writing from EventOfferTrigger and supplies Fires and
 * Fields. Triggers with a memory are also an ISaveableTrigger: they create a state object in
 * InitSaveState and keep a share of it, while OffersState takes another for the save. So a
 * saveable trigger must have passed through OfferTriggerFactory::Create before it hears an event.
 */
#pragma once
#include "engine/core/numbers.h"
#include "framework/meta/offers/offer_trigger.h"
#include "game/meta/offers/offer_events.h"
#include "game/meta/offers/offers_state.h"

namespace Tovaru::Game {

// These numbers stand in the JSON under "type", so a changed one would make existing files mean
// another trigger or none. GameOfferTrigger carries them through the framework's enum and back by
// plain casts.
enum class OfferTriggerType : int32_t {
  BuyPackOfStats = 12,
  LocationPassed = 13,
  WavePassed = 14,
  PropertyLevelUp = 15,
  SlotLevelUp = 16,
  ChestOpen = 17,
  BattleStart = 18,
  Linear = 19,
  VersusEvent = 20
};

using GameCore::Features::Offers::OfferTrigger;
using GameCore::Features::Offers::OfferTriggers;

class GameOfferTrigger : public OfferTrigger {
 public:
  OfferTriggerType CustomTriggerType() const { return OfferTriggerType(TriggerType()); }

 protected:
  explicit GameOfferTrigger(OfferTriggerType type)
      : OfferTrigger(GameCore::Features::Offers::OfferTriggerType(type)) {}
};

// A trigger T whose fields are those of the file, and which listens to one kind of event with its Fires.
template <class T, OfferTriggerType kType, class TEvent>
class EventOfferTrigger : public GameOfferTrigger {
 public:
  EventOfferTrigger() : GameOfferTrigger(kType) {}
  // An event of another kind gives a null cast and ends here, so Fires can count without looking
  // at the kind: a battle does not advance a chest counter. T has to be the class that derives
  // from this, or the cast to it is invalid.
  bool TriggersOnEvent(const OfferTriggerEvent& event) final {
    const auto* own = dynamic_cast<const TEvent*>(&event);
    return own && static_cast<T&>(*this).Fires(*own);
  }
  // Fields does not list the type, so it is added here; without it the result could not be read
  // back.
  engine::Json ToJson() const final { return engine::Write(static_cast<const T&>(*this)).Set("type", kType); }
};

struct BuyPackOfStatsOfferTrigger final
    : EventOfferTrigger<BuyPackOfStatsOfferTrigger, OfferTriggerType::BuyPackOfStats,
                        BuyPackOfStatsTriggerEvent> {
  bool Fires(const BuyPackOfStatsTriggerEvent& event) const { return event.groupId == groupId; }

  std::string groupId;

  // One list serves reading and writing; self is deduced, so it may be const when ToJson writes.
  static void Fields(auto& self, auto& field) { field("group_id", self.groupId, {.required = true}); }
};

struct LocationPassedOfferTrigger final
    : EventOfferTrigger<LocationPassedOfferTrigger, OfferTriggerType::LocationPassed,
                        LocationPassedTriggerEvent> {
  bool Fires(const LocationPassedTriggerEvent& event) const { return event.locationIndex == locationIndex; }

  int32_t locationIndex = 0;

  static void Fields(auto& self, auto& field) {
    field("location_index", self.locationIndex, {.required = true});
  }
};

struct WavePassedOfferTrigger final
    : EventOfferTrigger<WavePassedOfferTrigger, OfferTriggerType::WavePassed, WavePassedTriggerEvent> {
  // Both have to match: for location 0 and wave 4, neither wave 5 there nor wave 4 of location 1
  // will do.
  bool Fires(const WavePassedTriggerEvent& event) const {
    return event.locationIndex == locationIndex && event.waveId == waveIndex;
  }

  int32_t locationIndex = 0;
  int32_t waveIndex = 0;

  static void Fields(auto& self, auto& field) {
    field("location_index", self.locationIndex, {.required = true});
    field("wave_index", self.waveIndex, {.required = true});
  }
};

struct PropertyLevelUpOfferTrigger final
    : EventOfferTrigger<PropertyLevelUpOfferTrigger, OfferTriggerType::PropertyLevelUp,
                        PropertyLevelUpTriggerEvent> {
  // The level must be equal, not just reached: level 4 does not stand in for a missed level 3.
  bool Fires(const PropertyLevelUpTriggerEvent& event) const {
    return event.propertyId == propertyId && event.propertyLevel == propertyLevel;
  }

  std::string propertyId;
  int32_t propertyLevel = 0;

  static void Fields(auto& self, auto& field) {
    field("property_id", self.propertyId, {.required = true});
    field("property_level", self.propertyLevel, {.required = true});
  }
};

struct SlotLevelUpOfferTrigger final
    : EventOfferTrigger<SlotLevelUpOfferTrigger, OfferTriggerType::SlotLevelUp, SlotLevelUpTriggerEvent> {
  bool Fires(const SlotLevelUpTriggerEvent& event) const {
    return event.slotIndex == slotIndex && event.slotLevel == slotLevel;
  }

  int32_t slotIndex = 0;
  int32_t slotLevel = 0;

  static void Fields(auto& self, auto& field) {
    field("slot_index", self.slotIndex, {.required = true});
    field("slot_level", self.slotLevel, {.required = true});
  }
};

// A trigger that remembers something between runs.
class ISaveableTrigger {
 public:
  virtual ~ISaveableTrigger() = default;
  virtual const std::string& SaveId() const = 0;              // no other trigger has it
  virtual std::shared_ptr<BaseSubState> InitSaveState() = 0;  // before its first event
};

class CounterTriggerState final : public StateOf<CounterTriggerState, BaseSubState> {
 public:
  explicit CounterTriggerState(std::string saveId) : saveId(std::move(saveId)) {}
  std::string Key() const override { return saveId; }

  int32_t Counter() const { return counter; }
  // The sum is made in 64 bits, so at 2147483647 it cannot overflow before Saturate fits it back.
  // A counter that wrapped round could reach its count a second time.
  void AddCounter() { counter = engine::Saturate<int32_t>(int64_t(counter) + 1); }

  static void Fields(auto& self, auto& field) { field("counter", self.counter); }

 protected:
  // A saved -1 becomes 0. LinearOfferTrigger turns the counter into a size_t, where -1 would be a
  // huge index and keep the sequence from going on.
  void AfterRead() override { counter = std::max(0, counter); }

 private:
  std::string saveId;
  int32_t counter = 0;
};

class VersusEventTriggerState final : public StateOf<VersusEventTriggerState, BaseSubState> {
 public:
  using EventKey = GameCore::Features::Events::EventKey;

  explicit VersusEventTriggerState(std::string saveId) : saveId(std::move(saveId)) {}
  std::string Key() const override { return saveId; }

  const EventKey& LastTriggeredWar() const { return war; }
  void SetWar(const EventKey& next) { war = next; }

  static void Fields(auto& self, auto& field) {
    // The save holds these names; under a new one, the last war of a player would not be found and
    // could fire again.
    field("ltid", self.war.id);
    field("ltet", self.war.endDate);
  }

 private:
  std::string saveId;
  EventKey war;
};

// Fires once in a player's life: on the event of its kind that completes the count.
template <OfferTriggerType kType, class TEvent>
class CounterOfferTrigger final : public EventOfferTrigger<CounterOfferTrigger<kType, TEvent>, kType, TEvent>,
                                  public ISaveableTrigger {
 public:
  const std::string& SaveId() const override { return saveId; }
  int32_t Count() const { return count; }

  bool Fires(const TEvent&) {
    state->AddCounter();
    // Equality makes it fire once: with a count of 3 the counter gives 1, 2, then 3, which fires,
    // and 4 no longer does. The counter runs on and is not reset.
    return state->Counter() == count;
  }
  std::shared_ptr<BaseSubState> InitSaveState() override {
    return state = std::make_shared<CounterTriggerState>(saveId);
  }

  static void Fields(auto& self, auto& field) {
    field("save_id", self.saveId, {.required = true});
    // The counter is at least 1 when it is compared, so a count of 0 could not be met.
    field("count", self.count, {.required = true, .min = 1});
  }

 private:
  std::string saveId;
  int32_t count = 0;
  std::shared_ptr<CounterTriggerState> state;
};
using BattleStartOfferTrigger = CounterOfferTrigger<OfferTriggerType::BattleStart, BattleStartTriggerEvent>;
using ChestOpenOfferTrigger = CounterOfferTrigger<OfferTriggerType::ChestOpen, ChestOpenTriggerEvent>;

// Fires once for each war between clans, however often the calendar shows it.
class VersusEventOfferTrigger final
    : public EventOfferTrigger<VersusEventOfferTrigger, OfferTriggerType::VersusEvent,
                               VersusEventTriggerEvent>,
      public ISaveableTrigger {
 public:
  const std::string& SaveId() const override { return saveId; }
  bool Fires(const VersusEventTriggerEvent& event);
  std::shared_ptr<BaseSubState> InitSaveState() override;

  static void Fields(auto& self, auto& field) { field("save_id", self.saveId, {.required = true}); }

 private:
  std::string saveId;
  std::shared_ptr<VersusEventTriggerState> state;
};

// Fires once, when its triggers have fired one after the other. Only the one whose turn it is hears an event,
// but one event may take several turns.
class LinearOfferTrigger final : public GameOfferTrigger, public ISaveableTrigger {
 public:
  LinearOfferTrigger(OfferTriggers inner, std::string saveId)
      : GameOfferTrigger(OfferTriggerType::Linear), inner(std::move(inner)), saveId(std::move(saveId)) {}

  const OfferTriggers& InnerTriggers() const { return inner; }
  const std::string& SaveId() const override { return saveId; }
  bool TriggersOnEvent(const OfferTriggerEvent& event) override;
  std::shared_ptr<BaseSubState> InitSaveState() override;

 private:
  OfferTriggers inner;
  std::string saveId;
  std::shared_ptr<CounterTriggerState> done;  // how many have fired
};

// Builds the game's triggers, each with what it has saved.
class OfferTriggerFactory final : public GameCore::Features::Offers::IOfferTriggerFactory {
 public:
  explicit OfferTriggerFactory(OffersState& state) : state(state) {}
  int32_t Priority() const override { return 1; }
  std::unique_ptr<OfferTrigger> Create(const engine::Json& data) const override;
  // Notes in reading what is wrong; the one above has the same result without the notes.
  std::unique_ptr<OfferTrigger> Create(const engine::Json& data, engine::Reading& reading) const;

 private:
  std::unique_ptr<OfferTrigger> Read(const engine::Json& data, engine::Reading& reading) const;
  std::unique_ptr<OfferTrigger> ReadLinear(const engine::Json& data, engine::Reading& reading) const;

  // Held by reference, so the state has to outlive the factory.
  OffersState& state;
};

void DeclareOfferTriggers();  // to those who read the offers' file

}  // namespace Tovaru::Game
