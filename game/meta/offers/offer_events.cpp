/*
 * Hands the game's offer events to the IOfferEvents service, which is looked up anew at every
 * call, so callers need not check whether it exists.
 */
#include "game/meta/offers/offer_events.h"

#include "framework/core/tqgc.h"

namespace Tovaru::Game::OfferEvents {

using GameCore::Features::Offers::IOfferEvents;

void RegisterTriggerEvent(const OfferTriggerEvent& event) {
  if (auto* offers = FindThe<IOfferEvents>()) offers->RegisterTriggerEvent(event);
}

void RegisterLifetimeEvent(const OfferLifetimeEvent& event) {
  if (auto* offers = FindThe<IOfferEvents>()) offers->RegisterLifetimeEvent(event);
}

void RefreshActivations() {
  if (auto* offers = FindThe<IOfferEvents>()) offers->RefreshActivations();
}

}  // namespace Tovaru::Game::OfferEvents
