#pragma once
#include "framework/core/offer_events.h"

namespace Tovaru::GameCore::Features::Offers {

// Decides which events start an offer.
class OfferTrigger {
 public:
  virtual ~OfferTrigger() = default;
  int32_t TriggerType() const { return type; }  // a game's own types follow the framework's
  virtual bool TriggersOnEvent(const OfferTriggerEvent& event) = 0;

 protected:
  explicit OfferTrigger(int32_t type) : type(type) {}

 private:
  int32_t type;
};

}  // namespace Tovaru::GameCore::Features::Offers
