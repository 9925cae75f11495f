/*
 * Declares the analytics provider to which the lifetime manager hands views and purchases. It
 * keeps no state between reports: session, day and time are asked for when a report is made.
 */
#pragma once
#include "framework/meta/offers/offer_lifetime.h"

namespace Tovaru::GameCore::Features::CoreDefaults {
// A pointer needs no full type, so only the source file includes the feature's header.
class CoreDefaultsFeature;
}

namespace Tovaru::GameCore::Features::Offers {

// Reports views and purchases through the game's analytics, if it has any.
class AnalyticsHelper final : public IAnalyticsProvider {
 public:
  AnalyticsHelper(const CoreDefaults::CoreDefaultsFeature* core, const OfferProviderCollection& providers)
      : core(core), providers(providers) {}

  void ReportOfferView(const OfferActivation& activation, const OfferActivationHistory* history,
                       const OfferEventData& data) override;
  void ReportOfferPurchase(const OfferActivation& activation, const OfferActivationHistory* history,
                           const OfferEventData& data) override;

 private:
  void Report(bool isPurchase, const OfferActivation& activation, const OfferActivationHistory* history,
              const OfferEventData& data) const;

  // May be null, and then reports are dropped.
  const CoreDefaults::CoreDefaultsFeature* core;
  // Held by reference, so the collection has to outlive this helper.
  const OfferProviderCollection& providers;
};

}  // namespace Tovaru::GameCore::Features::Offers
