#include "game/meta/offers/offer_triggers.h"

namespace Tovaru::Game {

namespace {

template <class T>
std::unique_ptr<OfferTrigger> ReadTrigger(const engine::Json& data) {
  return std::make_unique<T>(engine::Read<T>(data));
}

}  // namespace

bool VersusEventOfferTrigger::Fires(const VersusEventTriggerEvent& event) {
  const bool isNew = !event.war.IsSameAs(state->LastTriggeredWar());
  state->SetWar(event.war);  // its end may have moved
  return isNew;
}

std::shared_ptr<BaseSubState> VersusEventOfferTrigger::InitSaveState() {
  return state = std::make_shared<VersusEventTriggerState>(saveId);
}

bool LinearOfferTrigger::TriggersOnEvent(const OfferTriggerEvent& event) {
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
  std::unique_ptr<OfferTrigger> trigger = Read(data);
  if (auto* saveable = dynamic_cast<ISaveableTrigger*>(trigger.get()))
    state.InitTriggerSaveData(saveable->InitSaveState());
  return trigger;
}

std::unique_ptr<OfferTrigger> OfferTriggerFactory::Read(const engine::Json& data) const {
  using enum OfferTriggerType;
  switch (OfferTriggerType(data["type"].AsInt())) {
    case BuyPackOfStats:
      return ReadTrigger<BuyPackOfStatsOfferTrigger>(data);
    case LocationPassed:
      return ReadTrigger<LocationPassedOfferTrigger>(data);
    case WavePassed:
      return ReadTrigger<WavePassedOfferTrigger>(data);
    case PropertyLevelUp:
      return ReadTrigger<PropertyLevelUpOfferTrigger>(data);
    case SlotLevelUp:
      return ReadTrigger<SlotLevelUpOfferTrigger>(data);
    case ChestOpen:
      return ReadTrigger<ChestOpenOfferTrigger>(data);
    case BattleStart:
      return ReadTrigger<BattleStartOfferTrigger>(data);
    case VersusEvent:
      return ReadTrigger<VersusEventOfferTrigger>(data);
    case Linear:
      if (!data["inner"].IsList()) return nullptr;
      return std::make_unique<LinearOfferTrigger>(CreateAll(data["inner"]), data["save_id"].AsText());
  }
  return nullptr;
}

}  // namespace Tovaru::Game
