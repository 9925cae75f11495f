/*
 * Makes the game's triggers from JSON and holds the logic of the war and linear ones. Create reads
 * a trigger, then ties it to its saved state if it has one; linear triggers build their steps
 * through Create too. Trigger and OffersState share one state object, which is how a count reaches
 * the save.
 */
#include "game/meta/offers/offer_triggers.h"

namespace Tovaru::Game {

namespace {

template <class T>
std::unique_ptr<OfferTrigger> ReadTrigger(const engine::Json& data, engine::Reading& reading) {
  auto trigger = std::make_unique<T>();
  engine::ReadInto(data, *trigger, reading);
  return trigger;
}

}  // namespace

bool VersusEventOfferTrigger::Fires(const VersusEventTriggerEvent& event) {
  // Asked before SetWar, which overwrites the war it is compared with. After {1, 5000}, the same
  // war as {1, 4995} stays silent but is stored, and {2, 5000} fires.
  const bool isNew = !event.war.IsSameAs(state->LastTriggeredWar());
  state->SetWar(event.war);  // its end may have moved
  return isNew;
}

std::shared_ptr<BaseSubState> VersusEventOfferTrigger::InitSaveState() {
  return state = std::make_shared<VersusEventTriggerState>(saveId);
}

bool LinearOfferTrigger::TriggersOnEvent(const OfferTriggerEvent& event) {
  // The counter is the index of the next step. One that fires passes the same event on: with 1 of
  // 3 done, an event that fires both others moves the counter to 2, then 3, and gives true. With
  // the counter at the number of steps, the loop is not entered.
  for (auto turn = size_t(done->Counter()); turn < inner.size() && inner[turn]->TriggersOnEvent(event);) {
    done->AddCounter();
    if (++turn == inner.size()) return true;
  }
  return false;
}

std::shared_ptr<BaseSubState> LinearOfferTrigger::InitSaveState() {
  return done = std::make_shared<CounterTriggerState>(saveId);
}

std::unique_ptr<OfferTrigger> OfferTriggerFactory::Create(const engine::Json& data) const {
  engine::Reading served;
  return Create(data, served);
}

std::unique_ptr<OfferTrigger> OfferTriggerFactory::Create(const engine::Json& data,
                                                          engine::Reading& reading) const {
  std::unique_ptr<OfferTrigger> trigger = Read(data, reading);
  // The state is used unchecked on an event, so it has to be set before the trigger is handed out.
  // A null trigger casts to null and is skipped.
  if (auto* saveable = dynamic_cast<ISaveableTrigger*>(trigger.get()))
    state.InitTriggerSaveData(saveable->InitSaveState());
  return trigger;
}

std::unique_ptr<OfferTrigger> OfferTriggerFactory::Read(const engine::Json& data,
                                                        engine::Reading& reading) const {
  using enum OfferTriggerType;
  switch (OfferTriggerType(data["type"].AsInt())) {
    case BuyPackOfStats:
      return ReadTrigger<BuyPackOfStatsOfferTrigger>(data, reading);
    case LocationPassed:
      return ReadTrigger<LocationPassedOfferTrigger>(data, reading);
    case WavePassed:
      return ReadTrigger<WavePassedOfferTrigger>(data, reading);
    case PropertyLevelUp:
      return ReadTrigger<PropertyLevelUpOfferTrigger>(data, reading);
    case SlotLevelUp:
      return ReadTrigger<SlotLevelUpOfferTrigger>(data, reading);
    case ChestOpen:
      return ReadTrigger<ChestOpenOfferTrigger>(data, reading);
    case BattleStart:
      return ReadTrigger<BattleStartOfferTrigger>(data, reading);
    case VersusEvent:
      return ReadTrigger<VersusEventOfferTrigger>(data, reading);
    case Linear:
      return ReadLinear(data, reading);
  }
  reading.Fail(data, "the game has no trigger of this \"type\"");
  return nullptr;
}

std::unique_ptr<OfferTrigger> OfferTriggerFactory::ReadLinear(const engine::Json& data,
                                                              engine::Reading& reading) const {
  std::vector<engine::Json> written;
  std::string saveId;
  engine::FieldReader field(data, reading);
  field("inner", written, {.required = true});
  field("save_id", saveId, {.required = true});
  field.Finish();
  if (!data["inner"].IsList()) return nullptr;
  OfferTriggers inner;
  for (const engine::Json& each : written) {
    // Create rather than Read, or an inner counter would have no state. A step of an unknown type
    // is left out, so turns are counted over the steps that were built.
    if (auto trigger = Create(each, reading)) inner.push_back(std::move(trigger));
  }
  return std::make_unique<LinearOfferTrigger>(std::move(inner), std::move(saveId));
}

void DeclareOfferTriggers() {
  engine::The<GameCore::Features::Offers::GameTriggers>().read = [](const engine::Json& trigger,
                                                                    engine::Reading& reading) {
    // A state of its own, thrown away with the trigger, keeps this reading out of the player's
    // save.
    OffersState state;
    OfferTriggerFactory(state).Create(trigger, reading);
  };
}

}  // namespace Tovaru::Game
