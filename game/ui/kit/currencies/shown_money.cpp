/*
 * Works out what counters show from the wallet and one small record for each currency. Nothing
 * runs between calls: Amount reads the clock each time, so all who ask at one moment get the same
 * number.
 */
#include "game/ui/kit/currencies/shown_money.h"

#include "engine/core/clock.h"
#include "engine/tween/ease.h"
#include "game/meta/currencies/meta_currency_manager.h"

namespace Tovaru::Game {

ShownMoney::ShownMoney() { Settle(); }

void ShownMoney::Settle() {
  for (const auto& [name, type] : EnumNames(CurrencyType())) counts[type] = {.to = Owned(type)};
  origin.reset();
}

double ShownMoney::Owned(CurrencyType type) const { return wallet ? wallet->GetCurrency(type) : 0; }

ShownMoney::Count& ShownMoney::Follow(CurrencyType type) {
  Count& count = counts[type];
  // Spending below the target drops a running count: with a target of 100 and 60 owned, the
  // counter is at 60 at once.
  if (const double owned = Owned(type); owned < count.to) count = {.to = owned};
  return count;
}

double ShownMoney::Amount(CurrencyType type) {
  const Count& count = Follow(type);
  // With 2 seconds and a start at 10, the old amount stays until 12 and the count ends at 14. At
  // 13 the eased share is 0.75, so 100 to 110 shows 108. Zero seconds return before the division.
  const double passed = engine::The<engine::Clock>().UnscaledTime() - count.start - double(count.seconds);
  if (passed >= double(count.seconds)) return count.to;
  if (passed <= 0) return count.from;
  const double share = engine::Eased(engine::Ease::OutQuad, passed / double(count.seconds));
  // Counters show whole pieces: the first one has to come with the first icon, not after the last.
  return std::min(count.to, count.from + std::ceil((count.to - count.from) * share));
}

double ShownMoney::Unseen(CurrencyType type) { return Owned(type) - Follow(type).to; }

void ShownMoney::CountUp(CurrencyType type, float seconds) {
  Count& count = Follow(type);
  count = {count.to, Owned(type), engine::The<engine::Clock>().UnscaledTime(), seconds};
}

}  // namespace Tovaru::Game
