/*
 * Sorts the player into a segment by his highest price and the days on the game's clock. The
 * segment is worked out anew at each call; only the price and the time of the last purchase are
 * kept. CheckSleepMode therefore drops a player by lowering that price.
 */
#include "framework/backend/shop/segments.h"

#include "framework/time/time_module.h"

namespace Tovaru::PELX {

namespace {

int64_t GameSeconds() { return engine::The<Chronometer::TimeModule>().TotalTime(); }

}  // namespace

PurchaserType PurchaserSegments::GetPurchaserType() const {
  const int64_t days = GameSeconds() / 86400;
  PurchaserType type = PurchaserType::NEWBIE;
  // A later match replaces an earlier one, so the order of the table decides. NEWBIE remains when
  // nothing fits.
  for (const PurchaserData& segment : defaults.purchasers) {
    if (segment.minPurchaseSum <= state.maxPurchasedPrice && days >= segment.minDays)
      type = PurchaserType(segment.id);
  }
  return type;
}

void PurchaserSegments::CheckSleepMode() {
  const auto type = int32_t(GetPurchaserType());
  const std::vector<int32_t>& sleepers = defaults.dropAfterSleepTypes;
  if (double(GameSeconds()) - double(state.lastPurchaseTimestamp) <= defaults.dropSleepTime) return;
  if (std::find(sleepers.begin(), sleepers.end(), type) == sleepers.end()) return;
  // The time restarts even when no lower entry is found, so the next drop needs another full span.
  state.lastPurchaseTimestamp = GameSeconds();
  const auto lower = std::find_if(defaults.purchasers.begin(), defaults.purchasers.end(),
                                  [type](const PurchaserData& each) { return each.id == int64_t(type) - 1; });
  // For type 3, if entry 2 asks for 5 dollars and entry 3 for 20, the price becomes 5 and entry 3
  // no longer fits.
  if (lower != defaults.purchasers.end()) state.maxPurchasedPrice = lower->minPurchaseSum;
}

void PurchaserSegments::AddPurchase(double dollars) {
  // A smaller purchase does not lower the price, but it still restarts the time.
  state.maxPurchasedPrice = std::max(state.maxPurchasedPrice, dollars);
  state.lastPurchaseTimestamp = GameSeconds();
}

void PurchaserSegments::FromJson(const engine::Json& section) {
  if (section.IsNothing()) return;
  state = engine::Read<State>(section);
  // A price without a time would look like a purchase at second 0 and could cause a drop at once,
  // so the time starts now.
  if (state.lastPurchaseTimestamp == 0 && state.maxPurchasedPrice > 0)
    state.lastPurchaseTimestamp = GameSeconds();
}

}  // namespace Tovaru::PELX
