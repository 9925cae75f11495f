#pragma once
#include "engine/core/event.h"
#include "framework/meta/offers/offer_providers.h"
#include "framework/meta/offers/offer_state.h"

namespace Tovaru::GameCore::Features::Offers {

// An event about one offer; the others do not hear of it.
struct SingleOfferLifetimeEvent : OfferLifetimeEvent {
  explicit SingleOfferLifetimeEvent(std::string offerId) : OfferId(std::move(offerId)) {}
  std::string OfferId;
};
struct ViewOfferLifetimeEvent final : SingleOfferLifetimeEvent {
  using SingleOfferLifetimeEvent::SingleOfferLifetimeEvent;
};
struct CloseOfferLifetimeEvent final : SingleOfferLifetimeEvent {
  using SingleOfferLifetimeEvent::SingleOfferLifetimeEvent;
};
struct PurchaseLifetimeEvent final : SingleOfferLifetimeEvent {
  using SingleOfferLifetimeEvent::SingleOfferLifetimeEvent;
};

struct TickLifetimeEvent : OfferLifetimeEvent {
  TickLifetimeEvent(int64_t currentTime, int64_t totalTime)
      : CurrentTime(currentTime), TotalTime(totalTime) {}
  int64_t CurrentTime;  // Unix seconds
  int64_t TotalTime;    // game seconds
};
struct OfflineTimeLifetimeEvent final : TickLifetimeEvent {
  OfflineTimeLifetimeEvent(int64_t offlineTime, int64_t currentTime, int64_t totalTime)
      : TickLifetimeEvent(currentTime, totalTime), OfflineTime(offlineTime) {}
  int64_t OfflineTime;
};

enum class LifetimeCommandType : int32_t { None, View, Close, Purchase, Expire, Stop };

struct LifetimeCommand {
  LifetimeCommandType CommandType = LifetimeCommandType::None;
  OfferEventData Data;
};

// The game's own reasons to end an offer.
class IOfferLifetimeManager {
 public:
  virtual ~IOfferLifetimeManager() = default;
  virtual LifetimeCommand CheckActivation(const Offer& offer, const OfferActivation& activation) = 0;
  // Only events that the framework does not know come here.
  virtual LifetimeCommand ProcessEvent(const OfferLifetimeEvent& event, const Offer& offer,
                                       const OfferActivation& activation) = 0;
};

class IAnalyticsProvider {
 public:
  virtual ~IAnalyticsProvider() = default;
  // The history counts this view or purchase already. There may be none.
  virtual void ReportOfferView(const OfferActivation& activation, const OfferActivationHistory* history,
                               const OfferEventData& data) = 0;
  virtual void ReportOfferPurchase(const OfferActivation& activation, const OfferActivationHistory* history,
                                   const OfferEventData& data) = 0;
};

// The offer is none when it has left the catalogue.
using OfferEvent = engine::Event<const OfferActivation&, const Offer*>;
struct OfferEventSources {
  engine::EventSource<const OfferActivation&, const Offer*> activated, purchased, expired, stopped;
};

// Starts and ends the runs of offers. Listeners may start and end others, so the activations that it is given
// are copies, never those in the state.
class OfferLifetimeManager {
 public:
  OfferLifetimeManager(OfferStorageState& state, IOfferLifetimeManager& rules,
                       const OfferProviderCollection& providers, IAnalyticsProvider& analytics,
                       OfferEventSources& events)
      : state(state), rules(rules), providers(providers), analytics(analytics), events(events) {}

  void ActivateOffer(const Offer& offer, OfferUserType userType);
  // Without its offer an activation is stopped.
  void CheckActivation(const Offer* offer, const OfferActivation& activation);
  void ProcessEvent(const OfferLifetimeEvent& event, const Offer* offer, const OfferActivation& activation);
  void StopOffer(const Offer* offer, const OfferActivation& activation);

 private:
  LifetimeCommand CommandFor(const OfferLifetimeEvent& event, const Offer& offer,
                             const OfferActivation& activation);
  void Execute(const LifetimeCommand& command, const Offer* offer, const OfferActivation& activation);

  OfferStorageState& state;
  IOfferLifetimeManager& rules;
  const OfferProviderCollection& providers;
  IAnalyticsProvider& analytics;
  OfferEventSources& events;
};

}  // namespace Tovaru::GameCore::Features::Offers
