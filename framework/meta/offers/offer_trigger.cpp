/*
 * Turns a JSON list into owned triggers; an element for which Create returns null is skipped, so
 * the result may be empty.
 */
#include "framework/meta/offers/offer_trigger.h"

namespace Tovaru::GameCore::Features::Offers {

OfferTriggers IOfferTriggerFactory::CreateAll(const engine::Json& list) const {
  OfferTriggers triggers;
  for (const engine::Json& data : list.AsList()) {
    if (auto trigger = Create(data)) triggers.push_back(std::move(trigger));
  }
  return triggers;
}

}  // namespace Tovaru::GameCore::Features::Offers
