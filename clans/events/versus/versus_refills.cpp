/*
 * Sells full refills of energy as purchases confirmed by the server. PurchaseEnergy refreshes the
 * event first, then passes the price of the chosen refill to BuyFullEnergy, which opens the
 * purchase, asks the server under its id, takes the new energy and ends the purchase.
 */
#include "clans/events/versus/versus_refills.h"

#include "clans/core/clan_core.h"
#include "clans/core/localization_keys.h"
#include "clans/core/server/server_connection.h"
#include "clans/core/services.h"
#include "clans/events/versus/versus_event.h"
#include "framework/localization/localization_feature.h"
#include "framework/ui/toasts/notifications_feature.h"

namespace Tovaru::Clans {

int32_t VersusRefills::EnergyRestoreCount() const {
  return int32_t(event.Config().TimeEnergyRestorePrices.size());
}

double VersusRefills::GetEnergyResetPriceById(int32_t index) const {
  // An empty list would make the upper bound of the clamp -1, below the lower one. With three
  // prices, index 5 gives the third and index -1 the first.
  if (EnergyRestoreCount() == 0) return 0;
  return event.Config().TimeEnergyRestorePrices[size_t(std::clamp(index, 0, EnergyRestoreCount() - 1))];
}

Outcome VersusRefills::BuyFullEnergy(double price) {
  if (!event.IsAtWork()) co_return event.Disabled();
  ClanCore& core = event.Core();
  const AsyncResultOf<Deal> deal =
      co_await core.BeginPurchase(price, GameCore::Adapters::PlaceOfSpendResources::VersusEvent, false);
  if (!deal.Success()) co_return deal;
  const AsyncResultOf<engine::Json> reply =
      co_await core.Connection().VersusEventBuyEnergy(event.PlayerId(), deal.Result.id);
  if (reply.Success()) event.TakeEnergy(reply.Result);
  const AsyncResult bought = co_await core.EndPurchase(deal.Result, reply);
  if (!bought.Success()) co_return Refusal();
  // The purchase stands, but no reply brought the new energy, so the event is asked for again.
  if (!reply.Success()) co_await event.GetMainInfo();
  co_return {};
}

Outcome VersusRefills::PurchaseEnergy(int32_t index) {
  // Its alert can be closed and opened again meanwhile, and would offer the same refill.
  if (std::exchange(isPurchasing, true)) co_return Refusal();
  AsyncResult result = co_await event.GetMainInfo();
  // Kept from the first request, since result may be overwritten by that of the purchase.
  const bool hasNoAnswer = MayHaveWorked(result);
  const VersusEventEnergyData& energy = event.Energy();
  if (result.Success() && energy.BuysLeft != 0 && energy.CurrentEnergy < energy.MaxEnergy)
    result = co_await BuyFullEnergy(GetEnergyResetPriceById(index));
  if (!result.Success()) LogFailure("VersusEvent PurchaseEnergy", result);
  if (hasNoAnswer || result.ErrorCode == GameCore::kUnsavedDeal)
    ShowToast(GameCore::NotificationType::Warning,
              GameCore::Localize(GameCore::FailureKey(result, LocalizationKeys::ErrorCommonDescription)));
  // Every way out after the guard passes here; a return before it would refuse all later
  // purchases.
  isPurchasing = false;
  co_return result;
}

}  // namespace Tovaru::Clans
