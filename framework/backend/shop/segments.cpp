#include "framework/backend/shop/segments.h"

#include "framework/time/time_module.h"

namespace Tovaru::PELX {

namespace {

constexpr const char *kMaxPrice = "max_purchased_price", *kLastPurchase = "last_purchase_timestamp";

int64_t GameSeconds() { return engine::The<Chronometer::TimeModule>().TotalTime(); }

}  // namespace

PurchaserType PurchaserSegments::GetPurchaserType() const {
  const int64_t days = GameSeconds() / 86400;
  PurchaserType type = PurchaserType::NEWBIE;
  for (const PurchaserData& segment : defaults.purchasers) {
    if (segment.minPurchaseSum <= maxPurchasedPrice && days >= segment.minDays)
      type = PurchaserType(segment.id);
  }
  return type;
}

void PurchaserSegments::CheckSleepMode() {
  const auto type = int32_t(GetPurchaserType());
  const std::vector<int32_t>& sleepers = defaults.dropAfterSleepTypes;
  if (double(GameSeconds()) - double(lastPurchaseTimestamp) <= defaults.dropSleepTime) return;
  if (std::find(sleepers.begin(), sleepers.end(), type) == sleepers.end()) return;
  lastPurchaseTimestamp = GameSeconds();
  const auto lower = std::find_if(defaults.purchasers.begin(), defaults.purchasers.end(),
                                  [type](const PurchaserData& each) { return each.id == int64_t(type) - 1; });
  if (lower != defaults.purchasers.end()) maxPurchasedPrice = lower->minPurchaseSum;
}

void PurchaserSegments::AddPurchase(double dollars) {
  maxPurchasedPrice = std::max(maxPurchasedPrice, dollars);
  lastPurchaseTimestamp = GameSeconds();
}

engine::Json PurchaserSegments::ToJson() const {
  return engine::Json::Object({{kMaxPrice, maxPurchasedPrice}, {kLastPurchase, lastPurchaseTimestamp}});
}

void PurchaserSegments::FromJson(const engine::Json& section) {
  if (section.IsNothing()) return;
  maxPurchasedPrice = section[kMaxPrice].AsDouble();
  lastPurchaseTimestamp = section[kLastPurchase].AsLong();
  if (lastPurchaseTimestamp == 0 && maxPurchasedPrice > 0) lastPurchaseTimestamp = GameSeconds();
}

}  // namespace Tovaru::PELX
