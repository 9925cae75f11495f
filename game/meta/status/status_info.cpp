/*
 * Promotes the player through the tiers as spending is noted. Requirements pairs the next tier's
 * demand with the progress so far, and CheckRequirements climbs while demands are met. Progress
 * counts towards the next tier only, so a promotion resets it.
 */
#include "game/meta/status/status_info.h"

namespace Tovaru::Game {

std::optional<StatusRequirements> StatusInfo::Requirements() const {
  if (status >= StatusType::Diamond) return std::nullopt;
  const StatusItemData* next = config.GetStatusItem(StatusType(int32_t(status) + 1));
  if (!next) return std::nullopt;
  std::optional<double> needed;
  if (next->requirementsType == StatusRequirementsType::HardCurrency) needed = next->crystalsSpend;
  if (next->requirementsType == StatusRequirementsType::RealBuy) needed = next->dollarSpend;
  if (!needed) return std::nullopt;
  return StatusRequirements{next->statusType, next->requirementsType, progress.spent, *needed};
}

bool StatusInfo::NoteSpending(StatusRequirementsType kind, double amount) {
  const auto next = Requirements();
  if (!next || next->type != kind || !std::isfinite(amount)) return false;
  // Dollars keep the largest purchase, crystals add up: 5 and then 3 leave 5 dollars, but 8
  // crystals.
  progress.spent =
      kind == StatusRequirementsType::RealBuy ? std::max(progress.spent, amount) : progress.spent + amount;
  return CheckRequirements();
}

// Crystals spent beyond a tier count towards the next one. A tier for real money always takes a purchase.
bool StatusInfo::CheckRequirements() {
  constexpr auto kCrystals = StatusRequirementsType::HardCurrency;
  const StatusType before = status;
  for (auto next = Requirements(); next && next->IsRequirementsReached();) {
    const double surplus = next->type == kCrystals ? next->spent - next->needed : 0;
    status = next->statusType;
    progress = {};
    next = Requirements();
    if (!next || next->type != kCrystals) break;
    // With tiers at 100 and 200 crystals, 350 spent passes both and leaves 50. The local copy is
    // set too, as the loop tests it.
    progress.spent = next->spent = surplus;
  }
  const bool isPromoted = status != before;
  if (isPromoted) {
    // Zero makes the new tier's reward available at once.
    rewardTimer = 0;
    isRequiredShowAlert = true;
  }
  changed.Raise(status);
  return isPromoted;
}

void StatusInfo::OverrideStatus(StatusType next) {
  // Unlike a promotion, this leaves the alert flag alone.
  status = next;
  progress = {};
  rewardTimer = 0;
  changed.Raise(status);
}

void StatusInfo::OnTakeReward() {
  if (const StatusItemData* item = CurrentItem()) rewardTimer = double(item->resetTime);
}

}  // namespace Tovaru::Game
