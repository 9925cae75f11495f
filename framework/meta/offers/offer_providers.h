#pragma once
#include "framework/meta/offers/offer.h"

namespace Tovaru::GameCore::Features::Offers {

// Who is playing, where and when. Every answer is of this moment.
class OfferProviderCollection {
 public:
  explicit OfferProviderCollection(const PELX::IPurchaserSegment* segment = nullptr) : segment(segment) {}

  OfferUserType CurrentUserType() const;  // the default one without a back end
  OfferPlatformTypes CurrentPlatformTypes() const { return OfferPlatformTypes::Android; }
  OfferRegion CurrentRegion() const;
  int64_t ActualTime() const;   // Unix seconds
  int64_t CurrentTime() const;  // game seconds
  int32_t CurrentDay() const;

 private:
  const PELX::IPurchaserSegment* segment;
};

}  // namespace Tovaru::GameCore::Features::Offers
