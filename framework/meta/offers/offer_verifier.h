#pragma once
#include "framework/meta/offers/offer_providers.h"

namespace Tovaru::GameCore::Features::Localization {
class LocalizationFeature;
}

namespace Tovaru::GameCore::Features::Offers {

class IOfferStorage;

struct OfferActivationCheckResult {
  OfferActivationCheckResult(std::string reason = {}) : FailReason(std::move(reason)) {}
  OfferActivationCheckResult(FallbackOfferReason reason) : FailReason(engine::NameOf(reason)) {}
  static OfferActivationCheckResult CanActivate() { return {}; }
  bool CanActivateOffer() const { return FailReason.empty(); }

  std::string FailReason;  // fallbacks are chosen by it
};

// The game's own check. It is asked only about offers that have passed all others.
class IOfferActivationVerifier {
 public:
  virtual ~IOfferActivationVerifier() = default;
  virtual OfferActivationCheckResult CanActivateOffer(const Offer& offer,
                                                      const OfferProviderCollection& providers) const = 0;
};

// Says whether an offer may start, and which one may in its place.
class OfferActivationVerifier {
 public:
  // The game may have no check of its own. Without localization no offer has its texts.
  OfferActivationVerifier(const IOfferStorage& storage, const IOfferActivationVerifier* game,
                          const OfferProviderCollection& providers,
                          const Localization::LocalizationFeature* localization)
      : storage(storage), game(game), providers(providers), localization(localization) {}

  const Offer* CanActivateOfferOrFallback(const Offer& offer) const;  // the one to start, or none
  OfferActivationCheckResult CanActivateOffer(const Offer& offer) const;
  const Offer* FindFallbackOffer(const Offer& offer, std::string_view reason) const;

 private:
  std::optional<FallbackOfferReason> FindRefusal(const Offer& offer) const;
  bool HasTexts(const Offer& offer) const;
  bool IsSoldHere(const Offer& offer) const;

  const IOfferStorage& storage;
  const IOfferActivationVerifier* game;
  const OfferProviderCollection& providers;
  const Localization::LocalizationFeature* localization;
};

}  // namespace Tovaru::GameCore::Features::Offers
