#pragma once
#include "framework/meta/offers/offer_builder.h"
#include "game/meta/offers/mixed_offer.h"
#include "game/meta/offers/offer_triggers.h"

namespace Tovaru::Game {

// Builds a MixedOffer. It knows the game's own triggers only: those of the clock are left out.
class OfferFactory final : public GameCore::Features::Offers::IOfferFactory {
 public:
  explicit OfferFactory(OffersState& state) : triggers(state) {}
  std::unique_ptr<Offer> Create(const engine::Json& data) const override;

 private:
  OfferTriggerFactory triggers;
};

}  // namespace Tovaru::Game
