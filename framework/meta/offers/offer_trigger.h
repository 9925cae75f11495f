#pragma once
#include "engine/data/fields.h"
#include "framework/core/offer_events.h"

namespace Tovaru::GameCore::Features::Offers {

// A game numbers its own kinds from 12 on.
enum class OfferTriggerType : int32_t {
  Seasonal = 1,
  OfflineTime = 2,
  TotalTime = 3,
  Composite = 10,
  Custom = 11
};
inline bool IsCustom(OfferTriggerType type) { return type > OfferTriggerType::Composite; }

// Decides which events start an offer.
class OfferTrigger {
 public:
  virtual ~OfferTrigger() = default;
  OfferTriggerType TriggerType() const { return type; }
  virtual bool TriggersOnEvent(const OfferTriggerEvent& event) = 0;
  virtual engine::Json ToJson() const { return engine::Json::Object({{"type", type}}); }  // as in the file

 protected:
  explicit OfferTrigger(OfferTriggerType type) : type(type) {}

 private:
  OfferTriggerType type;
};
using OfferTriggers = std::vector<std::unique_ptr<OfferTrigger>>;

// The game says here how its triggers are read, so that what is wrong with one is found together with all
// else in the offers' file.
struct GameTriggers {
  std::function<void(const engine::Json& trigger, engine::Reading& reading)> read;
};

class IOfferTriggerFactory {
 public:
  virtual ~IOfferTriggerFactory() = default;
  virtual int32_t Priority() const = 0;  // the higher one is asked first
  virtual std::unique_ptr<OfferTrigger> Create(const engine::Json& data) const = 0;  // none: not one of mine

  // Those of a list that it can build, in their order.
  OfferTriggers CreateAll(const engine::Json& list) const;
};

}  // namespace Tovaru::GameCore::Features::Offers
