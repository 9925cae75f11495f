#pragma once

namespace Tovaru::GameCore::Features::Offers {

// Something has happened that may start an offer.
struct OfferTriggerEvent {
  virtual ~OfferTriggerEvent() = default;
};

// Something has happened that may end one.
struct OfferLifetimeEvent {
  virtual ~OfferLifetimeEvent() = default;
};

// The feature that runs the offers, as the sources of events see it.
class IOfferEvents {
 public:
  virtual ~IOfferEvents() = default;
  virtual void RegisterTriggerEvent(const OfferTriggerEvent& event) = 0;
  virtual void RegisterLifetimeEvent(const OfferLifetimeEvent& event) = 0;
  virtual void RefreshActivations() = 0;  // stops those that have nothing to give any more
};

}  // namespace Tovaru::GameCore::Features::Offers
