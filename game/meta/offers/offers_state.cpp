/*
 * Keeps two forms of what a trigger remembers in step: its JSON fills the live state when the
 * trigger is built, and is written afresh from that state before a save.
 */
#include "game/meta/offers/offers_state.h"

namespace Tovaru::Game {

void OffersState::SetOfferViewed(const std::string& offerId) {
  if (std::find(viewed.begin(), viewed.end(), offerId) == viewed.end()) viewed.push_back(offerId);
}

void OffersState::InitTriggerSaveData(std::shared_ptr<BaseSubState> state) {
  Trigger& trigger = triggers[state->Key()];
  // An earlier state under this key is stored first, so the new one starts from its latest values.
  Store(trigger);
  ReadSubState(trigger.saved, *state);
  trigger.state = std::move(state);
}

void OffersState::ForgetUnbuiltTriggers() {
  std::erase_if(triggers.all, [](const Trigger& trigger) { return !trigger.state; });
}

void OffersState::BeforeWrite() {
  for (Trigger& trigger : triggers.all) Store(trigger);
}

void OffersState::Store(Trigger& trigger) {
  if (!trigger.state) return;
  trigger.saved = engine::Json::Object();
  SaveSubState(trigger.saved, *trigger.state);
}

}  // namespace Tovaru::Game
