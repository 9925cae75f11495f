#pragma once
#include "engine/core/numbers.h"
#include "framework/core/offer_trigger.h"
#include "game/meta/offers/offer_events.h"
#include "game/meta/offers/offers_state.h"

namespace Tovaru::Game {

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

class GameOfferTrigger : public GameCore::Features::Offers::OfferTrigger {
 public:
  OfferTriggerType CustomTriggerType() const { return OfferTriggerType(TriggerType()); }

 protected:
  explicit GameOfferTrigger(OfferTriggerType type) : OfferTrigger(int32_t(type)) {}
};

// A trigger that remembers something between runs.
class ISaveableTrigger {
 public:
  virtual ~ISaveableTrigger() = default;
  virtual std::shared_ptr<BaseSubState> InitSaveState() = 0;  // before its first event
};

class CounterTriggerState final : public StateOf<CounterTriggerState, BaseSubState> {
 public:
  explicit CounterTriggerState(std::string saveId) : saveId(std::move(saveId)) {}
  std::string Key() const override { return saveId; }

  int32_t Counter() const { return counter; }
  void AddCounter() { counter = engine::Saturate<int32_t>(int64_t(counter) + 1); }

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("counter", self.counter);
  }

 protected:
  void AfterRead() override { counter = std::max(0, counter); }

 private:
  std::string saveId;
  int32_t counter = 0;
};

// Fires once in a player's life: on the event of its kind that completes the count.
template <class TEvent>
class CounterOfferTrigger : public GameOfferTrigger, public ISaveableTrigger {
 public:
  const std::string& SaveId() const { return saveId; }
  int32_t Count() const { return count; }

  bool TriggersOnEvent(const OfferTriggerEvent& event) override {
    if (!dynamic_cast<const TEvent*>(&event)) return false;
    state->AddCounter();
    return state->Counter() == count;
  }
  std::shared_ptr<BaseSubState> InitSaveState() override {
    return state = std::make_shared<CounterTriggerState>(saveId);
  }

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("save_id", self.saveId);
    field("count", self.count);
  }

 protected:
  using GameOfferTrigger::GameOfferTrigger;

 private:
  std::string saveId;
  int32_t count = 0;
  std::shared_ptr<CounterTriggerState> state;
};

struct BattleStartOfferTrigger final : CounterOfferTrigger<BattleStartTriggerEvent> {
  BattleStartOfferTrigger() : CounterOfferTrigger(OfferTriggerType::BattleStart) {}
};

struct ChestOpenOfferTrigger final : CounterOfferTrigger<ChestOpenTriggerEvent> {
  ChestOpenOfferTrigger() : CounterOfferTrigger(OfferTriggerType::ChestOpen) {}
};

// Builds the game's triggers, each with what it has saved.
class OfferTriggerFactory {
 public:
  explicit OfferTriggerFactory(OffersState& state) : state(state) {}

  template <class T>
  std::unique_ptr<T> CreateTrigger(std::string_view data) const {  // none when the text is no JSON object
    const engine::Json json = Parse(data);
    if (!json.IsObject()) return nullptr;
    auto trigger = std::make_unique<T>(engine::Read<T>(json));
    if constexpr (std::is_base_of_v<ISaveableTrigger, T>) state.InitTriggerSaveData(trigger->InitSaveState());
    return trigger;
  }

 private:
  static engine::Json Parse(std::string_view data);

  OffersState& state;
};

}  // namespace Tovaru::Game
