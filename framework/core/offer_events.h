#pragma once

namespace Tovaru::GameCore::Features::Offers {

// Something has happened that may start an offer.
struct OfferTriggerEvent {
  virtual ~OfferTriggerEvent() = default;
};

using OfferEventData = std::vector<std::pair<std::string, std::string>>;

// Something has happened that may end one.
struct OfferLifetimeEvent {
  virtual ~OfferLifetimeEvent() = default;
  // For the report of a view or a purchase, where a later value replaces an earlier one of its key.
  void AddEventProperty(std::string key, std::string value) {
    EventData.emplace_back(std::move(key), std::move(value));
  }

  OfferEventData EventData;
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
