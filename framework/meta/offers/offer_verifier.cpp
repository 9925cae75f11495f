/*
 * Answers whether an offer may start now and, if not, follows its fallbacks to one that may. The
 * framework's own refusals are looked for first and the game is asked last; the name of the reason
 * then picks the next offer to try. Nothing is changed here: history and runs are read from the
 * storage, the player's circumstances from the providers.
 */
#include "framework/meta/offers/offer_verifier.h"

#include "framework/localization/localization_feature.h"
#include "framework/meta/offers/offer_storage.h"

namespace Tovaru::GameCore::Features::Offers {

const Offer* OfferActivationVerifier::CanActivateOfferOrFallback(const Offer& offer) const {
  std::vector<const Offer*> tried;
  // Fallbacks that lead back to an offer already tried end the search with none: A to B to A stops
  // at the second A.
  for (const Offer* next = &offer; next && std::find(tried.begin(), tried.end(), next) == tried.end();) {
    const OfferActivationCheckResult result = CanActivateOffer(*next);
    if (result.CanActivateOffer()) return next;
    tried.push_back(next);
    next = FindFallbackOffer(*next, result.FailReason);
  }
  return nullptr;
}

OfferActivationCheckResult OfferActivationVerifier::CanActivateOffer(const Offer& offer) const {
  if (const auto refusal = FindRefusal(offer)) return *refusal;
  return game ? game->CanActivateOffer(offer, providers) : OfferActivationCheckResult::CanActivate();
}

const Offer* OfferActivationVerifier::FindFallbackOffer(const Offer& offer, std::string_view reason) const {
  const FallbackOffer* fallback = offer.GetFallbackForReason(reason);
  return fallback ? storage.FindOfferById(fallback->OfferId) : nullptr;
}

// When several reasons hold, the one that stands first here chooses the fallback.
std::optional<FallbackOfferReason> OfferActivationVerifier::FindRefusal(const Offer& offer) const {
  using enum FallbackOfferReason;
  if (const OfferActivationHistory* history = storage.FindHistoryById(offer.Id)) {
    const std::optional<int64_t>& wait = offer.AwaitSecondsFromPrevious;
    if (offer.OneTimePurchase && history->PurchaseCount != 0) return PreviouslyPurchased;
    // With a wait of 60 and an end at 500, 560 is still refused and 561 passes.
    if (wait && providers.CurrentTime() - history->RecentEndTime <= *wait) return RecentlyActivated;
    // Stands before AlreadyActivated, so a one-time offer that is running gives this reason.
    if (offer.OneTimeActivation && history->ActivationCount != 0) return PreviouslyActivated;
  }
  if (storage.FindActivationById(offer.Id)) return AlreadyActivated;
  if (!HasTexts(offer)) return NoLocalization;
  if (!IsSoldHere(offer)) return WrongRegion;
  if (!offer.GetItemByUserType(providers.CurrentUserType())) return WrongUserType;
  // Both are sets of bits: 3 against 4 shares none and is refused, 7 against 4 passes.
  if (!(int32_t(offer.PlatformTypes) & int32_t(providers.CurrentPlatformTypes()))) return WrongPlatform;
  return {};
}

bool OfferActivationVerifier::HasTexts(const Offer& offer) const {
  return localization && localization->HasTranslation(offer.Name) &&
         localization->HasTranslation(offer.Description);
}

bool OfferActivationVerifier::IsSoldHere(const Offer& offer) const {
  const std::vector<OfferRegion>& regions = offer.Regions();
  // An offer that lists no regions is sold everywhere.
  return regions.empty() ||
         std::find(regions.begin(), regions.end(), providers.CurrentRegion()) != regions.end();
}

}  // namespace Tovaru::GameCore::Features::Offers
