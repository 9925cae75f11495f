/*
 * Sorts the player into a consent region by the locale's country, unless one was set.
 */
#include "engine/platform/consent.h"

#include "engine/platform/device.h"

namespace engine {

ConsentRegion Consent::Region() const {
  static constexpr std::string_view kGdpr =
      "AT BE BG CY CZ DE DK EE ES FI FR GB GR HR HU IE IS IT LI LT LU LV MT NL NO PL PT RO SE SI SK";
  if (region) return *region;
  const std::string country = The<Locale>().Country();
  // An empty text is found at position 0 of any list, so without this line it would count as Gdpr.
  if (country.empty()) return ConsentRegion::Unknown;
  return kGdpr.find(country) == kGdpr.npos ? ConsentRegion::Other : ConsentRegion::Gdpr;
}

Task<Consent::Answer> Consent::ShowForm() {
  ++formsShown;
  return Task<Answer>::Done(Answer());
}

}  // namespace engine
