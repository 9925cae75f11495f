/*
 * Holds the names under which the offer enums are read and written, and the rules by which an
 * offer collects its parts and chooses among them. The Add methods filter what the builder passes
 * in, so the lookups need not deal with null triggers or items, or with two items for one user
 * type. Lookups return pointers into the offer, which stay its property.
 */
#include "framework/meta/offers/offer.h"

#include "framework/meta/offers/time_triggers.h"

namespace Tovaru::GameCore::Features::Offers {

engine::NameTable<OfferUserType> EnumNames(OfferUserType) {
  using enum OfferUserType;
  return {{"Default", Default}, {"Newbie", Newbie},   {"Meanie", Meanie}, {"PoorGuy", PoorGuy},
          {"Minnow", Minnow},   {"Dolphin", Dolphin}, {"Whale", Whale}};
}

engine::NameTable<OfferPlatformTypes> EnumNames(OfferPlatformTypes) {
  using enum OfferPlatformTypes;
  return {{"None", None}, {"Android", Android}, {"IOS", IOS}, {"Standalone", Standalone}, {"All", All}};
}

// Fallbacks keep their reasons as text, so these spellings are what ContainsReason is compared
// with.
engine::NameTable<FallbackOfferReason> EnumNames(FallbackOfferReason) {
  using enum FallbackOfferReason;
  return {{"Undefined", Undefined},
          {"Any", Any},
          {"WrongPlatform", WrongPlatform},
          {"WrongUserType", WrongUserType},
          {"WrongRegion", WrongRegion},
          {"NoLocalization", NoLocalization},
          {"AlreadyActivated", AlreadyActivated},
          {"PreviouslyActivated", PreviouslyActivated},
          {"RecentlyActivated", RecentlyActivated},
          {"PreviouslyPurchased", PreviouslyPurchased},
          {"Custom", Custom}};
}

bool FallbackOffer::ContainsReason(std::string_view reason) const {
  return std::find(Reasons.begin(), Reasons.end(), reason) != Reasons.end();
}

// A factory may answer with nothing for an element, and such a trigger is skipped here.
void Offer::AddTrigger(std::unique_ptr<OfferTrigger> trigger) {
  if (trigger) triggers.push_back(std::move(trigger));
}

void Offer::AddRegion(OfferRegion region) {
  if (std::find(regions.begin(), regions.end(), region) == regions.end())
    regions.push_back(std::move(region));
}

// The null test has to come first, since FindItem needs the item's user type.
void Offer::AddItem(std::unique_ptr<OfferItem> item) {
  if (item && !FindItem(item->UserType)) items.push_back(std::move(item));
}

const OfferItem* Offer::FindItem(OfferUserType type) const {
  for (const auto& item : items) {
    if (item->UserType == type) return item.get();
  }
  return nullptr;
}

// A Whale without an item of its own gets the Default item, and null if there is none either.
const OfferItem* Offer::GetItemByUserType(OfferUserType type) const {
  const OfferItem* own = FindItem(type);
  return own ? own : FindItem(OfferUserType::Default);
}

// One pass is enough: an exact match returns at once, while the first fallback for any reason is
// only remembered. With A for any reason listed before B for "WrongRegion", that reason gives B
// and "WrongPlatform" gives A.
const FallbackOffer* Offer::GetFallbackForReason(std::string_view reason) const {
  const FallbackOffer* forAny = nullptr;
  for (const FallbackOffer& fallback : fallbacks) {
    if (fallback.ContainsReason(reason)) return &fallback;
    if (!forAny && fallback.IsAnyReason()) forAny = &fallback;
  }
  return forAny;
}

// The first seasonal trigger decides, and DefaultDuration counts only without one. A season that
// ends at 1000 leaves 600 seconds to a run that begins at 400. From the season's end on the result
// is zero or less, so a run with DurationOn expires at its first tick.
int64_t Offer::CalculateOfferDuration(int64_t actualTime) const {
  for (const auto& trigger : triggers) {
    if (const auto* season = dynamic_cast<const SeasonalOfferTrigger*>(trigger.get()))
      return season->EndTime - actualTime;
  }
  return DefaultDuration;
}

}  // namespace Tovaru::GameCore::Features::Offers
