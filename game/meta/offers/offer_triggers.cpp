#include "game/meta/offers/offer_triggers.h"

#include "foundation/base/logger.h"

namespace Tovaru::Game {

engine::Json OfferTriggerFactory::Parse(std::string_view data) {
  engine::Json json = engine::Json::TryParse(data).value_or(engine::Json());
  if (!json.IsObject())
    DebugUtils::Warning("OfferTriggerFactory", "A trigger is no JSON object and is left out");
  return json;
}

}  // namespace Tovaru::Game
