/*
 * Answers questions about the player, the region and the time by asking the segment, the device
 * and the time module on each call. Nothing is cached, so two calls may differ.
 */
#include "framework/meta/offers/offer_providers.h"

#include "foundation/base/dates.h"
#include "foundation/base/native_utils.h"
#include "framework/time/time_module.h"

namespace Tovaru::GameCore::Features::Offers {

using Tovaru::Chronometer::TimeModule;

OfferUserType OfferProviderCollection::CurrentUserType() const {
  // The conversion is a plain cast and relies on both enums numbering their segments alike.
  return segment ? ToOfferPurchaserType(segment->GetPurchaserType()) : OfferUserType::Default;
}

OfferRegion OfferProviderCollection::CurrentRegion() const { return NativeUtils::GetLocaleRegion(); }

int64_t OfferProviderCollection::ActualTime() const { return engine::The<TimeModule>().ActualTime(); }

int64_t OfferProviderCollection::CurrentTime() const { return engine::The<TimeModule>().TotalTime(); }

// Counts full days of game time, not calendar dates, so it does not turn at midnight.
int32_t OfferProviderCollection::CurrentDay() const {
  return Utils::DateUtils::SecondsToFullDays(double(CurrentTime()));
}

}  // namespace Tovaru::GameCore::Features::Offers
